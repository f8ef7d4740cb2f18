import { readdirSync } from 'node:fs'
import type { Module } from './engine/definition/definitions.ts'

/** Every file under `modules` with a default export is a module's part of the server. */
export async function loadModules(): Promise<Module[]> {
  const folder = new URL('./modules/', import.meta.url)
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))
    .map((name) => name.replaceAll('\\', '/'))
  const modules: Module[] = []
  for (const name of names.sort()) {
    const file: { default?: Module } = await import(new URL(name, folder).href)
    if (file.default) modules.push(file.default)
  }
  return modules
}
