import { html } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { post } from '#lib/server/request.ts'
import { type MapPoint, openMap } from '#lib/widgets/map/map.ts'
import { users } from '../../employee.ts'

interface TrackPoint {
  latitude: number | string
  longitude: number | string
  /** In metres. */
  accuracy: number | string
  dstamp: string
  /** The protocol that was being filled in. */
  pid: number
  speed: number
}

const pointOf = ({ latitude, longitude, accuracy, dstamp, pid, speed }: TrackPoint): MapPoint => ({
  x: Number(latitude),
  y: Number(longitude),
  accuracy: Number(accuracy),
  title: dstamp,
  popup: html`${dstamp}<br />Протокол: <a href="#/laboratory/protocols/${pid}">${pid}</a><br />V: ${speed}`,
})

const form = dialogForm({
  area: users,
  id: 'FormGeoMap',
  title: 'Перемещения',
  icon: 'fas fa-route',
  size: 'xl',
  submit: false,
  fields: [
    field.date('date', 'Дата', {
      id: 'GeoDate',
      width: 3,
      hint: html`<span class="track-count" role="status"></span>`,
    }),
    html`<div id="ReqMap" class="staff-track"></div>`,
  ],
})

export async function showTrack(uid: number): Promise<void> {
  const dialog = await form.open()
  const { element, visit } = dialog
  const map = await visit.keep(openMap(element.querySelector('#ReqMap')!, {}, { visit }))
  if (!map) return void tell('error', 'Ошибка загрузки карты', 'Попробуйте позднее')
  const status = element.querySelector('.track-count')!

  const getData = async () => {
    map.clear()
    status.textContent = ''
    const asked = post<{ res?: TrackPoint[] }>(`${users}/getGeo`, { date: dialog.text('date'), uid })
    const points = Object.values((await visit.latest('track', asked)).res ?? [])
    status.textContent = points.length ? `Отметок: ${points.length}` : 'Отметок за этот день нет'
    map.show(points.map(pointOf), 17)
  }
  dialog.on('date', getData)
  await getData()
}
