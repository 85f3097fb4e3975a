/** What a fresh machine lacks: the packages, and for the tests a browser. */
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { findBrowser } from './browser.mjs'

process.chdir(join(import.meta.dirname, '..'))

const run = (command, args) =>
  spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' })

export function fail(message) {
  console.error(`\n${message}`)
  process.exit(1)
}

const MARK = 'node_modules/.installed-lock'

export function ensurePackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19))
    fail(`Node 20.19 or newer is needed; this is ${process.version}.`)
  const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(MARK) && readFileSync(MARK, 'utf8') === lock) return
  console.log('Installing packages…')
  const { status } = run('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'])
  if (status !== 0) fail('The packages could not be installed: npm needs to reach its registry.')
  writeFileSync(MARK, lock)
}

/** Debian's, the quicker one first; not every release has it. */
const PACKAGES = ['chromium-headless-shell', 'chromium']

export function ensureBrowser() {
  if (!findBrowser() && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.log('Installing Chromium…')
    const quiet = ['-qq', '-o', 'Dpkg::Use-Pty=0']
    run('apt-get', [...quiet, 'update'])
    const install = name =>
      run('apt-get', [...quiet, 'install', '-y', '--no-install-recommends', name, 'fonts-noto-cjk'])
    PACKAGES.some(name => install(name).status === 0)
  }
  const browser = findBrowser()
  if (!browser) fail('The tests need Chromium: install it, or name its file in the variable CHROMIUM.')
  process.env.CHROMIUM = browser
}
