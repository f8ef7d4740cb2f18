import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import { createServer } from 'node:net'
import { delimiter, join } from 'node:path'

/** Runs a command and stops when it fails; the command prints its own error. */
export function run(command, args, env = {}) {
  try {
    execFileSync(command, args, {
      stdio: 'inherit',
      env: { ...process.env, ...env },
      shell: process.platform === 'win32',
    })
  } catch (failure) {
    process.exit(failure.status || 1)
  }
}

const { PORT = '8080' } = process.env

/** Stops at once when the port is taken, before anything is installed or built. */
export async function requirePort() {
  const trial = createServer()
  const isFree = await new Promise((resolve) => {
    trial.once('error', () => resolve(false))
    trial.listen(Number(PORT), '127.0.0.1', () => trial.close(() => resolve(true)))
  })
  if (isFree) return
  console.error(`Порт ${PORT} занят. Назовите другой: PORT=${Number(PORT) + 1} npm start`)
  process.exit(1)
}

/** Ends this process when npm has ended, which may pass on no signal. */
export function endWithNpm() {
  const { ppid } = process
  setInterval(() => process.ppid === ppid || process.exit(), 1000)
}

/** Installs the packages when they are missing or older than the lock file. */
export function installPackages() {
  const installed = 'node_modules/.package-lock.json'
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  run('npm', ['ci'])
}

const browserNames = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'chrome']

/** Where macOS and Windows keep browsers that are not on the PATH. */
function* usualPlaces() {
  for (const name of ['Google Chrome', 'Chromium', 'Microsoft Edge'])
    yield `/Applications/${name}.app/Contents/MacOS/${name}`
  const { ProgramFiles, LOCALAPPDATA } = process.env
  for (const folder of [ProgramFiles, process.env['ProgramFiles(x86)'], LOCALAPPDATA])
    for (const name of ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'])
      if (folder) yield join(folder, name)
}

function findChromium() {
  if (process.env.KORVIM_CHROMIUM) return process.env.KORVIM_CHROMIUM
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => browserNames.map((name) => join(folder, name)))
  return [...onPath, ...usualPlaces()].find((file) => existsSync(file))
}

/** The tests drive a system Chromium; on Debian-like systems it is installed when it is missing. */
export function installChromium() {
  if (!findChromium() && process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
    run('apt-get', ['update', '-qq'])
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], {
      DEBIAN_FRONTEND: 'noninteractive',
    })
  }
  const found = findChromium()
  if (found) return found
  console.error('Chromium was not found. Install it, or name its file in KORVIM_CHROMIUM.')
  process.exit(1)
}
