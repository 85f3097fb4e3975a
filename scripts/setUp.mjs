/** What a fresh machine lacks: the packages, and for the tests a browser. */
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { accessSync, constants, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'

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

const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return folders
    .flatMap(folder => BROWSERS.map(name => join(folder, name)))
    .find(file => {
      try {
        accessSync(file, constants.X_OK)
        return true
      } catch {
        return false
      }
    })
}

/** The browser that the tests drive: the one named in CHROMIUM, one on the path, or Debian's. */
export function ensureBrowser() {
  let browser = process.env.CHROMIUM || findBrowser()
  if (!browser && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.log('Installing Chromium…')
    const quiet = ['-qq', '-o', 'Dpkg::Use-Pty=0']
    run('apt-get', [...quiet, 'update'])
    run('apt-get', [...quiet, 'install', '-y', '--no-install-recommends', 'chromium', 'fonts-noto-cjk'])
    browser = findBrowser()
  }
  if (!browser) fail('The tests need Chromium: install it, or name its file in the variable CHROMIUM.')
  process.env.CHROMIUM = browser
}
