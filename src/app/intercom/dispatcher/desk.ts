/*
 * Sets up the intercom request desk: its lists, the form that takes a new request and the card of
 * an existing one. One requestDesk call makes the object whose tabs fill the dispatcher page,
 * whose edit serves complaints and whose add opens a request from outside. The place and the
 * request types are shared definitions, so the forms and lists agree on them.
 */
import { requestDesk } from '#app/desks/factory.ts'
import { goOnAfterReply, pickerOf } from '#app/desks/place/fields.ts'
import * as request from '#app/desks/requests/columns.ts'
import { withoutEmpty } from '#app/desks/requests/intake.ts'
import { liftRequestForm } from '#app/maintenance/public.ts'
import { codeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { post } from '#lib/server/request.ts'
import { intercomPlace, requestTypes } from '../place.ts'
import { quickPhrases } from './phrases.ts'

const stopCodes = codeTable({
  1: { label: 'Профилактика' },
  2: { label: 'Ремонт доводчика Замена доводчика' },
  3: { label: 'Ремонт ЭМЗ' },
  4: { label: 'Ремонт вызывной панели' },
  5: { label: 'Ремонт АУ' },
  6: { label: 'Монтажные работы' },
  7: { label: 'Ремонт двери' },
  100: { label: 'Ошибочная заявка' },
})

export const dispatcher = requestDesk({
  name: 'intercom',
  types: requestTypes,
  place: intercomPlace,
  checksRights: false,
  search: 'short',

  lists: {
    ids: { work: 'IntercomWorkingList', finished: 'IntercomFinishedList', all: 'IntercomAllRequestList' },
    pushes: { add: 'dispatcher_intercom_add', edit: 'dispatcher_intercom_edit' },
    opensInTableMode: true,
    // Called with the kind of list: 'finished' passes true to conveyed and 'work' passes true to
    // times, while 'all' passes false to both.
    columns: (kind) => [
      column.id(),
      request.number(),
      request.conveyed(kind === 'finished'),
      ...request.place(true),
      request.type(requestTypes, { hidden: true }),
      ...request.times(kind === 'work'),
      column.reference('mechanic', 'Механик', { width: 150 }),
      request.complaint(),
      column.text('cod', 'Код', { width: 80 }),
      request.comment(),
    ],
  },

  intake: {
    title: 'Добавление заявки на ДОМОФОН',
    keepsCaller: true,
    details: [
      field.number('flat', 'Квартира', { width: 4, placeholder: 'Номер квартиры' }),
      field.text('cod', 'Код домофона', { width: 4, placeholder: 'Код от домофона' }),
    ],
    afterPlace: 'flat',
    phrases: quickPhrases,
    handOff: {
      loads: liftRequestForm,
      type: 'toElevator',
      entrance: 'front',
      label: 'Заявка на лифт',
      icon: 'fas fa-elevator',
    },
    // Fills in the place from what is already known about the caller, asking the helper for the
    // matching picks.
    async locate(form, { address, intercom, rphone }) {
      // String makes the number 12 into '12', and a missing intercom becomes '' and not the text
      // 'undefined'. If nothing is left, no request is sent.
      const place = withoutEmpty({ address, intercom: String(intercom ?? '') })
      if (Object.keys(place).length) {
        const asked = post(intercomPlace.helper, { type: 'getInfo', id: 1, ...place })
        const reply = await form.visit.latest('place', asked)
        // The raw reply is turned into picks by the same place definition that describes the
        // fields.
        pickerOf(form).take(intercomPlace.picksIn(reply), false)
      }
      // Comes after the await, so the picks are already in the form. It also runs when no place
      // was known, but not when the request failed.
      if (!rphone) goOnAfterReply(form, 'address')
    },
  },

  card: {
    stopCode: field.select('stopcode', 'Код причины поломки:', stopCodes, { width: 6 }),
    textNames: 'caller',
    sends: 'by form',
    extras: [],
  },
})
