import { readCookie } from '../../lib/cookies.ts'
import { dressCharts } from '../../lib/widgets/chart/chart.ts'
import { atNight, byDay } from './appearance.ts'
import { add, drop, when } from './marks.ts'
import { wear } from './wear.ts'

let nigthOn = readCookie('night-theme') !== undefined

const update = () => wear(nigthOn ? atNight : byDay)

/** The main switch; it keeps the choice for the browser session. */
export function toogle(): void {
  nigthOn = !nigthOn
  update()
  dressCharts()
}

/** The second switch darkens the page until it is loaded again, and leaves the main one as it was. */
const darken = () => wear(when('.dark', drop('.dark'), add('.dark')))

export function followNightSwitches(): void {
  document.addEventListener('click', (event) => {
    if (!(event.target instanceof Element)) return
    if (event.target.closest('#nightmodeCtrlBtn')) toogle()
    if (!event.target.closest('.NightMode')) return
    event.preventDefault()
    darken()
  })
}
