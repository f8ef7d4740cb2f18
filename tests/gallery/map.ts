import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'
import { openMap } from '#lib/widgets/map/map.ts'

/** Two maps in one element, one after the other, with three places: two near ones and one far from them. */
export default {
  title: 'Карта',
  view: () => html`<div id="map" style="height: 420px"></div>`,
  async enter(visit, page) {
    const place = page.querySelector<HTMLElement>('#map')!
    await openMap(place, {}, { visit })
    const map = await openMap(place, {}, { visit })
    map?.show([
      { x: 55.75, y: 37.61, title: 'Лесная, 1', popup: html`<b>Лесная, 1</b><br />2 заявки`, look: 'danger' },
      { x: 55.7501, y: 37.6101, title: 'Лесная, 2' },
      { x: 55.9, y: 37.9, title: 'Полевая, 5' },
    ])
  },
} satisfies Page
