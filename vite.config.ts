import { appendFileSync, cpSync, createReadStream, existsSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { defineConfig, type Plugin } from 'vite'
import { version } from './version.ts'

/** Sounds and pictures keep their names, because servers and other clients use them: `/<version>/assets/…`. */
function namedAssets(): Plugin {
  const source = 'src/assets/named'
  let outDir = 'dist'
  return {
    name: 'korvim-named-assets',
    configResolved: (config) => {
      outDir = config.build.outDir
    },
    configureServer(server) {
      server.middlewares.use(`/${version}/assets`, (request, response, next) => {
        const file = join(source, decodeURIComponent((request.url ?? '/').split('?')[0] ?? '/'))
        if (!existsSync(file) || !statSync(file).isFile()) return next()
        if (file.endsWith('.svg')) response.setHeader('Content-Type', 'image/svg+xml')
        createReadStream(file).pipe(response)
      })
    },
    closeBundle() {
      if (existsSync(source)) cpSync(source, join(outDir, version, 'assets'), { recursive: true })
    },
  }
}

/**
 * Each version's folder has a start page of its own, which still works after a newer version has replaced the root's.
 */
const ownStartPage: Plugin = {
  name: 'korvim-own-start-page',
  writeBundle: ({ dir = 'dist' }) => cpSync(join(dir, 'index.html'), join(dir, version, 'index.html')),
}

/** The notices that the libraries' licences ask for. */
const licenses = `${version}/licenses.txt`

/** The build itself lists only packages with scripts, and only one file of each. */
const furtherNotices = [
  '@fontsource-variable/golos-text/LICENSE',
  '@fortawesome/fontawesome-free/LICENSE.txt',
  'bootstrap/LICENSE',
  'echarts/NOTICE',
  'echarts/licenses/LICENSE-d3',
]

const allNotices: Plugin = {
  name: 'korvim-all-notices',
  writeBundle({ dir = 'dist' }) {
    const text = (file: string) => readFileSync(join('node_modules', file), 'utf8').trim()
    for (const file of furtherNotices) appendFileSync(join(dir, licenses), `\n## ${file}\n\n${text(file)}\n`)
  },
}

/** Pages for tests. They join the client like a deployment's own pages. */
const gallery = process.env.KORVIM_GALLERY ? ['tests/gallery-entry.ts'] : []

/** During development the stand-in answers `config.js`. */
const { KORVIM_DEV, PORT = '8080' } = process.env
const standin = { target: `http://localhost:${PORT}`, changeOrigin: true }

/** Bootstrap's styles for components that need its scripts, which the client doesn't use. */
const scripted =
  /\.(accordion|bs-tooltip|carousel|dropdown-menu-\w+-(start|end)|drop(up|end|start)|navbar|offcanvas|popover|toast)\b|data-bs-popper/

/**
 * Removes two of Bootstrap's rules. The one for elements after a `legend` would make the browser restyle the rows
 * around each new row; a legend that doesn't float needs no such rule. The one for `.bg-white` would keep the page
 * white in the dark theme.
 */
const leanBootstrap = {
  postcssPlugin: 'korvim-lean-bootstrap',
  Rule(rule: {
    selector: string
    selectors: string[]
    source?: { input: { file?: string } }
    remove: () => unknown
    walkDecls: (name: string, act: (one: { remove: () => unknown }) => void) => void
  }) {
    if (!rule.source?.input.file?.endsWith('bootstrap.min.css')) return
    const isNeedless = /^(legend\s*\+\s*\*|\.bg-white)$/.test(rule.selector)
    if (isNeedless || rule.selectors.every((selector) => scripted.test(selector))) rule.remove()
    else if (rule.selector === 'legend') rule.walkDecls('float', (float) => float.remove())
  },
}

/** Entry files run when they are loaded, so they can't be in the file that others import. */
const isEntry = /(index\.html|src\/start\.ts|gallery-entry\.ts)$/

export default defineConfig({
  appType: 'mpa',
  server: { proxy: KORVIM_DEV ? { '/config.js': standin, '/outside/': standin } : {} },
  define: { __VERSION__: JSON.stringify(version) },
  css: { postcss: { plugins: [leanBootstrap] } },
  build: {
    target: 'es2022',
    assetsDir: `${version}/app`,
    license: { fileName: licenses },
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 1500,
    reportCompressedSize: false,
    rolldownOptions: {
      input: ['index.html', ...gallery],
      preserveEntrySignatures: 'exports-only',
      output: {
        // One file for what every start needs: fifty small ones compress worse and need a request each.
        codeSplitting: { groups: [{ name: 'core', tags: ['$initial'], test: (id) => !isEntry.test(id) }] },
        entryFileNames: ({ facadeModuleId }) =>
          facadeModuleId?.endsWith('/gallery-entry.ts') ? 'gallery.js' : `${version}/app/[name]-[hash].js`,
      },
    },
  },
  plugins: [namedAssets(), ownStartPage, allNotices],
})
