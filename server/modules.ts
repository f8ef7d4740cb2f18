import { readdirSync } from 'node:fs'
import type { Module } from './engine/definition/definitions.ts'

/** Every file of the folder `modules` is a module's part of the server; what it needs beside it lies in a folder. */
export async function loadModules(): Promise<Module[]> {
  const folder = new URL('./modules/', import.meta.url)
  const names = readdirSync(folder).filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))
  const loaded = await Promise.all(names.sort().map((name) => import(new URL(name, folder).href)))
  return loaded.map((file) => file.default)
}
