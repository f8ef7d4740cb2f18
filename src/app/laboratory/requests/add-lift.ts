import { html } from 'lit-html'
import { byId, data } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { type LiftKey, liftFields, liftHelper } from '../lifts/fields.ts'
import { lifts, liftsPath } from './lifts.ts'

const liftTypeCategory = 5

const liftTypes = () =>
  byId(data.list.list?.[liftTypeCategory]).map(([value, { pname = '' }]) => ({ value, label: pname }))

const extra = (key: LiftKey, label: string) => field.text(key, label, { width: 3, maxLength: 255 })

const form = dialogForm({
  area: 'laboratory/list',
  id: 'FormRequestAddItem',
  title: 'Добавление лифта',
  icon: 'fas fa-plus',
  size: 'lg',
  add: `${liftsPath}/add`,
  helper: liftHelper,
  fields: [
    field.address('address', 'Адрес установки', { width: 9, required: true, focus: true, next: 'front' }),
    field.text('front', liftFields.front.label, { width: 3 }),
    field.text('idnum', 'Рег/Зав №', { width: 4, required: true }),
    field.month('mtn', liftFields.mtn.label, { width: 4 }),
    field.select('ltp', 'Тип лифта', liftTypes, { width: 4 }),
    field.lookup('scid', 'Спец. организация', { width: 6 }),
    field.lookup('prorab', liftFields.prorab.label, {
      width: 6,
      tip: 'Прораб спец.организации',
      d: (form) => (form.text('scid') ? { parm1: form.text('scid') } : {}),
    }),
    field.lookup('owner', liftFields.owner.label, { width: 6, tip: 'Владелец лифта' }),
    field.lookup('factory', liftFields.factory.label, { width: 6, tip: 'Завод изготовитель лифта' }),
    field.number('gp', 'г/п', { width: 3, placeholder: 'Грузоподъемность' }),
    field.number('speed', liftFields.speed.label, {
      width: 3,
      placeholder: 'Скорость',
      step: liftFields.speed.step,
    }),
    field.number('stops', liftFields.stops.label, { width: 3 }),
    field.number('ystart', 'Год', { width: 3, placeholder: 'Год ввода в эксплуатацию' }),
    field.text('comment', liftFields.comment.label, { maxLength: 255 }),
    extra('dop1', 'Доп. поле 1'),
    extra('dop2', 'Доп. поле 2'),
    extra('dop3', 'Доп. поле 3'),
    extra('dopn', 'Доп. #'),
  ],
  buttons: () => html`<label class="form-check me-auto">
    <input class="form-check-input" type="checkbox" name="ignorindn" value="1" /> Не проверять рег.№
  </label>`,
  ready: guideChoices,
  saved: { reload: () => lifts },
})

/** Each choice leads on to the next field that is still empty. */
function guideChoices(form: Form): void {
  const openIfEmpty = (name: LiftKey) => () => form.text(name) || form.open(name)
  form.on('ltp', openIfEmpty('scid'))
  form.on('scid', () => {
    form.set('prorab', '')
    form.open('prorab')
  })
  form.on('prorab', openIfEmpty('owner'))
  form.on('owner', openIfEmpty('factory'))
  form.on('factory', () => form.text('gp') || form.focus('gp'))
}

export const addItem = (request: number) => form.open(0, { locked: { zid: request } })
