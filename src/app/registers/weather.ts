/*
 * Shows weather observations in a grid, newest first, with several rows selectable at once. It
 * calls `gridScreen` directly and defines no entry form.
 */
import { skies } from '#lib/data/weather.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import { TransFromSQL } from '#lib/text/dates.ts'

/**
 * Names just the fields that the code here relies on; the other columns are addressed by their
 * key.
 */
type Observation = {
  id: number | string
  dayTime: string
}

export default gridScreen<Observation>({
  id: 'WeatherList',
  path: 'registers/weather/list',
  sort: { dayTime: 'desc' },
  select: 'many',
  groupEdit: true,
  columns: [
    column.text('dayTime', 'Дата и время', {
      width: 160,
      text: ({ dayTime }) => TransFromSQL.dateTime(dayTime, '', ' в ', true),
    }),
    column.quantity('temp', 'Температура'),
    column.quantity('hum', 'Влажность'),
    column.quantity('press', 'Давление'),
    column.quantity('wind', 'Ветер (м/с)'),
    column.coded('wmain', 'Осадки', skies, { show: 'both', otherwise: '', width: 180 }),
  ],
})
