/*
 * Shows three month selects above a map with three markers, drawn by the same `showPlaces` as the
 * tasks.
 */
import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'
import { panel } from '#lib/page/panel.ts'
import { showPlaces } from './map.ts'

/**
 * As elsewhere with `showPlaces`, `x` is the latitude and `y` the longitude.
 */
const markers = [
  { x: 55.74643, y: 37.591643, text: 'Message' },
  { x: 55.74143, y: 37.593643, text: 'Hello' },
  { x: 55.74443, y: 37.598643, text: 'XXXXX' },
]

const months = ['Июнь 2021', 'Июль 2021', 'Август 2021']

/**
 * An option's value is its place in `months`, so the first month has 0. The template is used three
 * times below, and each use renders a select of its own.
 */
const monthSelect = html`<div class="col-md">
  <select class="form-select" title="Критичность требования">
    ${months.map((month, place) => html`<option value=${place}>${month}</option>`)}
  </select>
</div>`

/** A sketch of planning on a map: its selects and markers are fixed. */
export default {
  title: 'Планирование оценки на карте',
  crumb: 'Планировка на карет',
  icon: 'fas fa-map-location-dot',
  description: 'Журнал регистрации обращений на проведение оценки соответствия лифтов',
  crumbs: [{ a: '#/laboratory', n: 'Заявки' }],
  // The map's element needs the fixed height, as it has no content yet to give it one.
  view: () =>
    panel(
      '',
      html`<div class="row g-2 align-items-center mb-3">
          <div class="col-md-auto">Месяц готовности: </div>
          ${monthSelect}${monthSelect}${monthSelect}
        </div>
        <div class="row"><div class="col-lg-8"><div id="sample" style="height: 580px"></div></div></div>`,
    ),
  // Looks for `#sample`, so it depends on `view` being rendered first.
  enter: (visit, page) => showPlaces(page.querySelector<HTMLElement>('#sample')!, markers, visit),
} satisfies Page
