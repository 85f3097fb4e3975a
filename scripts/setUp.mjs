/** What a fresh machine lacks: the packages, and for the tests a browser. */
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { findBrowser } from './browser.mjs'

process.chdir(join(import.meta.dirname, '..'))

const settings = { stdio: 'inherit', shell: process.platform === 'win32' }

export function fail(message) {
  console.error(`\n${message}`)
  process.exit(1)
}

const packagesIn = file => JSON.parse(readFileSync(file, 'utf8')).packages

/** True when npm has installed all that the project lists, whoever called it, and nothing has gone since. */
function arePackagesThere() {
  try {
    // npm writes this list when all else is done
    const installed = packagesIn('node_modules/.package-lock.json')
    return Object.entries(packagesIn('package-lock.json')).every(([folder, { integrity, optional }]) => {
      if (!installed[folder]) return !folder || optional
      return installed[folder].integrity === integrity && existsSync(`${folder}/package.json`)
    })
  } catch {
    return false
  }
}

/** Asked to stop, npm would install on, and get into the way of the next start. */
function installPackages() {
  const npm = spawn('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], settings)
  const stop = () => {
    npm.kill('SIGKILL')
    process.exit(130)
  }
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP']
  signals.forEach(signal => process.on(signal, stop))
  return new Promise(resolve =>
    npm.on('close', code => {
      signals.forEach(signal => process.off(signal, stop))
      resolve(code === 0)
    }),
  )
}

export async function ensurePackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19))
    fail(`Node 20.19 or newer is needed; this is ${process.version}.`)
  if (arePackagesThere()) return
  console.log('Installing packages…')
  if (!(await installPackages()))
    fail(
      'The packages could not be installed: npm needs to reach its registry, and no other installation beside it.',
    )
}

/** Debian's, the quicker one first; not every release has it. */
const PACKAGES = ['chromium-headless-shell', 'chromium']

export function ensureBrowser() {
  if (!findBrowser() && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.log('Installing Chromium…')
    const quiet = ['-qq', '-o', 'Dpkg::Use-Pty=0']
    spawnSync('apt-get', [...quiet, 'update'], settings)
    const install = name =>
      spawnSync(
        'apt-get',
        [...quiet, 'install', '-y', '--no-install-recommends', name, 'fonts-noto-cjk'],
        settings,
      )
    PACKAGES.some(name => install(name).status === 0)
  }
  const browser = findBrowser()
  if (!browser) fail('The tests need Chromium: install it, or name its file in the variable CHROMIUM.')
  process.env.CHROMIUM = browser
}
