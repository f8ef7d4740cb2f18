import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { type Measurement, median, milliseconds } from './lib/measure.ts'

const slowest = 3000

/** From the start of the process to the line that names the address. */
async function startTime(): Promise<number> {
  const start = performance.now()
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    env: { ...process.env, PORT: '0', KORVIM_DATA: '' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // The first output of any kind ends the measurement, so the server must print nothing before it
  // is ready.
  await once(server.stdout, 'data')
  const time = performance.now() - start
  server.kill()
  // Waits for the end of the process, so that it doesn't slow down the next start.
  await once(server, 'exit')
  return time
}

export default (async () => {
  // The awaits in the array run in order, never side by side.
  const time = median([await startTime(), await startTime(), await startTime()])
  return [
    {
      name: 'The stand-in is ready',
      value: milliseconds(time),
      target: `≤ ${slowest} ms`,
      holds: time <= slowest,
    },
  ]
}) satisfies Measurement
