import type { Locator, Page } from '@playwright/test'
import { sampleLiftRequests } from '#server/modules/desks/requests/samples.ts'
import { expect, signIn } from '../korvim.ts'
import { row } from '../locators.ts'

declare global {
  interface Window {
    played: string[]
  }
}

export const liftDesk = '/maintenance/dispatcher'
export const intercomDesk = '/intercom/dispatcher'

/** Sample requests of the lift desk: the newest has a stuck passenger and no mechanic yet. */
export const requests = {
  stuck: sampleLiftRequests().at(-1)!,
  assigned: sampleLiftRequests().findLast(({ mechanic, enddat }) => mechanic && !enddat)!,
  closed: sampleLiftRequests().findLast(({ enddat }) => enddat)!,
}

/** The number of the next request that the lift desk takes. */
export const nextNumber = requests.stuck.num + 1

export const markup = '<img src=x onerror="window.broken=1"><b>текст</b>'

/** Opens a desk, and waits until it has rows and receives pushes. All sounds are blocked. */
export async function openDesk(page: Page, route = liftDesk, who: 'admin' | 'engineer' = 'admin') {
  await page.addInitScript(() => {
    window.played = []
    HTMLMediaElement.prototype.play = function () {
      window.played.push(this.src.split('/').at(-1)!)
      return Promise.reject(new DOMException('No gesture yet', 'NotAllowedError'))
    }
  })
  await signIn(page, who, route)
  await expect(row(page, 0)).toContainText(/\d/)
  const count = route.startsWith(liftDesk) ? '.actualRequests' : '.actualIntercomRequests'
  await expect(page.locator(count)).toHaveText(/\d/)
}

/** Another window with the softphone asks for the form of a new request. */
export const call = (page: Page, params: object) =>
  page.evaluate(
    (params) => new BroadcastChannel('korvim-data').postMessage({ func: 'addDispRequest', params }),
    params,
  )

export const tab = (page: Page, name: string) => page.getByRole('tab', { name })

export const select = (form: Locator, name: string) => form.locator(`[data-part="${name}"] .select-field`)

export const field = (form: Locator, name: string) => form.locator(`[name="${name}"]`)

export const counters = (message: object) => ({
  cmd: 'dispatcher_info',
  ...{
    actual: 0,
    notSend: 0,
    planner: 0,
    fromApi: 0,
    fromApiTime: 0,
    fromStaff: 0,
    fromStaffTime: 0,
    danger: [],
  },
  ...message,
})

export const pushedRequest = (id: number, fields: object = {}) => ({
  ...{
    id,
    num: id,
    begindat: '2024-03-05 10:15:00',
    address_id: 1,
    address_txt: 'ул Лесная, д 1',
    front_txt: '2',
  },
  ...{ typecomplaint: 3, complaint: `Заявка ${id}`, conveyed: 0, work: 1, status: 0, enddat: '' },
  ...fields,
})
