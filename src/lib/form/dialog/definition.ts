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

/** One text for all, or one for a new record and one for a stored one. */
export type ByRecord<T = Words> = T | { add: T; edit: T }

/** The form of a record, in a dialog or on a page. All but area, id and title has a usual answer. */
// Rules are written as methods, so that a dialog with its own record type still counts as a dialog.
export interface DialogForm<R extends object = Values> extends SendingRules {
  /** The module area, such as `registers/decree`: two areas may have forms of one id. */
  area: string
  id: string
  title: ByRecord
  /** A title for each record has a plus for a new one and a pen for a stored one unless said otherwise. */
  icon?: ByRecord<string>
  container?: ContainerName
  /** Holds nothing of a user's work, so that it may stand over the lock screen. */
  forAll?: boolean
  size?: 'sm' | 'lg' | 'xl'

  /** Base of the paths: `<path>/info`, `<path>/add`, `<path>/edit`, `<path>/helper`. */
  path?: string
  /** Paths with other names; an empty one is not used. */
  load?: string
  add?: string
  edit?: string
  helper?: string
  loadMethod?: 'GET' | 'POST'
  /** What loads the record; its id unless said otherwise. */
  params?(id: number): Fields
  /** The name under which the id of a stored record is sent. */
  idName?: string

  fields?: Parts
  /** What a new record starts with, besides its fields' own start values. */
  initial?(dialog: Dialog<R>): object
  /** Changes a loaded record before it fills the form; nothing when the reply holds no record. */
  reads?(record: R): R | undefined
  /** What the user hears when there is no such record. */
  missing?: string
  /** What else the dialog shows, above its fields. */
  view?(dialog: Dialog<R>): TemplateResult
  /** Rules between fields; runs once the form is filled, so that filling sets nothing off. */
  ready?(dialog: Dialog<R>): unknown
  /** What a failed load does besides closing the dialog and telling the user. */
  failed?(failure: RequestFailure): void

  /** Label of the button that saves; `false` for a dialog that only shows. */
  submit?: ByRecord | false
  cancel?: string
  /** The cancel button asks before edits are lost, as the cross does: for a label that doesn't say they will be. */
  cancelAsks?: boolean
  /** Further buttons, left of the others. */
  buttons?(dialog: Dialog<R>): TemplateResult
  /** A record to send along, into which the fields are merged, such as picked addresses. */
  carries?(): Fields
  /** Fields that are worked out at each sending, such as the rows of a table. The form then goes URL-encoded. */
  adds?(dialog: Dialog<R>): Promise<Fields>

  /** The form is sent nowhere: its submit runs this, which also closes the dialog. */
  submitted?(dialog: Dialog<R>): unknown

  saved?: AfterSave<R>
  more?: AddAnother<R>
}

/** What a save asks of a list; one that is not on the page does nothing. */
interface SavedList {
  reload(): void
  take(rows: Row[]): void
  fetchRow(id: number | string): void
}

/**
 * What follows a save. The dialog closes unless it is to stay. Lists are given as `() => list`, because a list and
 * its form name each other.
 */
export interface AfterSave<R extends object = Values> extends NonNullable<SendingRules['saved']> {
  /** The list that takes the reply's rows. */
  rows?: () => Pick<SavedList, 'take'>
  /** The list that is loaded anew. */
  reload?: () => Pick<SavedList, 'reload'>
  /** The list whose row is fetched anew. */
  row?: () => Pick<SavedList, 'fetchRow'>
  stays?: boolean
  after?(reply: Reply, dialog: Dialog<R>): unknown
  /**
   * What opens after the save, unless the user goes on to add another record: it gives the address of a page, or opens
   * something itself. It is skipped when the dialog was opened with `onSaved`.
   */
  goes?(reply: Reply, dialog: Dialog<R>): unknown
}

/** The box that asks for another new record after this one. */
export interface AddAnother<R extends object = Values> {
  name?: string
  label?: string
  /** Milliseconds between the closed dialog and the next one; 0 puts an empty form in its place at once. */
  after?: number
  /** The box is ticked in the next dialog too. */
  staysTicked?: boolean
  /** The dialog stays and this readies it for the next record, in place of opening another. */
  clears?(dialog: Dialog<R>): unknown
}

/** What an opener gives a dialog. Nobody reaches into an opened form. */
export interface Opening {
  /** Values for the fields, over those that a new record starts with. */
  presets?: Values
  /** Presets that the user can't change; they are sent, also where the form has no such field. */
  locked?: Values
  /** The presets are work that was done elsewhere, such as a call that was taken: they are unsaved from the start. */
  isWork?: boolean
  title?: Words
  /** Label of the button that saves. */
  submit?: Words
  onSaved?: (reply: Reply) => unknown
  /** Loads the record in place of the form's own path. */
  loads?: () => Promise<object>
  container?: ContainerName
  /** The form is a part of this page, in place of a dialog. */
  page?: {
    element: HTMLElement
    visit: Visit
    /** Cancelling closes the form, in place of leaving the page. */
    inline?: boolean
  }
}
