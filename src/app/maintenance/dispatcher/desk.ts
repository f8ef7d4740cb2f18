/*
 * Describes the lift dispatcher's desk as one definition: its lists, the intake form for new
 * requests and the card of a request. `requestDesk` turns this into `dispatcher`, through which
 * the inboxes and the alarm open requests. The columns and the shared fields come from the
 * neighbouring modules; only `locate`, which finds the caller's place for the intake form, has its
 * logic here.
 */
import './dispatcher.css'
import { group } from '#app/desks/card/fields.ts'
import type { DeskDefinition } from '#app/desks/desk.ts'
import { requestDesk } from '#app/desks/factory.ts'
import { goOnAfterReply, pickerOf } from '#app/desks/place/fields.ts'
import { withoutEmpty } from '#app/desks/requests/intake.ts'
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

/**
 * The `request-stuck` class tests `enddat` beside `isStuck`, or a closed request of the forced
 * type would stay marked for good.
 */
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
    locate,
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

/**
 * Turns what is known of the caller into picks for the place fields, and sends nothing when
 * nothing is known. It is a function declaration, so `liftDesk` can name it before this point.
 */
async function locate(form: Form, { elevator, address, front }: CallerDetails): Promise<void> {
  if (!elevator && !address && !front) return
  // A known lift wins: with elevator 12 and address 5 the query is just `selectElevator` with id
  // 12, and the address is not sent.
  const query = elevator
    ? { type: 'selectElevator', id: elevator }
    : { type: 'getInfo', id: 1, ...withoutEmpty({ address, front }) }
  const reply = await form.visit.latest('place', post(liftPlace.helper, query))
  // The reply's `id` is taken as the lift only when the search was by lift. Otherwise `lift` is
  // overwritten with an empty value, so an `id` in a `getInfo` reply is not mistaken for one.
  const picks = liftPlace.picksIn({ ...reply, lift: elevator && reply?.id })
  pickerOf(form).take(picks, Boolean(elevator) || !picks[1])
  goOnAfterReply(form)
}
