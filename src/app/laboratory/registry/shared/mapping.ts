/*
 * Binds the laboratory's employees and instruments to their records in the registry, in table
 * dialogs with a select box on each row. Both dialogs load our list and the registry's, turn the
 * registry's records into options and draw the rows with their present bindings. Only then are the
 * select boxes and the saving attached, because they work on the rows already in the dialog. A
 * choice is saved by itself, and the registry's records go along with it, keyed by id.
 */
import { html, type TemplateResult } from 'lit-html'
import { assetAddress } from '#lib/config.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { type FieldSaving, saveEachField } from '#lib/form/save-field.ts'
import type { Fields } from '#lib/server/fields.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { post } from '#lib/server/request.ts'
import { comparable } from '#lib/text/comparable.ts'
import { fromDB } from '#lib/text/dates.ts'
import type { Source } from '#lib/widgets/select/search.ts'
import { selectBox } from '#lib/widgets/select/select-box.ts'
import type { ListReader, RegistryEmployee, RegistryId, RegistryInstrument } from './records.ts'
import { closeWithError, openTableDialog } from './registry-dialog.ts'

interface Option {
  id: RegistryId
  text: string
  hint?: string
}

/**
 * The id -1 stands for no binding. It is offered as a choice like the others, and the checks for
 * an id above zero then treat it as unbound.
 */
const unbound: Option = { id: -1, text: 'Не указан' }

function searchIn(options: Option[]): Source {
  // The text to search is prepared once here and serves all the select boxes of the dialog.
  const entries = [unbound, ...options].map(({ id, text, hint = '' }) => ({
    value: String(id),
    title: text,
    look: html`${text}<small class="choice-hint">${hint}</small>`,
    searched: comparable(`${text} ${hint}`),
  }))
  return {
    find(typed) {
      // Each typed word must occur somewhere in the name or the hint, in any order, so a surname
      // and part of a number together narrow the list. An empty text splits into one empty word,
      // which every entry contains, so the whole list comes back.
      const words = comparable(typed).split(/\s+/)
      return { entries: entries.filter(({ searched }) => words.every((word) => searched.includes(word))) }
    },
  }
}

/** A binding stays visible when the registry no longer lists its record. */
function boundOption(options: Option[], id: RegistryId | undefined, storedName?: string): Option | undefined {
  // Missing, zero, negative and non-numeric ids all mean that nothing is bound.
  if (!id || !(Number(id) > 0)) return undefined
  // Ids are compared as text because one side may hold a number and the other a string. If 12 is
  // not among the options and no name was stored, the cell shows "ID 12".
  return options.find((option) => String(option.id) === String(id)) ?? { id, text: storedName || `ID ${id}` }
}

/**
 * Holds only the present choice; the others come from the search source once the select box is
 * attached. An unbound row starts with an empty value, not with -1.
 */
const bindingCell = (name: string, label: string, bound?: Option) => html`<td class="registry-binding">
  <div class="form-group">
    <select class="form-select selList" name=${name} aria-label=${label}>
      <option value=${bound?.id ?? ''} selected>${bound?.text}</option>
    </select>
  </div>
</td>`

/** Saves each choice as soon as it is made. */
function saveBindings({ element, visit }: Dialog, options: Option[], saving: FieldSaving): void {
  // Call it after showRows: it looks up the selects that are in the dialog now, and later ones
  // would get no search.
  const source = searchIn(options)
  for (const select of element.querySelectorAll('select'))
    selectBox(select, source, { placeholder: unbound.text })
  saveEachField(element, saving, visit)
}

/**
 * A record with id 5 goes under "id_5"; if an id occurs twice, the later record wins.
 */
const byId = (records: (Fields & { id: RegistryId })[]): Fields =>
  Object.fromEntries(records.map((record) => [`id_${record.id}`, record]))

const note = (text: string) => html`<p class="text-danger small">${text}</p>`

interface StaffMember {
  id: RegistryId
  fio: string
  funct: string
  snils?: string
  ava?: string
  fgisid?: RegistryId
}

interface StaffInfo {
  users?: StaffMember[]
  fgis?: { uid: RegistryId; fid: RegistryId; fio: string }[]
}

interface StaffSource {
  employees: ListReader<RegistryEmployee>
  /** Shows that a list is empty; by default in a message. */
  refuse?(dialog: Dialog, text: string): void
  /** What goes with every save; by default the `id_<registry id>` entries as they are. */
  savedWith?(entries: Fields, employees: RegistryEmployee[]): Fields
}

/**
 * Missing parts are dropped before joining, so they leave no double spaces.
 */
const fullName = ({ secondName, firstName, patronymic }: RegistryEmployee) =>
  [secondName, firstName, patronymic].filter(Boolean).join(' ')

function staffRow(member: StaffMember, place: number, bound?: Option): TemplateResult {
  const { id, fio, funct, snils, ava } = member
  return html`<tr data-id=${id} data-snils=${snils ?? ''}>
    <td>${place + 1}</td>
    <td><img class="rounded-circle" src=${ava ? userPicture(48, ava) : assetAddress('images/80_ava.png')} width="40" height="40" alt="" /></td>
    <td>${fio}<small>${funct}</small><small>СНИЛС: ${snils || html`<i>не указан</i>`}</small></td>
    ${bindingCell(`user_${id}`, `Сотрудник во ФГИС: ${fio}`, bound)}
  </tr>`
}

export function mapStaff({
  employees,
  refuse = closeWithError,
  savedWith = (entries) => entries,
}: StaffSource): Promise<void> {
  // The button above the table is there before the data, so it calls through this variable, which
  // does nothing until the rows are drawn.
  let bySNILS = () => {}
  return openTableDialog(
    {
      id: 'FormUsersList',
      title: 'Привязка сотрудников ко ФГИС',
      above: () => html`<button type="button" class="btn btn-sm btn-success mb-2" @click=${() => bySNILS()}>
          <i class="fas fa-link" aria-hidden="true"></i> Связать по СНИЛСу
        </button>
        ${note('*Если во ФГИС будет изменены ФИО или функционал - необходимо обновить данные!')}`,
      headings: ['№', 'Фото', 'ФИО, должность', 'Сотрудник во ФГИС'],
    },
    async (dialog, showRows) => {
      const { visit } = dialog
      const { res } = await post<{ res?: StaffInfo }>('laboratory/fgis/staffinfo', {}, { visit })
      const list = await visit.keep(employees(visit))
      // The registry's list is checked before ours, so when both are empty the message is about
      // the registry.
      if (!list?.length) return refuse(dialog, 'Пользователи во ФГИС не найдены')
      const { users, fgis } = res ?? {}
      if (!users?.length) return refuse(dialog, 'Пользователи не найдены')

      // The extra snils field serves the matching by number below; the search finds the number
      // through the hint.
      const options = list.map((one) => ({
        id: one.id,
        text: fullName(one),
        hint: `СНИЛС: ${one.snils ?? ''}`,
        snils: String(one.snils ?? ''),
      }))
      const boundTo = ({ id, fgisid }: StaffMember) => {
        // The separate list of bindings is searched by our user's id (uid); its fid is the id in
        // the registry.
        const stored = fgis?.find(({ uid }) => String(uid) === String(id))
        // The member's own fgisid wins, and the separate list fills in only when that is missing
        // or not above zero. With fgisid 0 and a stored fid of 31 the row is bound to 31. The
        // stored name is shown if the registry no longer lists the employee.
        return boundOption(options, Number(fgisid) > 0 ? fgisid : stored?.fid, stored?.fio)
      }
      showRows(users.map((member, place) => staffRow(member, place, boundTo(member))))
      // By default only the id, the full name and the functions of each employee go with a save;
      // savedWith may change that and gets the full list for it.
      const entries = list.map((one) => ({ id: one.id, fio: fullName(one), func: one.workplaces?.functions }))
      saveBindings(dialog, options, { path: 'laboratory/fgis/staff', data: savedWith(byId(entries), list) })

      bySNILS = () => {
        for (const { id, snils } of users) {
          // Members without a number are skipped, or they would match a registry employee whose
          // number is empty too. The rest are compared exactly as text, so a different punctuation
          // is no match.
          const match = snils && options.find((option) => option.snils === String(snils))
          // The first match is picked, replacing an earlier choice; members without a match keep
          // theirs.
          if (match) dialog.pick(`user_${id}`, match.id, match.text)
        }
      }
    },
  )
}

type Instrument = {
  id: number | string
  name: string
  invn: string
  znum: string
  dbuy: string
  fgisid?: RegistryId
}

/**
 * Rendered for bound rows as well, only hidden, so that a save can show or hide it without drawing
 * the table again.
 */
const unboundSign = (isBound: boolean) =>
  html`<span class="registry-unbound" ?hidden=${isBound}><i
    class="fas fa-triangle-exclamation text-danger"
    role="img"
    title="Не указан"
    aria-label="Не указан"
  ></i> </span>`

const instrumentRow = ({ id, name, invn, znum, dbuy }: Instrument, place: number, bound?: Option) => html`<tr>
  <td>${place + 1}</td>
  <td>${unboundSign(Boolean(bound))}${name}<small>Инв.№ ${invn}, Зав.№ ${znum}, куплен: ${fromDB(dbuy)}</small></td>
  ${bindingCell(`fgis_${id}`, `Ссылка во ФГИС: ${name}, инв.№ ${invn}`, bound)}
</tr>`

export const mapInstruments = (instruments: ListReader<RegistryInstrument>): Promise<void> =>
  openTableDialog(
    {
      id: 'FormSIfgisList',
      title: 'Средства измерений во ФГИС',
      above: () =>
        note(
          '*Если во ФГИС будет изменены: название, инв.№, зав.№, дата ввода - необходимо обновить данные!',
        ),
      headings: ['№', 'Название', 'Ссылка во ФГИС'],
    },
    async (dialog, showRows) => {
      const { visit } = dialog
      const { rows } = await post<{ rows?: Instrument[] }>('laboratory/measuring/list', {}, { visit })
      // A reply without rows closes the dialog with no message, unlike an empty list, which is
      // told below.
      if (!rows) return dialog.close()
      const list = await visit.keep(instruments(visit))
      if (!list?.length) return closeWithError(dialog, 'Ошибка', 'Средства измерения во ФГИС не найдены')
      if (!rows.length) return closeWithError(dialog, 'Ошибка', 'Средства измерения не найдены')

      const options = list.map(({ id, equipment_name, factory_number, inventory_number, dateIn }) => ({
        id,
        text: `${equipment_name} (${factory_number ?? ''})`,
        hint: `${inventory_number ?? ''}. Дата ввода: ${dateIn ?? ''}`,
      }))
      // No stored name is passed here, so an instrument that has gone from the registry's list
      // appears as its id.
      showRows(rows.map((row, place) => instrumentRow(row, place, boundOption(options, row.fgisid))))
      saveBindings(dialog, options, {
        path: 'laboratory/fgis/si',
        data: byId(list),
        // Keeps the warning sign in step with the saved choice: 15 hides it, -1 brings it back.
        saved: (select) =>
          select
            .closest('tr')
            ?.querySelector('.registry-unbound')
            ?.toggleAttribute('hidden', Number(select.value) > 0),
      })
    },
  )
