import type { TemplateResult } from 'lit-html'
import type { CallerDetails } from '#layout/module-actions.ts'
import type { CodeTable } from '#lib/data/codes.ts'
import type { AnyDialog } from '#lib/form/dialog/dialog.ts'
import type { Part } from '#lib/form/fields/part.ts'
import type { Parts } from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { Columns } from '#lib/grid/columns.ts'
import type { GridScreen, ListButton } from '#lib/grid/screen.ts'
import type { Place } from './place/place.ts'
import type { DeskRequest } from './requests/record.ts'

export type DeskName = 'maintenance' | 'intercom'

/** The lists of requests; a desk may do without the planned ones. */
export type ListKind = 'work' | 'plane' | 'finished' | 'all'

/** What differs between the two desks. */
export interface DeskDefinition {
  /** The first part of its routes and API paths. */
  name: DeskName
  /** The request types; its `codes` are those that a dispatcher chooses from. */
  types: CodeTable
  place: Place
  /** Whether adding, searching and messaging are offered only with the right to their path. */
  checksRights: boolean
  lists: DeskLists
  intake: DeskIntake
  card: DeskCard
  /** A full search also takes the request's id, shows more about each hit, and opens a single hit directly. */
  search: 'full' | 'short'
}

interface DeskLists {
  /** Grid ids; the server knows each list by the same name. */
  ids: Record<Exclude<ListKind, 'plane'>, string> & { plane?: string }
  /** The commands that push a new and a changed row. */
  pushes: { add: string; edit: string }
  columns(kind: ListKind): Columns<DeskRequest>
  rowClasses?: GridScreen<DeskRequest>['rowClasses']
  /** Further buttons of the open requests. */
  buttons?: ListButton<DeskRequest>[]
  opensInTableMode?: boolean
}

/** The form that takes a new request and gives an open one another address. */
interface DeskIntake {
  title: string
  /** The caller's fields stay in the form while it changes an address. */
  keepsCaller?: boolean
  /** Also looks up the number of an incoming call, shows what is known about the caller, and offers to block him. */
  screensCaller?: boolean
  /** Fields between the place and the arrival time. */
  details?: Parts
  /** The field that gets the focus once the place is complete. */
  afterPlace: string
  /** Stands below the text of the request. */
  phrases?: Part
  /** Buttons beside the hand-off. */
  tools?(form: AnyDialog): TemplateResult
  handOff: HandOff
  /** Takes the place that a call or the other desk names. */
  locate(form: Form, details: CallerDetails): Promise<void>
}

/** Moves a caller to the other desk. */
interface HandOff {
  /** Loads the other desk's form, and returns the function that opens it. */
  loads(): Promise<(details: CallerDetails) => unknown>
  /** The helper's query that finds the same place there. */
  type: string
  /** What the other desk calls the level below the address. */
  entrance: string
  label: string
  icon: string
}

export interface DeskCard {
  /** Beside the type: what is broken. */
  unit?: Part
  /** Above the mechanic. */
  state?: Parts
  /** Below the comments. */
  last?: Parts
  stopCode: Part
  /** What the request's text names after the address. */
  textNames: 'lift' | 'caller'
  /** Added to the end of the copied text. */
  copyEnd?: string
  /** The robot sends its own text after a question, or the dispatcher edits the text in a form. */
  sends: 'directly' | 'by form'
  extras: ('closed by' | 'return' | 'link' | 'history')[]
}

/** Opens the card of a request; after a save the row is refreshed in the list of that id. */
export type OpenCard = (id: number | string, listId?: string) => Promise<unknown>

export const deskRoute = (name: DeskName) => `${name}/dispatcher`

export const requestsPath = ({ name }: DeskDefinition, action: string) => `${name}/requests/${action}`

export const accessKey = (desk: DeskDefinition, action: string) =>
  desk.checksRights ? requestsPath(desk, action) : undefined
