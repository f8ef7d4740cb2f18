import { installPackages, requirePort, run } from './prepare.mjs'

await requirePort()
installPackages()
run('npx', ['vite', 'build', '--logLevel', 'warn'])
// In this process, so that the server ends with it; and it ends with npm, whose shell may pass on no signal.
const { register } = await import('tsx/esm/api')
register()
await import('../server/main.ts')
const { ppid } = process
setInterval(() => process.ppid === ppid || process.exit(), 1000)
