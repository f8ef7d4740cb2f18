/*
 * Turns a section of the side menu into a page of tiles. The view supplies only an empty
 * container; on entering, the section is looked up in the menu by the address, and its links are
 * rendered into that container.
 */
import { html, nothing, render } from 'lit-html'
import '../assets/styles/pages/landing.css'
import { ChangeTitle } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { emptyState } from '#lib/page/states.ts'
import { randomBelow } from '#lib/text/random.ts'

const backgrounds =
  'bg-red bg-yellow bg-aero bg-light bg-green bg-blue bg-blue2 bg-pink bg-blue-light bg-blue-dark bg-orange bg-purple bg-purple2 bg-purple-dark'.split(
    ' ',
  )

/**
 * The colour is drawn at random for each tile, so neighbours may match and colours differ between
 * visits.
 */
const tile = (
  link: HTMLAnchorElement,
) => html`<a class="infobox mainBtn" href=${link.getAttribute('href') ?? nothing}>
  <i class="${link.querySelector('i')?.className} ${backgrounds[randomBelow(backgrounds.length)]}" aria-hidden="true"></i>
  <span class="text-green">${link.querySelector('span')?.textContent?.trim()}</span>
</a>`

/** A module's landing page: one tile for each page of its menu section that the user may open. */
export default {
  title: '',
  view: () => html`<div class="widget-infobox"></div>`,
  async enter(visit, page) {
    // Cuts off `#/` and the query: `#/crm?id=5` gives `crm`.
    const [key] = location.hash.slice(2).split('?')
    const section = await visit.element(`.nav-sidebar > li[data-link="${key}"]`)
    // Takes direct entries only and skips those marked `nonUAccess`; if none remain, the message
    // replaces the tiles.
    const links = section.querySelectorAll<HTMLAnchorElement>('.children > li:not(.nonUAccess) > a')
    ChangeTitle({ t: section.querySelector('.menu-name')?.textContent ?? '' }, visit)
    const tiles = links.length
      ? [...links].map(tile)
      : emptyState('У Вас нет доступа к страницам этого раздела')
    render(tiles, page.querySelector<HTMLElement>('.widget-infobox')!)
  },
} satisfies Page
