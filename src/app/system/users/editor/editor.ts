/*
 * Builds the page that creates or edits an employee, with fields that fill one another. A picked
 * full name sets the name fields and, for a new employee, a login; from the login come an email
 * and, if there is none, a password. ready attaches these handlers once the form exists, and it
 * treats a form with a record differently: login and password are locked there and the page gets
 * its own title. The field lists only describe the sections.
 */
import { html } from 'lit-html'
import { data } from '#lib/data/settings.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { formPage } from '#lib/form/dialog/form-page.ts'
import { picture } from '#lib/form/fields/picture.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { ChangeTitle } from '#lib/page/header.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { rand, randomText } from '#lib/text/random.ts'
import { type Employee, fullName, profilePage, staffCrumb, users } from '../employee.ts'
import '../users.css'
import { maskedSnils, translit } from './texts.ts'

interface SuggestedName {
  surname?: string
  name?: string
  patronymic?: string
  gender?: string
}

const count = 5

/**
 * Codes for the gender words of a suggestion; a word not listed here becomes 0 in takeName.
 */
const genderCodes: Record<string, number> = { MALE: 1, FEMALE: 2 }

/**
 * Only the parts present in the suggestion are written, so a missing patronymic leaves the typed
 * one alone.
 */
function takeName(form: Form, { surname, name, patronymic, gender }: SuggestedName): void {
  if (surname) form.set('fname', surname)
  if (name) form.set('name', name)
  if (patronymic) form.set('oname', patronymic)
  if (gender) form.set('gender', genderCodes[gender] ?? 0)
  const isNew = !form.text('id')
  // The login is the first letter of the name plus the surname, so 'Иван' and 'Петров' send
  // 'ИПетров' to translit. An employee who has an id keeps the login.
  if (isNew && surname && name) form.pick('login', translit(name[0] + surname))
}

function proposeEmail(form: Form): void {
  const domain = data.sets.system?.ya_content?.domain
  const [login, email] = [form.text('login'), form.text('email')]
  if (!domain || !login || (email && !email.endsWith(`@${domain}`))) return
  form.set('email', `${login}@${domain}`)
  // Reveals the hint built into the email field of account; the id here and there must match, or
  // the lookup finds nothing and this line throws.
  form.element.querySelector('#AutoCreateMail')!.classList.remove('invisible')
}

/** After a save the form stays without a password until then: a new one could be told to the last employee. */
function completePassword(form: Form): void {
  // A password already in the field is kept, so typing on in the login doesn't replace it with
  // each letter.
  if (form.text('login') && !form.text('pwd')) form.set('pwd', randomText())
}

function ready(form: Dialog<Employee>): void {
  const { visit, record } = form
  const snils = form.field('snils')!
  const mask = () => form.set('snils', maskedSnils(snils.value))
  // Brings the value the form opened with into the mask before any typing.
  mask()
  // Masking in the middle of the text would throw the caret to its end.
  visit.on(
    snils,
    'input',
    () =>
      snils.matches(':focus') &&
      'selectionEnd' in snils &&
      snils.selectionEnd === snils.value.length &&
      mask(),
  )
  // Covers the edits in the middle of the number, which the listener above leaves unmasked.
  form.on('snils', mask)
  // Leaves only digits: '+7 (900) 123-45-67' becomes '79001234567', the form shown in the
  // placeholder.
  form.on(['phone', 'whatsapp'], ({ name, value }) => form.set(name, value.replace(/\D/g, '')))
  if (!record) {
    form.on('login', () => {
      proposeEmail(form)
      completePassword(form)
    })
    // It must be readable before the click that saves.
    visit.on(form.field('login')!, 'input', () => completePassword(form))
    // Shows the generated password as plain text, so that it can be read and passed on to the new
    // employee.
    form.field('pwd')!.setAttribute('type', 'text')
    return
  }
  // The handlers above are not attached for an existing employee, so neither the login nor the
  // password is filled in by itself here.
  for (const name of ['login', 'pwd']) form.field(name)?.setAttribute('readonly', '')
  ChangeTitle({
    t: fullName(record),
    d: 'Редактирование сотрудника',
    a: html`<a href=${profilePage(record.id)}>№ ${record.id}</a>`,
  })
}

const person = [
  field.suggested<SuggestedName>('fullname', 'ФИО одной строкой', {
    kind: 'name',
    count,
    hint: 'Выберите подсказку, и поля ниже заполнятся сами',
    picked: (form, { data }) => takeName(form, data),
  }),
  field.text('fname', 'Фамилия', { width: 4, required: true }),
  field.text('name', 'Имя', { width: 4 }),
  field.text('oname', 'Отчество', { width: 4 }),
  field.gender('gender', { width: 4 }),
  field.text('funct', 'Должность', { width: 8 }),
  field.departments('department', 'Отдел', { width: 6, clearable: true }),
  field.staff('chief', 'Руководитель', { width: 6, clearable: true }),
]

const account = [
  field.text('login', 'Логин', { width: 4, required: true }),
  field.newPassword('pwd', 'Пароль', { width: 4 }),
  field.suggested('email', 'Email', {
    width: 4,
    kind: 'email',
    count,
    hint: html`<span id="AutoCreateMail" class="invisible">Составлен из логина и домена компании</span>`,
  }),
]

const contacts = [
  field.phone('phone', 'Телефон', { width: 4, placeholder: '79001234567' }),
  field.phone('whatsapp', 'WhatsApp', { width: 4, placeholder: '79001234567' }),
  field.text('telegaurl', 'Имя в Telegram', { width: 4, before: '@' }),
]

const papers = [
  field.text('snils', 'СНИЛС', { id: 'snils', width: 4, placeholder: '999-999-999 99' }),
  field.suggested<{ code: string; name: string }>('passport_k', 'Код подразделения', {
    width: 3,
    kind: 'passportOffice',
    count,
    // Fills the issuing office along with its code, so one choice completes both fields.
    picked: (form, { data }) => form.fill({ passport_k: data.code, passport_v: data.name }),
  }),
  field.text('passport_v', 'Паспорт выдан', { width: 5 }),
]

/**
 * The picture is square: at least 255 pixels a side go in and 256 by 256 come out, with the
 * original kept alongside.
 */
const photo = picture('slim[]', '', {
  id: 'userava',
  rules: {
    ratio: 1,
    smallest: { width: 255, height: 255 },
    output: { width: 256, height: 256 },
    withOriginal: true,
  },
  // The random query makes the address new each time, so the browser doesn't show an old photo
  // from its cache after a change.
  stored: ({ ava }) => (ava ? `${userPicture(256, String(ava))}?${rand()}` : undefined),
})

/**
 * The address decides the mode: with an id the employee is loaded, without one the form opens
 * empty but for a random password.
 */
export default formPage<Employee>(
  {
    area: users,
    id: 'EditUserForm',
    title: { add: 'Новый сотрудник', edit: 'Редактирование сотрудника' },
    path: users,
    loadMethod: 'GET',
    // The password is blanked on the loaded record itself, so the form opens with that field
    // empty. A reply without an id gives no record.
    reads: (employee) => (employee.id ? Object.assign(employee, { pwd: '' }) : undefined),
    fields: [
      field.section('EmployeePerson', { parts: person }),
      field.section('EmployeePhoto', { parts: [photo] }),
      field.section('EmployeeAccount', { title: 'Вход в систему', parts: account }),
      field.section('EmployeeContacts', { title: 'Контакты', parts: contacts }),
      field.section('EmployeePapers', { title: 'Документы', parts: papers }),
    ],
    ready,
  },
  { crumbs: [staffCrumb], opens: ({ id }) => (id ? { id } : { presets: { pwd: randomText() } }) },
)
