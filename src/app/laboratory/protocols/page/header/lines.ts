/*
 * Draws the header's lines for a list of field names. For each name that is to be shown, `line`
 * puts together the icon or picture, the caption, the value and, where editing is allowed, the
 * action that starts it. The texts and rules come from the field table and the editing functions,
 * so nothing is decided twice. Each call reads the record afresh and keeps no state.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { userPicture } from '#lib/server/files/picture.ts'
import type { ProtocolRecord } from '../../record.ts'
import type { MainTab } from '../../running-kind.ts'
import type { ProtocolPage } from '../protocol-page.ts'
import { contactLine } from './contacts.ts'
import { editField, isEditable, isShown, textOf } from './editing.ts'
import { type FieldName, headerFields } from './fields.ts'
import { shownKey, unitOf } from './values.ts'

/**
 * Missing required values are red and carry the class `is-missing`; optional ones are just grey.
 */
export const notGiven = (isOptional?: boolean, text = 'Не указано') =>
  html`<span class=${isOptional ? 'text-secondary' : 'is-missing text-danger'}>${text}</span>`

/** A caption with its value; with an action it is a button. */
export function item(nm: string, prefix: string, value: unknown, edit?: () => unknown): TemplateResult {
  const content = html`<span class="txt">${prefix}</span><span class="line-value">${value}</span>`
  return edit
    ? html`<button type="button" class="line-item" nm=${nm} @click=${() => edit()}>${content}<i class="fas fa-pen line-pen" aria-hidden="true"></i></button>`
    : html`<div class="line-item" nm=${nm}>${content}</div>`
}

export function headerLines(page: ProtocolPage, names: FieldName[]) {
  // Without a kind an empty object serves, so fields that depend on its flags fall back on the
  // record.
  const ofKind = page.protocol.kind?.main() ?? {}
  return names.map((name) => (isShown(page, name, ofKind) ? line(page, name, ofKind) : nothing))
}

function line(page: ProtocolPage, name: FieldName, { isYearOfManufacture, ambient }: MainTab) {
  const { protocol } = page
  const { record } = protocol
  const { id, prefix } = headerFields[name]
  const caption = name === 'ystart' && isYearOfManufacture ? 'Год изготовления: ' : prefix
  // Has three outcomes: undefined when the kind gives no verdict, which leaves the attribute out,
  // and true or false otherwise. Just false adds the note about the instruments' working
  // conditions.
  const isAllowed: boolean | undefined = ambient && Reflect.get(ambient, name)
  const edit = isEditable(page, name) ? () => editField(page, name) : undefined
  // `wparams` is its own class name. The false entries are filtered out, and an empty result drops
  // the attribute.
  const classes = [name === 'wparams' && name, page.refused.has(name) && 'is-refused'].filter(Boolean)
  return html`<li id=${id ?? nothing} class=${classes.join(' ') || nothing} data-allowed=${isAllowed ?? nothing}>
    ${picture(record, name)}
    ${item(shownKey(record, name), caption, html`${value(record, name)}${isAllowed === false ? outOfRange : nothing}`, edit)}
    ${name === 'prorab' || name === 'uowner' ? contactLine(protocol, name) : nothing}
  </li>`
}

const outOfRange = html` <small class="d-block">вне условий работы выбранных приборов</small>`

function picture(record: ProtocolRecord, name: FieldName) {
  const icon = html`<i class="fas fa-fw ${headerFields[name].icon}" aria-hidden="true"></i>`
  if (name !== 'sip' && name !== 'sip2' && name !== 'trainee')
    return html`<span class="line-icon">${icon}</span>`
  // A picture needs both a person and a file, so a file name left after the person is cleared is
  // not shown.
  const file = record[name] && record[`${name}_ava`]
  return html`<span class="line-icon" id="${name}_avatar">${file ? html`<img src=${userPicture(48, file)} alt="" />` : icon}</span>`
}

function value(record: ProtocolRecord, name: FieldName) {
  const text = textOf(record, name)
  // The test is on text, so a temperature of 0 arrives as "0", counts as given and gets its unit.
  if (!text) return notGiven(headerFields[name].optional, name === 'wparams' ? 'не указано' : undefined)
  const { uni_address, factory_address } = record
  if (name === 'address' && uni_address)
    return html`${text}<span class="d-block text-secondary" nm="uni_address">${uni_address}</span>`
  if (name === 'factory' && factory_address)
    return html`${text}<i class="text-secondary" nm="factory_address"> (${factory_address})</i>`
  // `Number` lets the status be 1 or "1". The name stays readable but struck through, so the user
  // sees who has to be replaced.
  if ((name === 'prorab' || name === 'uowner') && Number(record[`${name}_status`]) === 1)
    return html`<s class="text-danger">${text}</s> <small class="text-danger">больше не работает</small>`
  const unit = unitOf(name)
  return unit ? `${text} ${unit}` : text
}
