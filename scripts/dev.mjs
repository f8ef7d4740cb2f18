/*
 * Runs the server and Vite side by side as child processes until one of them exits or this process
 * is told to stop.
 */
import { spawn } from 'node:child_process'
import { endWithNpm, installPackages, requirePort } from './prepare.mjs'

await requirePort()
installPackages()
// Not through npx, which would leave them running when it is ended.
const together = [
  ['node_modules/tsx/dist/cli.mjs', 'watch', 'server/main.ts'],
  ['node_modules/vite/bin/vite.js', '--host', '127.0.0.1'],
].map((command) =>
  spawn(process.execPath, command, { stdio: 'inherit', env: { ...process.env, KORVIM_DEV: '1' } }),
)
const end = () => process.exit()
for (const part of together) part.on('exit', end)
process.on('SIGTERM', end)
// `end` only exits; the children are killed here, so the end of one part also takes down the
// other.
process.on('exit', () => {
  for (const part of together) part.kill()
})
endWithNpm()
