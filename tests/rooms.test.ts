/*
 * Reads the sources as text and fails when an import crosses a border between the parts of the
 * program. `importsOf` gives what a file names directly, types and `import()` included, while
 * `loadedWith` follows only what is loaded at once, through any number of files. The tests gather
 * offences as readable lines and expect none, so one failure lists them together. Folder names are
 * relative, so the tests must run from the folder of `package.json`.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join, relative } from 'node:path'
import { expect, test } from '@playwright/test'

const { imports } = JSON.parse(readFileSync('package.json', 'utf8')) as { imports: Record<string, string> }

/**
 * Lowest floor first; the index of a row is its floor. A room may use its own row and those above
 * it in this list: `session` (5) may import `server` (4), but not the other way round. A new room
 * has to be entered here, or its floor is -1 and the first test fails.
 */
const order = [
  ['text'],
  ['config', 'cookies', 'lazy', 'marked', 'outdated', 'preference', 'registry', 'signal', 'unsaved', 'visit'],
  ['device'],
  ['dialog'],
  ['server'],
  ['session'],
  ['data'],
  ['page'],
  ['routes'],
  ['widgets'],
  ['form'],
  ['signing'],
  ['grid'],
  ['record'],
  ['zurizi'],
]

/**
 * A room is a folder or a single file: `text/a.ts` and `text.ts` both give `text`.
 */
const roomOf = (file: string) => file.split('/')[0]!.replace(/\.ts$/, '')
const floorOf = (file: string) => order.findIndex((rooms) => rooms.includes(roomOf(file)))

const files = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .map((file) => join(folder, file))

/** The file that an import names, by a relative path or one of the short names in `package.json`. */
function fileOf(importer: string, used: string): string {
  const [name, ...rest] = used.split('/')
  return name!.startsWith('#')
    ? join(imports[`${name}/*`]!.replace('*', rest.join('/')))
    : join(dirname(importer), used)
}

/**
 * Only names in single quotes that begin with `.` or `#` count, which leaves packages out. The
 * second group is filled for `import()`, the first for the rest.
 */
const importsOf = (file: string) =>
  [...readFileSync(file, 'utf8').matchAll(/(?:from|import) '([.#][^']+)'|import\('([.#][^']+)'\)/g)].map(
    (found) => fileOf(file, (found[1] ?? found[2])!),
  )

test('the core never uses the modules, and its rooms use each other one way', () => {
  const wrong: string[] = []
  for (const file of files('src/lib')) {
    const from = relative('src/lib', file)
    expect(floorOf(from), `${from} stands in no room`).toBeGreaterThanOrEqual(0)
    for (const used of importsOf(file)) {
      const to = relative('src/lib', used)
      // Outside `src/lib` only `src/assets` is allowed; inside, only a higher floor than the
      // importer's is wrong.
      if (to.startsWith('..') ? !used.startsWith('src/assets') : floorOf(to) > floorOf(from))
        wrong.push(`${from} → ${to}`)
    }
  }
  for (const file of files('src/layout'))
    for (const used of importsOf(file)) if (used.startsWith('src/app')) wrong.push(`${file} → ${used}`)
  expect(wrong).toEqual([])
})

/** A module is a folder of `app`, or of `app/system`. */
function moduleOf(file: string): string {
  // `src/app/system/users/list.ts` belongs to `system/users`, but `src/app/desks/parts/list.ts` to
  // `desks`, however deep it lies.
  const folders = dirname(relative('src/app', file)).split('/')
  return folders.slice(0, folders[0] === 'system' ? 2 : 1).join('/')
}

/**
 * These modules may import any file of the one they are built on; the permission doesn't work in
 * reverse.
 */
const builtOn: Record<string, string> = { maintenance: 'desks', intercom: 'desks' }

function mayImport(file: string, used: string): boolean {
  if (!used.startsWith('src/app/') || used === 'src/app/module.ts' || basename(used) === 'public.ts')
    return true
  // For a module without an entry in `builtOn` the second item is `undefined`, which equals no
  // module.
  return [moduleOf(file), builtOn[moduleOf(file)]].includes(moduleOf(used))
}

test('a module imports nothing of another one but a public.ts', () => {
  const wrong = files('src/app').flatMap((file) =>
    importsOf(file).flatMap((used) => (mayImport(file, used) ? [] : `${file} → ${used}`)),
  )
  expect(wrong).toEqual([])
})

/** The file and everything that is loaded with it, without types and `import()`. */
function loadedWith(file: string, loaded = new Set<string>()): Set<string> {
  // The shared set is both the result and the guard: files that import each other would otherwise
  // recurse without end.
  if (loaded.has(file)) return loaded
  loaded.add(file)
  // Anchoring to the start of a line keeps out `import()` within expressions. The braces may span
  // lines, and a `type` inside them doesn't exempt the import, only one right after the keyword.
  const loads = /^(?:import|export) (?!type )(?:[\w\s{},*]+ from )?'([.#][^']+)'/gm
  for (const [, used] of readFileSync(file, 'utf8').matchAll(loads)) loadedWith(fileOf(file, used!), loaded)
  return loaded
}

const definesScreen = (file: string) =>
  file.startsWith('src/app/') &&
  (file.endsWith('.css') ||
    /\b(gridScreen|dialogForm|formPage|recordPage)[(<]/.test(readFileSync(file, 'utf8')))

test('a public.ts loads no screen or dialog before it is used, and a routes.ts nothing of its own', () => {
  // What the start file loads is there anyway, so a `routes.ts` may use it at no cost.
  const start = loadedWith('src/start.ts')
  const isTooMuch: Record<string, (used: string) => boolean> = {
    'public.ts': definesScreen,
    'routes.ts': (used) => !start.has(used),
  }
  const wrong = files('src/app').flatMap((file) => {
    const check = isTooMuch[basename(file)]
    if (!check) return []
    return [...loadedWith(file)]
      .filter((used) => used !== file && check(used))
      .map((used) => `${file} → ${used}`)
  })
  expect(wrong, 'load it through import() or lazy()').toEqual([])
})

test('the stand-in imports nothing of the client that loads styles, which only a browser can', () => {
  const loadsStyles = (file: string) => [...loadedWith(file)].some((used) => used.endsWith('.css'))
  // `importsOf` also reports types and `import()`; asking `loadedWith` for the same file drops
  // these, as they load nothing when the server starts.
  const wrong = files('server').flatMap((file) =>
    importsOf(file)
      .filter((used) => used.startsWith('src/') && loadedWith(file).has(used) && loadsStyles(used))
      .map((used) => `${file} → ${used}`),
  )
  expect(wrong, 'move what both need to a file of its own').toEqual([])
})

test('modules call typed functions, not the names that deployments and markup use', () => {
  const byName = /\b(handlerNamed|returnFunc|openForm)\b/g
  const facade =
    /\b(ZURizi|JT|JTabCreat|TabJS|TabJSSave|ShowMess|PageParams|callbackPost|callbackGet)\b|lib\/zurizi/g
  // The `g` flag of the patterns matters: with it `match` returns each occurrence, without it only
  // the first along with its groups.
  const uses = (folder: string, names: RegExp) =>
    files(folder).flatMap((file) =>
      (readFileSync(file, 'utf8').match(names) ?? []).map((name) => `${file}: ${name}`),
    )
  expect([...uses('src/app', facade), ...uses('src/app', byName), ...uses('src/layout', byName)]).toEqual([])
})
