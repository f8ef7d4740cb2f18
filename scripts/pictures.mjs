/*
 * Builds the client into a folder of its own and runs `docs/pictures.ts` on that build.
 */
import { installChromium, installPackages, run } from './prepare.mjs'

const outDir = 'dist/pictures'

installPackages()
const KORVIM_CHROMIUM = installChromium()
run('npx', ['vite', 'build', '--outDir', outDir, '--emptyOutDir', '--logLevel', 'warn'])
run('npx', ['tsx', 'docs/pictures.ts'], { KORVIM_CHROMIUM, KORVIM_DIST: outDir })
