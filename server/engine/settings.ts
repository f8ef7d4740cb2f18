/*
 * Answers the settings requests of a pane and keeps the changes as one note of the firm per path.
 * Only changed values are stored; reading lays them over the pane's initial values, which also
 * decide the type of what is saved. `handle` tries an upload, then a named action, then reading,
 * then saving, and `unknown` checks the names for the same cases.
 */
import { isTicked, listOf, numberOf, type Sent, textOf } from '../http/fields.ts'
import type { Endpoint, SettingsPane } from './definition/definitions.ts'
import { isRecord, type Value, type Values } from './definition/field-kinds.ts'
import { namesBesides } from './definition/takes.ts'
import type { Firm } from './firm.ts'
import { demandRight } from './rights.ts'

const noteOf = (path: string) => `settings ${path}`

/** The present values of a settings pane. */
export function settingsOf(firm: Firm, path: string, pane: SettingsPane): Values {
  const values = { ...pane.values, ...changedSettings(firm, path) }
  // Secret values are left out of the reply; `values` is a fresh object, so the pane keeps them.
  for (const name of pane.secret ?? []) delete values[name]
  return values
}

/** The values that were changed since the start. */
export function changedSettings(firm: Firm, path: string): Values {
  // Before the first change there is no record here, which counts as no changes.
  const changed = firm.note(noteOf(path))
  return isRecord(changed) ? changed : {}
}

/**
 * The merge is shallow: a nested setting in `values` replaces the stored one whole.
 */
export const changeSettings = (firm: Firm, path: string, values: Values) =>
  firm.writeNote(noteOf(path), { ...changedSettings(firm, path), ...values })

/** A request without `save` reads the values; with `save` it changes one. */
export const settings = (path: string, pane: SettingsPane): Endpoint => ({
  handle(call) {
    const { fields, firm } = call
    if (pane.upload && call.isMultipart) return pane.upload.handle(call)
    const action = pane.actions?.[textOf(fields.action)]
    if (action) return action.handle(call)
    if (!isTicked(fields.save)) return { res: settingsOf(firm, path, pane) }
    // Reading has already returned by now, so only saving asks for the `edit` right.
    demandRight(call, 'edit')
    const before = changedSettings(firm, path)
    firm.writeNote(noteOf(path), withValue(before, pane.values, stepsOf(fields.name), fields.val))
    return { ok: true }
  },
  unknown(request) {
    const { fields } = request
    const action = pane.actions?.[textOf(fields.action)]
    if (action) return action.unknown(request)
    // Under test the names of a submitted form are checked without their values, so `action` may be any of them.
    const actions = fields.action === '' ? Object.values(pane.actions ?? {}) : []
    // One action that accepts all the names is enough.
    if (actions.some((one) => one.unknown(request).length === 0)) return []
    if (pane.upload?.unknown(request).length === 0) return []
    // Only the outermost name is checked: `a[b]` is accepted when the pane has `a`.
    const [name] = stepsOf(fields.name)
    const others = namesBesides(['save', 'name', 'val'], fields)
    return [
      ...others.map((other) => `field "${other}": a settings pane takes only save, name and val`),
      ...(name && !(name in pane.values) ? [`setting "${name}": give it a value in the pane ${path}`] : []),
    ]
  },
})

/**
 * `a[b][c]` gives a, b, c; a missing name gives an empty list.
 */
const stepsOf = (name: Sent | undefined) =>
  textOf(name)
    .split(/[[\]]+/)
    .filter(Boolean)

/**
 * Copies every level on the way down and leaves `values` untouched. With start `{ a: { b: 0, c: 2
 * } }`, no changes, name `a[b]` and val `1`, it returns `{ a: { b: 1, c: 2 } }`.
 */
function withValue(
  values: Values,
  start: Values,
  [name = '', ...rest]: string[],
  sent: Sent | undefined,
): Values {
  // Falling back to the initial value keeps the neighbours of a nested setting, such as `c` above,
  // in the stored change.
  const [before, first] = [values[name] ?? start[name], start[name]]
  if (rest.length === 0) return { ...values, [name]: likeBefore(first, sent) }
  const member = withValue(isRecord(before) ? before : {}, isRecord(first) ? first : {}, rest, sent)
  return { ...values, [name]: member }
}

/** A setting keeps the type of its initial value. */
function likeBefore(start: Value | undefined, sent: Sent | undefined): Value {
  // Booleans go first because they accept any ticked form, such as `1` or `on`. Further down, a
  // number that is sent as `true` becomes 1.
  if (typeof start === 'boolean') return isTicked(sent)
  if (Array.isArray(start) || Array.isArray(sent)) return listOf(sent)
  if (['true', 'false'].includes(textOf(sent)))
    return typeof start === 'number' ? Number(isTicked(sent)) : isTicked(sent)
  return typeof start === 'number' ? numberOf(sent) : textOf(sent)
}
