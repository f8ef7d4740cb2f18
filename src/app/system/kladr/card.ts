/*
 * Shows one entry of the address directory as a record page, with its facts, a map beside them and
 * tabs for the protocols and requests at that address. The aside turns the entry into a point
 * through `coordinates` and embeds the map if there is one, or a panel with a short notice if
 * there isn't.
 */
import { html } from 'lit-html'
import { protocolsAtAddress } from '#app/laboratory/protocols/journal/public.ts'
import { liftsAtAddress } from '#app/laboratory/requests/public.ts'
import { tell } from '#lib/dialog/question.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import { emptyState } from '#lib/page/states.ts'
import * as fact from '#lib/record/facts.ts'
import { listTab, recordPage } from '#lib/record/record-page.ts'
import { type MapPoint, openMap } from '#lib/widgets/map/map.ts'
import { type Address, beltway, coordinates, directoryPage, directoryPath } from './address.ts'
import './kladr.css'

const zoom = 14

/**
 * Works in two steps: `view` draws an empty container, and `enter` then finds it by its id and
 * opens the map inside. The id in the markup and the selector below have to stay the same.
 */
const mapWith = (point: MapPoint): Embeddable => ({
  id: 'MapKLADR',
  view: () => html`<div id="MapKLADR"></div>`,
  async enter(visit, element) {
    const map = await visit.keep(openMap(element.querySelector('#MapKLADR')!, { ...point, zoom }, { visit }))
    // A falsy result means there is no map to draw on, so the user gets a message and the point is
    // never shown.
    if (!map) return tell('error', 'Ошибка загрузки карты', 'Попробуйте позднее')
    map.show([point], zoom)
  },
})

const level = (field: keyof Address, label: string) => fact.text<Address>(field, label, { optional: true })

export default recordPage<Address>({
  path: `${directoryPath}/info`,
  missing: { title: 'Ошибка', text: 'Адрес не найден', stay: 'after dialog' },
  id: 'list-tinfo',
  name: 'Адрес',
  icon: 'fas fa-location-dot',
  crumbs: [
    { a: '#/system', n: 'Компания' },
    { a: directoryPage, n: 'КЛАДР' },
  ],
  // `Address` allows the field to be absent, and the default turns that into an empty title.
  title: ({ full_address_street = '' }) => full_address_street,
  description: ({ full_address }) => full_address,
  facts: [
    level('uni_address', 'Уникальный (строительный) адрес'),
    fact.text('postal_code', 'Индекс'),
    level('country', 'Страна'),
    level('federal_district', 'Округ'),
    level('region_with_type', 'Регион'),
    level('area_with_type', 'Район'),
    level('city_with_type', 'Город'),
    level('city_district_with_type', 'Район города'),
    level('settlement_with_type', 'Поселение'),
    fact.custom('beltway', 'Расположение', beltway, { optional: true }),
    fact.text('okato', 'ОКАТО'),
    fact.text('oktmo', 'ОКТМО'),
  ],
  aside(address, card) {
    // Zero counts as missing, since `coordinates` tests both numbers for truth. A latitude of
    // '55.7' with a null longitude becomes 55.7 and 0, which gives undefined and so no map.
    const place = coordinates(address)
    const title = address.full_address_street
    return place
      ? card.embed(mapWith({ ...place, title, popup: title }))
      : panel('', emptyState('У адреса нет координат'))
  },
  // Both lists are narrowed to this entry by its id, and each tab names its own access right.
  tabs: ({ id }, card) => [
    listTab('Протоколы', protocolsAtAddress(id), card, { access: 'laboratory/requests/protocols/list' }),
    listTab('Заявки', liftsAtAddress(id), card, { access: 'laboratory/requests/data/list' }),
  ],
})
