import { readCookie } from '#lib/cookies.ts'
import { restyleCharts } from '#lib/widgets/chart/chart.ts'
import { atNight, byDay } from './appearance.ts'
import { applyLook } from './apply.ts'
import { add, drop, when } from './marks.ts'

let nigthOn = readCookie('night-theme') !== undefined

const update = () => applyLook(nigthOn ? atNight : byDay)

/** The main switch; it keeps the choice for the browser session. */
export function toogle(): void {
  nigthOn = !nigthOn
  update()
  restyleCharts()
}

/** The second switch darkens the page until it is loaded again, and leaves the main one as it was. */
const darken = () => applyLook(when('.dark', drop('.dark'), add('.dark')))

export function followNightSwitches(): void {
  document.addEventListener('click', (event) => {
    if (!(event.target instanceof Element)) return
    if (event.target.closest('#nightmodeCtrlBtn')) toogle()
    if (!event.target.closest('.NightMode')) return
    event.preventDefault()
    darken()
  })
}
