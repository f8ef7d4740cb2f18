/*
 * Describes the columns of the protocol journal: their headings, widths, display and editing in
 * place. Small helpers build the recurring kinds, such as yes/no flags, selects fed by the server
 * and bounded number inputs, and `journalColumns` arranges them in groups. The status column is
 * special, because a mark set by the page can override the status that came from the server.
 * Columns marked `whenOpen` wait for their group to be opened, and those marked `hidden` are not
 * shown at first.
 */
import { type Code, codeIcon, codeTable } from '#lib/data/codes.ts'
import { data, isOn } from '#lib/data/settings.ts'
import * as column from '#lib/grid/columns.ts'
import { lg } from '#lib/text/dates.ts'
import { assessments, journalStandards, journalStatuses } from '../../codes.ts'
import { installationAddress } from '../../columns.ts'
import { addsCounterparty, addsEmployee } from '../../lifts/editor-buttons.ts'
import { drives, feedOf, type LiftKey, liftHelper } from '../../lifts/fields.ts'
import { protocols } from '../record.ts'
import { Signing } from './filters.ts'
import { type JournalRow, protocolPage } from './row.ts'

/**
 * The table is keyed by the values of `Signing` that a row can have. `ownAwaited` is left out
 * because it occurs only in filters.
 */
const signingStates = codeTable({
  [Signing.none]: { label: 'Отсутствует', icon: 'fas fa-minus', color: 'text-secondary' },
  [Signing.needed]: { label: 'Нужно подписать', icon: 'fas fa-signature', color: 'text-danger' },
  [Signing.awaited]: { label: 'Ожидает подписи', icon: 'fas fa-signature', color: 'text-warning' },
  [Signing.beingChecked]: { label: 'На проверке', icon: 'fas fa-gear fa-spin', color: 'text-warning' },
  [Signing.failed]: { label: 'Ошибка проверки', icon: 'fas fa-ban', color: 'text-danger' },
  [Signing.complete]: { label: 'Подписан всеми', icon: 'fas fa-signature', color: 'text-success' },
})

/**
 * Kept apart from `journalStatuses` because it is no status of the server: the page shows it for a
 * row whose `isRefused` is set.
 */
const refused: Code = {
  label: 'Не удалось утвердить',
  icon: 'fas fa-triangle-exclamation',
  color: 'text-danger',
}

/**
 * The refusal wins over the row's real status, which stays untouched in `row.status`. The result
 * is undefined for a status that the table doesn't know, so the callers need a fallback.
 */
const statusOf = (row: JournalRow) => (row.isRefused ? refused : journalStatuses.get(row.status))

const status = column.coded<JournalRow>('status', 'Статус', journalStatuses, {
  width: 70,
  // An unknown status is shown as its raw value instead of an empty cell; `cell` does the same.
  text: (row) => statusOf(row)?.label ?? row.status,
  cell(row) {
    const code = statusOf(row)
    return code ? codeIcon(code) : row.status
  },
  // Unlike the text and the cell, the tip has no fallback: an unknown status gets none.
  tip: (row) => statusOf(row)?.label,
  href: protocolPage,
  className: 'grid-link',
})

/**
 * These two constants let the column options below be written in shorthand, as `{ whenOpen, hidden
 * }`.
 */
const whenOpen = true
const hidden = true

/**
 * A flag column for whether something is there. The labels come as a pair with the negative one
 * first; a pair that is passed replaces both defaults, as in `w_print`, where off reads "Не
 * печатали" and on reads "Распечатан". The columns wait for their group to be opened, and a caller
 * adds further options by spreading the result, as `files` does with `hidden`.
 */
const presence = (field: string, heading: string, [off, on] = ['Отсутствует', 'Загружен']) =>
  column.flag<JournalRow>(field, heading, {
    whenOpen,
    width: 80,
    off: { label: off, icon: 'fas fa-minus', color: 'text-danger' },
    on: { label: on, icon: 'fas fa-check', color: 'text-success' },
  })

/**
 * An editor that gets its choices from the protocols' helper. `options` are spread last, so they
 * can add a button for a new entry, and a `params` among them would replace the one built here.
 * The path is left out of their type because it is fixed.
 */
const select = (key: LiftKey, options?: Omit<column.ServerEditor<JournalRow>, 'path'>) =>
  column.serverSelect<JournalRow>(`${protocols}/helper`, {
    // The request carries what `feedOf` gives for this field and row, and the protocol's own id;
    // as the id is written last, it wins over an `id` from the feed.
    params: (row) => ({ ...feedOf(key, row), id: row.id }),
    ...options,
  })

/**
 * A number input with its bounds: `between(0, 10, 0.01)` lets the speed be entered from 0 to 10 in
 * hundredths. Without a third argument the step stays undefined.
 */
const between = (min: number, max: number, step?: number) => column.typed('number', { min, max, step })

const typedText = column.typed('text')

/**
 * A function rather than a constant, so that the setting `prot_etp`, which decides whether the
 * signature column is hidden, is read when the columns are asked for and not when the module is
 * loaded.
 */
export const journalColumns = (): column.Columns<JournalRow> => [
  column.position(),
  column.tickBox(),
  column.id(),
  status,
  column.coded('etp', 'ЭЦП', signingStates, {
    show: 'icon',
    width: 55,
    hidden: !isOn(data.sets.laboratory?.prot_etp),
  }),
  column.group('Адрес установки', [
    ...installationAddress<JournalRow>({ edit: column.serverSelect(liftHelper) }),
    column.text('front', 'Подъезд', { width: 75, edit: typedText }),
  ]),
  column.text('idnum', 'Рег/зав №', { width: 95, edit: typedText }),
  column.group('Оценка', [
    column.text('prnum', '№ протокола', { whenOpen, edit: typedText }),
    column.date('pdate', 'От', { whenOpen }),
    { ...presence('files', 'Файлы'), hidden },
    column.reference('sip', 'Назначенный специалист', { whenOpen }),
    column.reference('sip2', 'Второй специалист', { whenOpen }),
    column.reference('trainee', 'Стажер', { whenOpen }),
    column.reference('expr', 'Эксперт', { whenOpen }),
    column.coded('tp', 'Тип оценки', assessments, { width: 110 }),
    column.coded('gost', 'ГОСТ', journalStandards, { hidden, width: 70 }),
    column.date('tdate', 'Испытания', { width: 115 }),
    presence('has_act', 'Акт'),
    presence('w_print', 'Акт распечатан', ['Не печатали', 'Распечатан']),
    presence('has_prot', 'Протокол'),
  ]),
  column.text('mtn', 'Месяц готовности', { hidden, text: ({ mtn }) => String(lg.ShortMonth(mtn ?? '')) }),
  column.group('Спец.организация', [
    column.reference('scid', 'Компания', { width: 160, grows: true, edit: select('scid') }),
    column.reference('prorab', 'Прораб', {
      edit: select(
        'prorab',
        addsEmployee('Добавить представителя спец.организации', 'scid', 'Не указана спец.организация'),
      ),
    }),
    column.text('branch', 'Филиал', { whenOpen }),
  ]),
  column.group('Характеристики лифта', [
    column.reference('ltp', 'Назначение'),
    column.reference('factory', 'Изготовитель', { grows: true, edit: select('factory') }),
    column.coded('maindrive', 'Главный привод', drives, { whenOpen }),
    column.quantity('gp', 'Г/П', { whenOpen, width: 70, edit: between(0, 10_000) }),
    column.quantity('speed', 'Скор', { whenOpen, width: 70, filter: 'number', edit: between(0, 10, 0.01) }),
    column.quantity('stops', 'Остановок', { whenOpen, width: 90, edit: between(0, 100) }),
    column.number('ystart', 'Год ввода', { whenOpen, width: 90, edit: between(1960, 2050) }),
  ]),
  // A group whose columns all wait for it to be opened could never be opened.
  column.group('Владелец', [
    column.reference('owner', 'Владелец', {
      grows: true,
      edit: select('owner', addsCounterparty('Добавить владельца', 'tp_ow')),
    }),
    column.reference('uowner', 'Представитель', {
      whenOpen,
      edit: select('uowner', addsEmployee('Добавить представителя владельца', 'owner', 'Не указан владелец')),
    }),
  ]),
  column.group('Заявитель', [
    column.reference('rcid', 'Заявитель', { hidden }),
    column.reference('contract', 'Договор', { hidden, whenOpen }),
    column.date('reqdat', 'Дата поступления', { hidden, whenOpen }),
  ]),
  column.group('Заявка', [
    column.text('dopn', 'Доп.#', { hidden }),
    column.text('dop1', 'Доп.1', { hidden, whenOpen }),
    column.text('dop2', 'Доп.2', { hidden, whenOpen }),
    column.text('dop3', 'Доп.3', { hidden, whenOpen }),
  ]),
  column.text('comment', 'Комментарий', { width: 180 }),
]
