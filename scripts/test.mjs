/*
 * Checks types and style, builds the client and runs the Playwright tests, leaving out steps that
 * the arguments make needless.
 */
import { installChromium, installPackages, run } from './prepare.mjs'

const only = process.argv.slice(2)
// Not `dist` itself, which holds the client that `npm start` serves.
const outDir = 'dist/test'

installPackages()
if (only.length === 0) {
  run('npx', ['tsc', '--noEmit'])
  run('npx', ['biome', 'check', '--error-on-warnings', '.'])
}
const files = only.filter((argument) => !argument.startsWith('-'))
/**
 * `documents.test.ts` alone needs neither Chromium nor a build. A name of another form, or no
 * name, brings both in.
 */
const usesBrowser = files.length === 0 || files.some((file) => !/\.test(\.ts)?$/.test(file))
const KORVIM_CHROMIUM = usesBrowser ? installChromium() : ''
if (usesBrowser)
  run('npx', ['vite', 'build', '--outDir', outDir, '--emptyOutDir', '--logLevel', 'warn'], {
    KORVIM_GALLERY: '1',
  })
run('npx', ['playwright', 'test', ...only], { KORVIM_CHROMIUM, KORVIM_DIST: outDir })
