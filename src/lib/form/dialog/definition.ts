import type { TemplateResult } from 'lit-html'
import type { ContainerName } from '../../dialog/container.ts'
import type { Fields } from '../../server/fields.ts'
import type { Reply, RequestFailure, Row } from '../../server/request.ts'
import type { Visit } from '../../visit.ts'
import type { Parts } from '../fields/section.ts'
import type { SendingRules } from '../sending/submission.ts'
import type { Values } from '../values.ts'
import type { Dialog } from './dialog.ts'

export type Words = string | TemplateResult

/** One text for all records, or one for a new and one for a stored record. */
export type ByRecord<T = Words> = T | { add: T; edit: T }

/** The form of a record, in a dialog or on a page. Everything but area, id and title has a default. */
// Functions are written as methods, so that a form with its own record type can be used as a `DialogForm`.
export interface DialogForm<R extends object = Values> extends SendingRules {
  /** The module area, such as `registers/decree`: two areas may have forms of one id. */
  area: string
  id: string
  title: ByRecord
  /** With different titles, the default icon is a plus for a new record and a pen for a stored one. */
  icon?: ByRecord<string>
  container?: ContainerName
  /** Contains no user's work, so it may be shown on the lock screen. */
  forAll?: boolean
  size?: 'sm' | 'lg' | 'xl'

  /** Base of the paths: `<path>/info`, `<path>/add`, `<path>/edit`, `<path>/helper`. */
  path?: string
  /** Paths with other names; an empty one means that there is none. */
  load?: string
  add?: string
  edit?: string
  helper?: string
  loadMethod?: 'GET' | 'POST'
  /** The fields of the request that loads the record; by default its id. */
  params?(id: number): Fields
  /** The name of the field with the id of a stored record. */
  idName?: string

  fields?: Parts
  /** The initial values of a new record, besides those of its fields. */
  initial?(dialog: Dialog<R>): object
  /** Changes the loaded record before it fills the form; returns nothing when there is no such record. */
  reads?(record: R): R | undefined
  /** The message when there is no such record. */
  missing?: string
  /** Further content, above the fields. */
  view?(dialog: Dialog<R>): TemplateResult
  /** Rules between fields; runs after the form was filled, so that filling triggers none of them. */
  ready?(dialog: Dialog<R>): unknown
  /** Runs when the record could not be loaded. The dialog also closes, and the user is told. */
  failed?(failure: RequestFailure): void

  /** Label of the save button; `false` for a dialog that only shows a record. */
  submit?: ByRecord | false
  cancel?: string
  /** The cancel button asks before it discards edits, as the cross does. For labels that don't say so. */
  cancelAsks?: boolean
  /** Further buttons, left of the others. */
  buttons?(dialog: Dialog<R>): TemplateResult
  /** A record that is sent along with the fields, such as picked addresses. */
  carries?(): Fields
  /**
   * Further fields, computed each time the form is sent, such as the rows of a table. The form is then sent
   * URL-encoded.
   */
  adds?(dialog: Dialog<R>): Promise<Fields>

  /** Runs instead of sending the form; it also has to close the dialog. */
  submitted?(dialog: Dialog<R>): unknown

  saved?: AfterSave<R>
  more?: AddAnother<R>
}

/** What a save needs of a list. A list that isn't on the page ignores it. */
interface SavedList {
  reload(): void
  take(rows: Row[]): void
  fetchRow(id: number | string): void
}

/**
 * What follows a save. The dialog closes unless `stays` is set. Lists are given as `() => list`, because a list and
 * its form refer to each other.
 */
export interface AfterSave<R extends object = Values> extends NonNullable<SendingRules['saved']> {
  /** The list that takes the reply's rows. */
  rows?: () => Pick<SavedList, 'take'>
  /** The list that is reloaded. */
  reload?: () => Pick<SavedList, 'reload'>
  /** The list that reloads the saved row. */
  row?: () => Pick<SavedList, 'fetchRow'>
  stays?: boolean
  after?(reply: Reply, dialog: Dialog<R>): unknown
  /**
   * Opens something after the save, unless the user wants to add another record: returns the address of a page, or
   * opens it itself. Not called when the dialog was opened with `onSaved`.
   */
  goes?(reply: Reply, dialog: Dialog<R>): unknown
}

/** The box that asks for another new record after this one. */
export interface AddAnother<R extends object = Values> {
  name?: string
  label?: string
  /** Milliseconds before the next dialog opens; 0 shows an empty form at once. */
  after?: number
  /** The box is ticked in the next dialog too. */
  staysTicked?: boolean
  /** Keeps the dialog open and prepares it for the next record. */
  clears?(dialog: Dialog<R>): unknown
}

/** What an opener may pass to a dialog. */
export interface Opening {
  /** Initial values, over those of the form. */
  presets?: Values
  /** Presets that the user can't change. They are sent even if the form has no such field. */
  locked?: Values
  /** The presets are unsaved work, such as the details of a call, so closing asks. */
  isWork?: boolean
  title?: Words
  /** Label of the button that saves. */
  submit?: Words
  onSaved?: (reply: Reply) => unknown
  /** Loads the record instead of the form's own path. */
  loads?: () => Promise<object>
  container?: ContainerName
  /** Shows the form on this page, not in a dialog. */
  page?: {
    element: HTMLElement
    visit: Visit
    /** Cancelling only closes the form, and doesn't leave the page. */
    inline?: boolean
  }
}
