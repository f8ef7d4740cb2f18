/*
 * Adds and edits the employees of a counterparty in one dialog, whose definition is shared by both
 * ways in. The full name and its three parts are kept equal in both directions: typing the full
 * name splits it, and changing a part joins the parts again. A stored employee is loaded by a
 * request of this file's own, which turns ordinary failures into an empty record.
 */
import { html } from 'lit-html'
import type { DialogForm, Opening } from '#lib/form/dialog/definition.ts'
import { dialogForm, openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { isRecord } from '#lib/form/values.ts'
import { isSessionEnd, post } from '#lib/server/request.ts'
import { yesOrNo } from '../flags.ts'
import { fullNameInput, fullNameOf, namePartInputs, setFields } from '../suggestions/fields.ts'
import { EditDeclination } from './declension.ts'

const path = 'customers/users'

/** A name that is typed without a pick must still reach the record, which keeps only the parts. */
function splitName(form: Form, fullName: string): void {
  // The first two words are Фамилия and Имя, and whatever follows is the Отчество: "А Б В Г" gives
  // `fname` А, `rname` Б and `oname` "В Г". Missing words become empty strings.
  const [fname = '', rname = '', ...rest] = fullName.split(/\s+/)
  // All three are set each time, so a name that got shorter leaves no old part behind.
  setFields(form, { fname, rname, oname: rest.join(' ') })
}

/**
 * Kept apart from `access`, because `edituser` can show the form with these fields alone.
 */
const contact: field.Parts = [
  field.hidden('cid'),
  fullNameInput('Фамилия Имя Отчество', { required: true, typed: splitName }),
  ...namePartInputs,
  field.text('funct', 'Должность', { width: 6 }),
  field.typeAhead('branch', 'Филиал', { width: 6, path: `${path}/tips`, dt: (form) => form.text('cid') }),
  field.phone('phone', 'Телефон', { width: 6 }),
  field.text('email', 'Email', { width: 6 }),
  field.text('comment', 'Комментарий', { width: 9 }),
  field.select('def', 'Основной контакт', yesOrNo, { width: 3, value: '0' }),
  field.tick('status', 'Уволен', { only: 'stored' }),
]

const access = field.section('ClientUserAccess', {
  title: 'Доступ',
  parts: [field.text('login', 'Логин', { width: 6 })],
})

const employeeForm: DialogForm = {
  area: 'system/customers',
  id: 'FormCustomerUserEdit',
  title: { add: 'Новый сотрудник', edit: 'Редактирование сотрудника' },
  size: 'lg',
  path,
  fields: [...contact, access],
  // The full name is edited under `ceo`: the stored `fullname` goes first, and an empty one is put
  // together from the parts. A record without an id is read as none, which is also how the `{}` of
  // `loadEmployee` ends up.
  reads: (employee) =>
    employee.id
      ? { ...employee, def: employee.def || 0, ceo: employee.fullname || fullNameOf(employee) }
      : undefined,
  // The declension is opened by the employee's id, which a new one doesn't have yet.
  buttons: ({ id, isNew }) =>
    isNew
      ? html``
      : html`<button type="button" id="BtnEditDeclination" class="btn btn-secondary me-auto" @click=${() => EditDeclination(id)}>
          Склонение
        </button>`,
  // Both the full name and its parts are sent, so they must agree.
  ready: (dialog) =>
    dialog.on(['fname', 'rname', 'oname'], () => dialog.set('ceo', fullNameOf(dialog.values))),
  saved: { onlyWithId: true },
}

const editor = dialogForm(employeeForm)

/** A request that fails counts as an employee that isn't there. */
async function loadEmployee(id: number): Promise<object> {
  try {
    const { res } = await post(`${path}/info`, { id })
    return isRecord(res) ? res : {}
  } catch (failure) {
    // The end of the session is no answer about the employee, so it goes on to the caller.
    if (isSessionEnd(failure)) throw failure
    return {}
  }
}

/**
 * `cid` stands last, so presets of the caller can't move the employee to another counterparty.
 */
export const adduser = (cid: number, opening: Opening = {}) =>
  editor.open(0, { ...opening, presets: { ...opening.presets, cid } })

/**
 * The set of fields depends on the call, so the form is opened from a definition rather than
 * through `editor`. With `hideAccess` a copy without the login section is used, and `employeeForm`
 * itself stays as it is.
 */
export const edituser = (uid: number, { hideAccess, ...opening }: Opening & { hideAccess?: boolean } = {}) =>
  openFor(hideAccess ? { ...employeeForm, fields: contact } : employeeForm, uid, {
    loads: () => loadEmployee(uid),
    ...opening,
  })
