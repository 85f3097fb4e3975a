import { fail } from './setUp.mjs'

/**
 * What a command was called with. `known` tells what each option may be, `--host` alone being `--host` with an empty
 * text. Anything else ends the command with a sentence.
 */
export function readOptions(usage, known) {
  const words = process.argv.slice(2).flatMap(word => word.split(/(?<=^--\w+)=/))
  const options = {}
  while (words.length) {
    const name = words.shift()
    const value = !words.length || words[0].startsWith('-') ? '' : words.shift()
    if (!known.get(name)?.test(value)) fail(`"${`${name} ${value}`.trim()}" is not understood. Use: ${usage}`)
    options[name.slice(2)] = value
  }
  return options
}
