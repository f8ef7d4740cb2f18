/*
 * Puts the desk's three registers, addresses, intercoms and offices, on one tabbed page. The first
 * two grids come ready from the lists, and the office register is made here with the desk's own
 * element ids.
 */
import { officeRegister } from '#app/desks/served/offices.ts'
import type { Page } from '#lib/page/page.ts'
import { addresses, intercoms } from './lists.ts'

const offices = officeRegister('intercom', { list: 'TTabIntercomIDS', form: 'FormAddIntercomIDS' })

export default {
  title: 'На обслуживании',
  description: 'Домофоны на обслуживании',
  crumbs: [{ a: '#/system', n: 'Компания' }],
  tabs: [
    addresses.tab('Адреса', { id: 'list-elevator-addresses' }),
    intercoms.tab('Домофоны', { id: 'list-elevators' }),
    offices.tab('ОДС', { id: 'list-ids' }),
  ],
} satisfies Page
