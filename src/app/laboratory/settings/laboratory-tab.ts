/*
 * Builds the laboratory's settings tab out of sections whose field names are the setting keys.
 * Picking an organisation in the first section hands its tax number to `fillIdentity`, which fills
 * the neighbouring fields. The auto-fill boxes hang on one main box, and some of them are
 * permanently disabled. When the tab is ready, a last step clears those disabled boxes and gives
 * the mail setting a value if it has none.
 */
import { html } from 'lit-html'
import { mailServers } from '#lib/data/settings.ts'
import { wordTemplate } from '#lib/form/attachments/word-template.ts'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import { requiredFields } from '../protocols/kinds/required-fields.ts'
import { structInfo } from '../protocols/record.ts'
import { fillIdentity } from './lab-info.ts'
import { optionsOf, tabOfSettings } from './tab.ts'

/**
 * The names here must match the keys that `settingsOf` produces, because the registry's values are
 * put into the form by name.
 */
const identity = field.section('laboratory-info', {
  title: 'Лаборатория',
  parts: [
    field.suggested('Lab_INN', 'ИНН', {
      kind: 'party',
      count: 10,
      hint: 'Выберите организацию из подсказок, и сведения заполнятся по реестру аккредитованных лиц',
      // The number is turned into a string, and a suggestion without one gives an empty string.
      picked: (form, { data }) => fillIdentity(form, String(data.inn ?? '')),
    }),
    field.text('Lab_RNFSA', 'Номер в реестре', { width: 4 }),
    field.text('Lab_RDFSA', 'Дата внесения в реестр', { width: 4 }),
    field.text('Lab_FSAID', 'ID записи в реестре', { width: 4 }),
    field.area('Lab_FullName', 'Полное наименование лаборатории', { width: 8 }),
    field.text('Lab_ShortName', 'Краткое наименование лаборатории', { width: 4 }),
    field.area('Org_FullName', 'Полное наименование организации', { width: 8 }),
    field.text('Org_ShortName', 'Краткое наименование организации', { width: 4 }),
    field.text('Lab_Address', 'Адрес'),
    field.area('Lab_Description', 'Описание'),
    field.text('Lab_Head_Post', 'Должность руководителя'),
    field.text('Lab_Head_Surname', 'Фамилия', { width: 4 }),
    field.text('Lab_Head_Name', 'Имя', { width: 4 }),
    field.text('Lab_Head_Patronymic', 'Отчество', { width: 4 }),
    field.text('Lab_Phone', 'Телефон', { width: 4 }),
    field.text('Lab_Web', 'Сайт', { width: 4 }),
    field.text('Lab_Email', 'E-mail', { width: 4 }),
  ],
})

/**
 * Separate switches with a key each, apart from the first field, whose choices come from the list
 * of mail servers.
 */
const protocols = field.section('ProtocolSettings', {
  title: 'Протоколы',
  parts: [
    field.select('smtp_conf', 'Отправка протоколов по почте', mailServers, { width: 6 }),
    field.tick('prot_etp', 'Подписывать протоколы электронной подписью'),
    field.tick('prot_ctrl_gps', 'Записывать место испытаний по GPS'),
    field.tick('prot_null_dayoff', 'Разрешить дефекты без срока устранения'),
    field.tick('prot_without_tab2', 'Разрешить записи акта без пункта таблицы № 2'),
  ],
})

/**
 * Each kind of protocol has its own key, so these boxes do not depend on each other, unlike the
 * auto-fill boxes below.
 */
const copying = field.section('CopySettings', {
  title: 'Копирование данных из другого протокола',
  parts: [
    field.tick('canCopyPerr', 'Периодика', { width: 3 }),
    field.tick('canCopyChst', 'Частичка', { width: 3 }),
    field.tick('canCopyFull', 'Полное', { width: 3 }),
    field.tick('canCopyObsr', 'Обследование', { width: 3 }),
  ],
})

/**
 * `idnum` is added by hand because it gets a box here in addition to the names in
 * `requiredFields`.
 */
const waivable = [...requiredFields, 'idnum'] as const

/**
 * The key is `prot_nt_` plus the field's name, the same form that `mayStayEmpty` reads, so
 * changing the prefix means changing both. The label is taken from the protocol's own field names.
 */
const waivers = field.section('WaiverSettings', {
  title: 'Поля периодики, которые можно не заполнять',
  parts: waivable.map((name) =>
    field.tick(`prot_nt_${name}`, structInfo[name], {
      width: 4,
      hint: name === 'idnum' ? 'Номер проверяется в любом случае' : undefined,
    }),
  ),
})

/** These would fill a protocol with readings that nobody has measured. */
const neverFilled = {
  'lab_demo[auto_electro]': 'Электроизмерения',
  'lab_demo[auto_techrec]': 'Технические записи',
  'lab_demo[auto_testLift]': 'Испытания лифта',
}

/**
 * The name given to `optionsOf` has to equal the main box's name, since the members are found
 * through it when that box is saved. Members use the form `lab_demo[...]`, under the same key. The
 * boxes from `neverFilled` are drawn so that the user sees them, but can never be enabled.
 */
const autoFill = field.section('AutoFillSettings', {
  title: 'Автозаполнение',
  parts: [
    field.tick('lab_demo', 'Заполнять таблицы отметками по умолчанию'),
    optionsOf('lab_demo', [
      field.tick('lab_demo[auto_controltab]', 'Требования и документация', { width: 4 }),
      field.tick('lab_demo[auto_visualelka]', 'Визуальный контроль', { width: 4 }),
      field.tick('lab_demo[auto_metal]', 'Металлоконструкции', { width: 4 }),
      ...Object.entries(neverFilled).map(([name, label]) =>
        field.tick(name, label, { width: 4, enabled: () => false }),
      ),
      html`<p class="form-text m-0">Результаты измерений и испытаний не заполняются автоматически: в протокол попадает только то, что измерил человек.</p>`,
    ]),
  ],
})

/**
 * Created once for the module, so drawing and starting below work on the same widget.
 */
const newQRdoc = wordTemplate({
  id: 'rQRList',
  label: 'Список QR-кодов',
  icon: 'fas fa-qrcode',
  path: 'laboratory/settings',
  fields: { ListQR: 'update' },
})

/**
 * Adapts the template widget to the shape of a form part: the section draws its view across the
 * full row and later starts it with the form's visit and element.
 */
const qrTemplate: Part = {
  draw: () => html`<div class="col-12">${newQRdoc.view()}</div>`,
  start: ({ visit, element }) => newQRdoc.enter(visit, element),
}

export const laboratoryTab = tabOfSettings(
  [
    identity,
    protocols,
    copying,
    waivers,
    autoFill,
    field.section('PrintSettings', { title: 'Шаблон печати', parts: [qrTemplate] }),
  ],
  (form) => {
    // Disabling a box does not untick it. A ticked value left from storage would still match
    // `:checked` and receive a change event whenever `lab_demo` is saved, so it is emptied here.
    for (const name of Object.keys(neverFilled)) form.set(name, '')
    // Applies only when the field is empty; a stored choice such as '2' stays.
    if (!form.text('smtp_conf')) form.set('smtp_conf', -1)
  },
)
