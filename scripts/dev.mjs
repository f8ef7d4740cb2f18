import { spawn } from 'node:child_process'
import { installPackages, requirePort } from './prepare.mjs'

await requirePort()
installPackages()
const together = [
  ['tsx', 'watch', 'server/main.ts'],
  ['vite', '--host', '127.0.0.1'],
].map((command) => spawn('npx', command, { stdio: 'inherit', env: { ...process.env, KORVIM_DEV: '1' } }))
for (const part of together)
  part.on('exit', () => {
    for (const other of together) other.kill()
  })
