import { installChromium, installPackages, run } from './prepare.mjs'

const only = process.argv.slice(2)

installPackages()
const KORVIM_CHROMIUM = installChromium()
if (only.length === 0) {
  run('npx', ['tsc', '--noEmit'])
  run('npx', ['biome', 'check', '--error-on-warnings', '.'])
}
const files = only.filter((argument) => !argument.startsWith('-'))
const needsClient = files.length === 0 || files.some((file) => !/\.test(\.ts)?$/.test(file))
if (needsClient) run('npx', ['vite', 'build', '--logLevel', 'warn'], { KORVIM_GALLERY: '1' })
run('npx', ['playwright', 'test', ...only], { KORVIM_CHROMIUM })
