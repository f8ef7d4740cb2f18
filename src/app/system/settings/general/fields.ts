/*
 * Builds the general settings form and the panel for the shared theme. The city and the mail
 * organisation each store several settings for one choice, so they save through saveSettings, keep
 * the choice on show meanwhile and go back to the earlier one if saving fails. The title fields
 * are previewed during typing by changing the settings held in the page and telling their
 * listeners.
 */
import { html } from 'lit-html'
import { byId, type Choice, data, mailServers, ownRobot, settingsTaken } from '#lib/data/settings.ts'
import { toast } from '#lib/dialog/notice.ts'
import { labelled, type Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import { chooseOne } from '#lib/form/fill.ts'
import { isRecord, type Values } from '#lib/form/values.ts'
import { panel } from '#lib/page/panel.ts'
import type { Fields } from '#lib/server/fields.ts'
import { sideBySide } from '#lib/server/files/upload.ts'
import { post } from '#lib/server/request.ts'
import { DaDataAdd } from '#lib/text/address-text.ts'
import { serverSelect } from '#lib/widgets/select/server-select.ts'
import { suggestFromService } from '#lib/widgets/suggest/suggestions.ts'
import { actionButton } from '../busy-button.ts'
import { systemSettings } from '../system-settings.ts'

/**
 * One queue for the whole module, so a city and an organisation chosen in quick succession are
 * also saved one after the other.
 */
const inTurn = sideBySide(1)

/** Settings that belong together; those of a quick second choice must not mix with them. */
const saveSettings = (values: Fields) =>
  inTurn(async () => {
    // The names are posted singly and in order. A failure ends the loop, so later names are not
    // sent and the toast does not appear.
    for (const [name, val] of Object.entries(values))
      await post('system/settings', { save: true, name, val }, { isChange: true })
    toast('success', 'Записано')
  })

/** The input has no name, because only a picked city is stored; any other text is replaced by that city again. */
const city: Part = {
  ...labelled(
    'city',
    'Город',
    { id: 'MyCity', width: 6, hint: 'Выберите из подсказок. Подставляется в адреса при импорте лифтов' },
    () => html`<input class="form-control" id="MyCity" autocomplete="off" />`,
  ),
  start({ element, visit }) {
    const input = element.querySelector<HTMLInputElement>('#MyCity')!
    // The name as it was last filled in or picked; the input holds the form that DaDataAdd makes
    // of it, so the name cannot be read back from there.
    let stored = ''
    const show = (name = stored) => {
      stored = name
      input.value = DaDataAdd(name)
    }
    // A filling that does not carry SystemCity leaves the shown city alone, while an empty value
    // in it clears the input.
    visit.on(
      element,
      'filled',
      ({ detail }) => 'SystemCity' in detail && show(String(detail.SystemCity ?? '')),
    )
    // Called without a name, show falls back to stored, which wipes out text that was typed but
    // not picked.
    visit.on(input, 'blur', () => show())
    suggestFromService(input, {
      kind: 'address',
      bounds: ['city', 'city'],
      picked({ unrestricted_value, data: { geo_lat, geo_lon } }) {
        // Removes each run of six digits followed by a comma and a space: '101000, г Москва'
        // becomes 'г Москва'.
        const SystemCity = unrestricted_value.replaceAll(/\d{6}, /g, '')
        const before = stored
        show(SystemCity)
        // Missing coordinates are saved as empty text, so those of the previous city do not stay
        // behind with the new name.
        const place = { SystemCityLat: String(geo_lat ?? ''), SystemCityLon: String(geo_lon ?? '') }
        saveSettings({ SystemCity, ...place }).catch((failure) => {
          // Goes back only if no other city was picked meanwhile: after A and then B, a failure of
          // A must not remove B from view.
          if (stored === SystemCity) show(before)
          throw failure
        })
      },
    })
  },
}

const directory: Part = {
  ...labelled(
    'directory',
    'Организация почтового домена',
    { id: 'ya_connect_org', width: 6, hint: 'Из её домена составляются адреса сотрудников' },
    () => html`<select class="form-select" id="ya_connect_org"></select>`,
  ),
  start({ element, visit }) {
    const select = element.querySelector<HTMLSelectElement>('#ya_connect_org')!
    let stored: Values = {}
    const show = (organisation: Values) => {
      stored = organisation
      chooseOne(select, organisation.org, organisation.org_txt)
    }
    serverSelect(select, 'system/yaConnect', {
      d: { list: true },
      picked({ id: org, title: org_txt, hint }) {
        const before = stored
        const chosen = { org, org_txt }
        // The select already displays the choice, so only the remembered value changes here; show
        // is needed just for going back.
        stored = chosen
        const saving = { 'ya_content[domain]': hint, 'ya_content[org_txt]': org_txt, 'ya_content[org]': org }
        saveSettings(saving).catch((failure) => {
          // Compares the objects themselves, so even picking the same organisation again counts as
          // a newer choice that an older failure must not undo.
          if (stored === chosen) show(before)
          throw failure
        })
      },
    })
    visit.on(element, 'filled', ({ detail }) => {
      const { ya_content }: Values = { ...detail }
      // Without a stored organisation the select is left as it is.
      if (isRecord(ya_content) && ya_content.org) show(ya_content)
    })
  },
}

/** Robots of every messenger may send the deployment's notifications. */
const anyRobot = (): Choice[] => [
  { value: '-1', label: 'Запрещено' },
  { value: '0', label: ownRobot() },
  ...byId(data.sets.robotsList).flatMap(([value, { name }]) => (name ? { value, label: name } : [])),
]

/** The frame draws its titles from the settings tree, so a preview is a change of that. */
function editTitles({ target }: Event): void {
  if (!(target instanceof HTMLInputElement)) return
  // The name personal[h2] gives the part h2. Any other input in the form does not match, part is
  // undefined and the event is ignored.
  const [, part] = /^personal\[(title|h[123])\]$/.exec(target.name) ?? []
  if (!part) return
  if (part === 'title' && !target.value) document.title = 'Korvim'
  const { system } = data.sets
  // Copies each level and replaces one key, so the other titles and settings are carried over and
  // the old objects stay unchanged.
  data.sets.system = { ...system, personal: { ...system?.personal, [part]: target.value } }
  settingsTaken.tell(data.sets)
}

/**
 * Shared by the two selects and by ready, so the default is given to the same names that are
 * drawn.
 */
const notifiers = ['notifications[smtp]', 'notifications[robot]'] as const

export const generalSettings = systemSettings({
  id: 'SysConf',
  parts: [
    field.section('Titles', {
      title: 'Заголовки',
      parts: [
        field.text('personal[title]', 'Заголовок окна'),
        field.text('personal[h1]', 'Логотип: начало', { width: 4 }),
        field.text('personal[h2]', 'Логотип: конец', { width: 4 }),
        field.text('personal[h3]', 'Подпись под ним', { width: 4 }),
      ],
    }),
    field.section('Firm', { title: 'Компания', parts: [city, directory] }),
    field.section('Notifications', {
      title: 'Уведомления',
      parts: [
        field.select(notifiers[0], 'Почтовый сервер', mailServers, { width: 6 }),
        field.select(notifiers[1], 'Робот', anyRobot, { width: 6 }),
      ],
    }),
  ],
  ready(form) {
    // An unset notifier gets -1, which the robot list shows as forbidden. The text '0' counts as
    // filled, so a choice of the own robot is kept.
    for (const name of notifiers) if (!form.text(name)) form.set(name, -1)
    form.visit.on(form.element, 'input', editTitles)
  },
})

async function changeTheme(change: Fields, done: string): Promise<void> {
  // The toast waits for the reply, so a failed change is not announced as done.
  await post('system/sys/personal', change, { isChange: true })
  toast('success', done)
}

export const themePanel = () =>
  panel(
    'Оформление',
    html`<p>Общая тема заменяет личные темы всех сотрудников.</p>
      <div class="button-row">
        ${actionButton({
          id: 'savePersonal',
          label: 'Сделать мою тему общей',
          icon: 'fas fa-palette',
          action: () => changeTheme({ save: true }, 'Общая тема сохранена'),
        })}
        ${actionButton({
          id: 'removePersonal',
          label: 'Убрать общую тему',
          icon: 'fas fa-xmark',
          action: () => changeTheme({ remove: true }, 'Общая тема убрана'),
        })}
      </div>`,
  )
