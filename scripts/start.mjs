import { endWithNpm, installPackages, requirePort, run } from './prepare.mjs'

await requirePort()
installPackages()
run('npx', ['vite', 'build', '--logLevel', 'warn'])
// The server runs in this process and ends with it.
const { register } = await import('tsx/esm/api')
register()
await import('../server/main.ts')
endWithNpm()
