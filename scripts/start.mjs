import { installPackages, requirePort, run } from './prepare.mjs'

await requirePort()
installPackages()
run('npx', ['vite', 'build', '--logLevel', 'warn'])
// The server runs in this process and ends with it. It also ends with npm, which may pass on no signal.
const { register } = await import('tsx/esm/api')
register()
await import('../server/main.ts')
const { ppid } = process
setInterval(() => process.ppid === ppid || process.exit(), 1000)
