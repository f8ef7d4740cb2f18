/*
 * Builds the client into a folder of its own, then runs the benchmarks on that build, handing on
 * the command-line arguments.
 */
import { installChromium, installPackages, run } from './prepare.mjs'

const outDir = 'dist/bench'

installPackages()
const KORVIM_CHROMIUM = installChromium()
run('npx', ['vite', 'build', '--outDir', outDir, '--emptyOutDir', '--logLevel', 'warn'], {
  KORVIM_GALLERY: '1',
})
run('npx', ['tsx', 'bench/lib/run.ts', ...process.argv.slice(2)], { KORVIM_CHROMIUM, KORVIM_DIST: outDir })
