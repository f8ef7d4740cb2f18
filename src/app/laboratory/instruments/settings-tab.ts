/*
 * Builds the settings tab of the instruments module, covering several holders for one instrument,
 * the inventory prefix and open access to instrument data. The detailed access options are grouped
 * under the openSI tick, and their bracketed names tie them to it.
 */
import { html } from 'lit-html'
import * as field from '#lib/form/fields.ts'
import { optionsOf, tabOfSettings } from '../settings/tab.ts'

/**
 * Runs from the widest audience to the narrowest: 10 includes visitors who are not signed in, 0
 * only staff who have access to the instrument cards.
 */
const audiences = [
  { value: '10', label: 'Для всех', hint: 'Открытый доступ для всех (в том числе без авторизиации)' },
  { value: '1', label: 'Для сотрудников', hint: 'Для всех авторизированных сотрудников' },
  { value: '0', label: 'Для назначенных', hint: 'Для сотрудников, которым доступны учетные карточки СИ' },
]

/**
 * Each key becomes part of a setting's name, so 'mod' gives openSI[mod] and renaming a key renames
 * the setting. The key 'for' is taken by the audience above these ticks.
 */
const shownData = {
  name: 'Наименование и тип СИ',
  mod: 'Модель',
  year: 'Год выпуска',
  znum: 'Заводской номер',
  zfact: 'Завод-изготовитель',
  dprim: 'Дата приемки',
  dent: 'Дата ввода в эксплуатацию',
  pover: 'Информация о поверке',
  files: 'Файлы с пометкой "Доступен всем"',
}

export const instrumentSettings = tabOfSettings([
  html`<h3 class="form-section-title m-0 fw-normal">Настройки модуля <b>Средства измерения</b></h3>`,
  field.tick('mes_many_user', 'Один прибор может быть у нескольких сотрудников', {
    hint: 'При выдаче СИ новому специалисту - у предыдущего специалиста СИ не будет автоматически изыматься',
  }),
  field.text('InvN_SI', 'Префикс инвентарного номера', {
    placeholder: 'Префикс инвентарного номера СИ',
    hint: '*Если указать, то данный префикс документах и таблицах СИ. А номер СИ будет генерироваться автоматически.',
  }),
  field.tick('openSI', 'Открытый доступ к информации о СИ', {
    hint: 'Не авторизированные пользователис смогут увидеть информацию о СИ',
  }),
  optionsOf('openSI', [
    field.radios('openSI[for]', 'Доступные параметры:', audiences, { inRow: true }),
    ...Object.entries(shownData).map(([member, label]) =>
      field.tick(`openSI[${member}]`, label, { width: 4 }),
    ),
  ]),
])
