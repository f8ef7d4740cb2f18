import { join } from 'node:path'
import type { Entity, Module, RecordOf } from './definition/definitions.ts'
import { type Fields, isRecord, type Value } from './definition/field-kinds.ts'
import { type Files, filesIn } from './files.ts'
import { type JsonFile, jsonFile } from './json-file.ts'
import { samplesOf } from './records/samples.ts'
import { type Changes, Table } from './records/table.ts'
import { type Route, routesOf } from './routes.ts'

export interface KeptFirm {
  tables: Record<string, Changes>
  notes: Record<string, Value>
}

const isKeptFirm = (read: unknown): read is KeptFirm =>
  isRecord(read) && isRecord(read.tables) && isRecord(read.notes)

const rememberedAnswers = 100

export interface FirmOptions {
  /** The folder that keeps the changes; without one they last until the end. */
  data?: string
  /** API path → number of sample records, for lists that need more than their module defines. */
  samples?: Record<string, number>
}

/** All data of the stand-in's sample firm. */
export class Firm {
  readonly modules: Module[]
  readonly routes: ReadonlyMap<string, Route>
  private readonly tables = new Map<string, Table>()
  private notes: Record<string, Value> = {}
  private readonly answers = new Map<string, unknown>()
  private readonly captions = new Map<string, string>()
  /** Counts the resets, so that a job from before a reset stops reporting. */
  resets = 0
  readonly files: Files
  private readonly changes: JsonFile<KeptFirm>
  private readonly sampleCounts: Record<string, number>

  constructor(modules: Module[], { data, samples = {} }: FirmOptions = {}) {
    this.modules = modules
    this.files = filesIn(data && join(data, 'files'))
    this.changes = jsonFile(data && join(data, 'changes.json'), isKeptFirm)
    this.sampleCounts = samples
    for (const entity of modules.flatMap((module) => module.entities ?? [])) {
      if (this.tables.has(entity.path)) throw new Error(`The entity ${entity.path} is defined twice`)
      this.open(entity)
    }
    this.routes = routesOf(modules)
    const kept = this.changes.read()
    if (!kept) return
    this.notes = kept.notes
    for (const [path, changes] of Object.entries(kept.tables)) this.table(path).restore(changes)
  }

  /** A path also works when the entity's module is missing: the table is empty then. */
  table(path: string): Table
  table<F extends Fields>(entity: Entity<F>): Table<RecordOf<F>>
  table(entity: string | Entity): Table {
    const path = typeof entity === 'string' ? entity : entity.path
    return this.tables.get(path) ?? this.open({ path, fields: {}, actions: {} })
  }

  captionOf(path: string, id: number): string {
    const known = this.captions.get(`${path} ${id}`)
    if (known !== undefined) return known
    const table = this.table(path)
    const record = table.find(id)
    const caption = record
      ? (table.entity.caption?.(record, this) ?? String(record.name ?? record.title ?? id))
      : ''
    this.captions.set(`${path} ${id}`, caption)
    return caption
  }

  /** Small values that are not records, by name: a setting, a session, a like. */
  note(name: string): Value | undefined {
    return this.notes[name]
  }

  writeNote(name: string, value: Value | undefined) {
    if (value === undefined) delete this.notes[name]
    else this.notes[name] = value
    this.changes.write(() => this.kept())
  }

  /** Caches a result until a record changes. */
  cached<T>(request: string, answer: () => T): T {
    const known = this.answers.get(request)
    if (known !== undefined) return known as T
    const [oldest = ''] = this.answers.keys()
    if (this.answers.size >= rememberedAnswers) this.answers.delete(oldest)
    const found = answer()
    this.answers.set(request, found)
    return found
  }

  recordChanged() {
    this.forget()
    this.changes.write(() => this.kept())
  }

  /** Goes back to the samples. */
  reset() {
    this.resets++
    this.notes = {}
    this.forget()
    this.files.clear()
    for (const table of this.tables.values()) table.restore({})
    this.changes.write(() => this.kept())
  }

  close() {
    this.changes.close()
  }

  private open(entity: Entity): Table {
    const samples = samplesOf(entity, this, this.sampleCounts[entity.path])
    const table = new Table(entity, samples, this)
    this.tables.set(entity.path, table)
    return table
  }

  private forget() {
    this.answers.clear()
    this.captions.clear()
  }

  /** Replaces all data by what `kept` has returned. */
  restore({ tables, notes }: KeptFirm) {
    this.notes = notes
    for (const [path, table] of this.tables) table.restore(tables[path] ?? {})
    this.recordChanged()
  }

  kept(): KeptFirm {
    const tables = [...this.tables].map(([path, table]): [string, Changes] => [path, table.kept()])
    return {
      notes: this.notes,
      tables: Object.fromEntries(tables.filter(([, changes]) => Object.keys(changes).length)),
    }
  }
}
