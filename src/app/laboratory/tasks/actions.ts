/*
 * Defines what can be done with the ticked tasks: create their protocols, show them on a map or
 * get their QR codes. Each action is a `rowsAction` with its own texts for when no row fits.
 * Creating protocols posts once for each row, while the other two take all the rows together in
 * `open`.
 */
import { html } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { longWork, post } from '#lib/server/request.ts'
import { requestsPath } from '../requests/request.ts'
import { showPlaces } from './map.ts'
import { hasNoProtocol, type Task } from './task.ts'

const addProtocol = `${requestsPath}/protocols/add`

export const newProts = rowsAction<Task>({
  name: 'Создать протоколы',
  icon: 'fas fa-file-circle-plus',
  access: addProtocol,
  takes: hasNoProtocol,
  none: {
    title: 'Не выбраны заявки для создания протоколов',
    text: 'Выберите заявки, для которых нужно создать протокол. Заявки должны быть со статусом "Еще не создан".',
  },
  // A task without a planned date sends an empty `tdate`.
  each: ({ id, plandat }) => post(addProtocol, { id, tdate: plandat ?? '' }),
  rowName: ({ address_txt, idnum }) => `${address_txt}, лифт ${idnum}`,
})

/**
 * Holds only the place for the map; `showOnMap` fills it once the dialog is open.
 */
const mapDialog = dialogForm({
  area: 'laboratory/tasks',
  id: 'FormReqTaskMap',
  title: 'Задания на карте',
  icon: 'fas fa-map-location-dot',
  size: 'xl',
  submit: false,
  view: () => html`<div id="ReqMap" style="height: max(300px, 100vh - 240px)"></div>`,
})

export const showOnMap = rowsAction<Task>({
  name: 'Показать на карте',
  icon: 'fas fa-map-location-dot',
  // Leaves out tasks without usable coordinates: null, an empty text and 0 all become 0, and other
  // text becomes NaN. One missing coordinate is enough.
  takes: ({ geo_lat, geo_lon }) => Boolean(Number(geo_lat) && Number(geo_lon)),
  none: { title: 'Не выбраны заявки', text: 'Выберите заявки, которые хотите увидеть на карте.' },
  async open(tasks) {
    // In a place `x` is the latitude and `y` the longitude.
    const places = tasks.map(({ geo_lat, geo_lon, address_txt = '' }) => ({
      x: Number(geo_lat),
      y: Number(geo_lon),
      text: address_txt,
    }))
    // The map's element is there only after the dialog has opened. The map gets the visit that the
    // dialog returns.
    const { element, visit } = await mapDialog.open()
    await showPlaces(element.querySelector<HTMLElement>('#ReqMap')!, places, visit)
  },
})

const qrPath = `${requestsPath}/getQR`

export const qrList = rowsAction<Task>({
  name: 'Список QR кодов',
  icon: 'fas fa-qrcode',
  access: qrPath,
  none: { title: 'Не выбраны заявки', text: 'Выберите заявки, на которые нужно получить QR код' },
  // Works in two steps: the post sends the ids and brings back the id of the list, and the
  // download then asks the same path for it as `sessID`. A reply without an id gives the error
  // message instead.
  async open(tasks) {
    const { id } = await post(qrPath, { list: tasks.map(({ id }) => id) }, longWork)
    if (id) await download(withQuery(qrPath, { sessID: id }), { name: 'QR коды' })
    else tell('error', 'Ошибка!', 'Список не сформирован')
  },
})
