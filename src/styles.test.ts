import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

/** What some browsers know, asked for only where they do. */
const OPTIONAL = /^@supports selector\(.*?^}/gms

it('has no rule that the oldest browsers would drop whole', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(name =>
    /\.(vue|css)$/.test(name),
  )
  const dropped = files.filter(name =>
    readFileSync(`src/${name}`, 'utf8').replace(OPTIONAL, '').includes(':has('),
  )
  // An empty file list would otherwise pass unnoticed.
  expect(files).toContain('theme.css')
  expect(dropped).toEqual([])
})
