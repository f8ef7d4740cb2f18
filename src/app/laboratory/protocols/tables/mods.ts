/*
 * Maps each table that a kind of protocol can use to a function that takes the table's parameters
 * and returns a `TableUse`. Nothing is imported at that point: `load` fetches the file and gives a
 * function that still needs the open protocol. Several entries share the name `tab2` or `act`,
 * since they are variants of the same table for different kinds.
 */
import type { OpenProtocol } from '../open-protocol.ts'
import type { Table } from './table.ts'

/** A table with the parameters that a kind gives it. */
export interface TableUse {
  name: string
  load(): Promise<(protocol: OpenProtocol) => Table>
}

type TableFile<Params extends unknown[]> = { default(protocol: OpenProtocol, ...params: Params): Table }

/**
 * Works in three steps: name and importer here, parameters where a kind is defined, protocol when
 * one is opened. `Params` is inferred from the file's default export, so a kind that passes the
 * wrong parameters fails type checking.
 */
const named =
  <Params extends unknown[]>(name: string, load: () => Promise<TableFile<Params>>) =>
  (...params: Params): TableUse => ({
    name,
    load: () => load().then((file) => (protocol) => file.default(protocol, ...params)),
  })

/** Every table that a kind can use. A table's code loads with the first kind that does. */
export const mods = {
  pribors: named('pribors', () => import('./instruments/pribors.ts')),
  main: named('main', () => import('./main-parameters.ts')),
  periodicRequirements: named('tab2', () => import('./requirements/periodic.ts')),
  partialRequirements: named('tab2', () => import('./requirements/partial.ts')),
  periodicAct: named('act', () => import('./act/periodic.ts')),
  partialAct: named('act', () => import('./act/partial.ts')),
  caeit: named('caeit', () => import('./measurements/caeit.ts')),
  grounding: named('grounding', () => import('./measurements/grounding.ts')),
  overcurrent: named('overcurrent', () => import('./measurements/overcurrent/overcurrent.ts')),
  techrec: named('techrec', () => import('./measurements/techrec.ts')),
  testLift: named('testLift', () => import('./measurements/test-lift.ts')),
  ndList: named('ndList', () => import('./assessment/nd-list.ts')),
  tIsp: named('tIsp', () => import('./assessment/checks.ts')),
  metal: named('metal', () => import('./assessment/metal.ts')),
  devcheck: named('devcheck', () => import('./assessment/devcheck.ts')),
  techdoc: named('techdoc', () => import('./assessment/techdoc.ts')),
  fullAct: named('act', () => import('./assessment/act/full.ts')),
  conclusion: named('act', () => import('./assessment/act/conclusion.ts')),
  visualelka: named('visualelka', () => import('./visualelka.ts')),
}
