/** Checks types and style, then runs all tests; `npm test -- name` runs the tests whose file has that name. */
import { spawn } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'
import { ensureBrowser, ensurePackages } from './setUp.mjs'

await ensurePackages()
ensureBrowser()

const RESULTS = 'node_modules/.test-results.json'
rmSync(RESULTS, { force: true })

/** Runs a tool of the project beside the tests, and keeps what it says until they have ended. */
function check(title, tool, ...args) {
  return new Promise(resolve => {
    let output = ''
    const child = spawn(process.execPath, [`node_modules/${tool}`, ...args])
    for (const stream of [child.stdout, child.stderr]) stream.on('data', data => (output += data))
    child.on('close', code => resolve({ title, output, isPassed: code === 0 }))
  })
}

const checks = [
  check('types of the app', 'vue-tsc/bin/vue-tsc.js', '--noEmit'),
  check('types of its tools', 'vue-tsc/bin/vue-tsc.js', '--noEmit', '-p', 'tsconfig.node.json'),
  check('lint', 'eslint/bin/eslint.js', '.', '--max-warnings', '0'),
  check('format', 'prettier/bin/prettier.cjs', '--check', '--log-level', 'warn', '.'),
]

const tests = spawn(
  process.execPath,
  [
    'node_modules/vitest/vitest.mjs',
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${RESULTS}`,
    ...process.argv.slice(2),
  ],
  { stdio: 'inherit' },
)
const passed = [await new Promise(resolve => tests.on('close', code => resolve(code === 0)))]

for (const { title, output, isPassed } of await Promise.all(checks)) {
  passed.push(isPassed)
  console.log(`${isPassed ? '✓' : '✗'} ${title}`)
  if (!isPassed) console.log(output)
}

try {
  const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(RESULTS, 'utf8'))
  console.log(`${numPassedTests} passed, ${numFailedTests} failed`)
} catch {
  console.log('The tests came to no result.')
}
process.exit(passed.every(Boolean) ? 0 : 1)
