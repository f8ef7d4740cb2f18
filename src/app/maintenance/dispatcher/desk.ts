import './dispatcher.css'
import { group } from '#app/desks/card/fields.ts'
import { Caller, statedCaller } from '#app/desks/codes.ts'
import type { DeskDefinition } from '#app/desks/desk.ts'
import { requestDesk } from '#app/desks/factory.ts'
import { isPlaceFree, offerNextLevel, pickerOf, requestVisit } from '#app/desks/place/fields.ts'
import { given } from '#app/desks/requests/intake.ts'
import { intercomRequestForm } from '#app/intercom/public.ts'
import type { CallerDetails } from '#layout/module-actions.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { anyOf } from '#lib/grid/screen.ts'
import { post } from '#lib/server/request.ts'
import { liftPlace, requestTypes } from '../place.ts'
import { isStuck, requestColumns } from './columns.ts'
import { isWork, outtime, stopCode } from './fields.ts'
import { parserButton } from './parser/parser.ts'

const liftDesk: DeskDefinition = {
  name: 'maintenance',
  types: requestTypes,
  place: liftPlace,
  checksRights: true,
  search: 'full',

  lists: {
    ids: { work: 'WorkingList', plane: 'PlaneList', finished: 'FinishedList', all: 'AllRequestList' },
    pushes: { add: 'dispatcher_add', edit: 'dispatcher_edit' },
    columns: requestColumns,
    rowClasses: { 'request-stuck': (request) => isStuck(request) && !request.enddat },
    buttons: [
      {
        name: 'Показать не переданные',
        icon: 'fas fa-bullhorn',
        place: 'last',
        action: (list) => list.setFilter({ conveyed: anyOf(0) }),
      },
    ],
  },

  intake: {
    title: 'Добавление заявки',
    screensCaller: true,
    afterPlace: 'complaint',
    tools: parserButton,
    handOff: {
      loads: intercomRequestForm,
      type: 'toIntercom',
      entrance: 'intercom',
      label: 'Заявка на домофон',
      icon: 'fas fa-calculator',
    },
    prefill,
  },

  card: {
    unit: field.lookup('lift', 'Лифт:', {
      input: 'elevators',
      by: { address: 'address_id', front: 'front' },
      width: 6,
    }),
    state: [
      group('isStuck', [field.tick('isOut', 'Пассажиры освобождены'), group('isFree', [outtime])]),
      isWork,
    ],
    stopCode,
    last: [field.section('rids', { parts: [field.text('ids_num', 'Номер заявки в ОДС:', { width: 6 })] })],
    textNames: 'lift',
    copyEnd: '\n\n',
    sends: 'directly',
    extras: ['closed by', 'return', 'link', 'history'],
  },
}

export const dispatcher = requestDesk(liftDesk)

async function prefill(
  form: Form,
  { elevator, address, front, rphone }: CallerDetails,
  isLate = false,
): Promise<void> {
  if (!isLate) form.focus(elevator ? 'complaint' : 'address_id')
  if (elevator) await takeLift(form, elevator, isLate)
  const isPlaced = Boolean(pickerOf(form).at(0))
  if (!isPlaced && (address || front)) await takePlace(form, { address, front })
  else if (!elevator && !rphone && !isLate) form.open('address_id')
}

/** A call that knows its lift comes from the cabin, so from a resident. */
async function takeLift(form: Form, id: number | string, isLate: boolean): Promise<void> {
  const lift = await post(liftPlace.helper, { type: 'selectElevator', id }, { visit: requestVisit(form) })
  if (!lift?.id || !(await isPlaceFree(form))) return
  pickerOf(form).choose(liftPlace.picksIn({ ...lift, lift: lift.id }))
  if (!isLate || !statedCaller(form.text('rtype'))) form.set('rtype', Caller.resident)
}

async function takePlace(form: Form, place: Pick<CallerDetails, 'address' | 'front'>): Promise<void> {
  const reply = await post(
    liftPlace.helper,
    { type: 'getInfo', id: 1, ...given(place) },
    { visit: requestVisit(form) },
  )
  if (!(await isPlaceFree(form))) return
  const picks = liftPlace.picksIn(reply)
  pickerOf(form).choose(picks, { checksAddress: !picks[1] })
  offerNextLevel(form)
}
