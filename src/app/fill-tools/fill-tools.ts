/** Routines that a developer calls in the console to fill a test server, record after record. Nothing else calls them. */

import { contractPage } from '#app/system/customers/public.ts'
import { SysKLADR } from '#app/system/kladr/public.ts'
import { longWork, post } from '#lib/server/request.ts'
import { rand, randomBelow, randomText } from '#lib/text/random.ts'
import type { Visit } from '#lib/visit.ts'
import { Hands } from './hands.ts'

declare global {
  interface Window {
    /** The work list of `xxs`: lists of taxpayer numbers. */
    chunks?: string[][]
  }
}

const surnames = ['Иванов', 'Смирнов', 'Кузнецов', 'Попов', 'Васильев', 'Петров', 'Соколов', 'Михайлов']
const firstNames = ['Александр', 'Сергей', 'Дмитрий', 'Андрей', 'Алексей', 'Максим', 'Евгений', 'Иван']
const sampleAddresses = ['Москва, ул Тверская, д 7', 'Москва, ул Дмитрия Ульянова, д 7']

const oneOf = <T>(list: T[]) => (list.length ? list[randomBelow(list.length)] : undefined)

const twoDigits = (max: number) => String(rand(0, max)).padStart(2, '0')

/** Collects what the open counterparty form suggests about active companies. */
function companyCollector(hands: Hands) {
  const arr: string[] = []
  const collector = {
    count: 2,
    arr,
    async start(count?: number) {
      for (collector.count = count ?? collector.count; collector.count > 0; collector.count--) {
        hands.type('form [name=cname]', `77 ${twoDigits(30)} ${twoDigits(99)} ${twoDigits(99)}`)
        await hands.pause(2000)
        collector.arr.push(...hands.suggestions('[data-status=ACTIVE]').map(({ textContent }) => textContent))
        await hands.pause(1000)
      }
    },
  }
  return collector
}

/** Adds employees through the open staff form. */
function staffFiller(hands: Hands) {
  const filler = {
    count: 500,
    async start() {
      for (; filler.count > 0; filler.count--) {
        hands.type('#EditUserForm [name=pwd]', randomText())
        hands.type('#EditUserForm [name=fullname]', `${oneOf(surnames)} ${oneOf(firstNames)}`)
        await hands.pause(2000)
        oneOf(hands.suggestions().slice(0, 5))?.click()
        await hands.pause(1000)
        hands.submit('EditUserForm')
        await hands.pause(2000)
      }
    },
  }
  return filler
}

/** Adds a request to each contract of a range of ids. */
function requestFiller(hands: Hands) {
  const filler = {
    start: 115,
    end: 2105,
    async run() {
      for (; filler.start <= filler.end; filler.start++) {
        location.hash = contractPage(filler.start)
        await hands.pause(1000)
        const menu = [...document.querySelectorAll<HTMLElement>('.page-actions [aria-haspopup]')].find(
          ({ textContent }) => textContent.includes('Заявки'),
        )
        // Not every id is a contract, and not every contract takes requests.
        if (!menu) continue
        menu.click()
        hands.find('[role=menuitem]', 'Добавить заявку').click()
        await hands.pause(1000)
        hands.submit('FormRequestEditor')
        await hands.pause(1000)
      }
    },
  }
  return filler
}

/** Adds addresses to the directory; with an id it first takes the sample addresses as its work list. */
function addressFiller(hands: Hands) {
  let waiting: string[] = []
  return async (id?: number) => {
    if (id) waiting = [...sampleAddresses]
    for (let address = waiting.shift(); address; address = waiting.shift()) {
      if (!document.querySelector('.show #FormAddToKLADR')) await SysKLADR.add(0, {})
      await hands.pause(400)
      hands.type('#FormAddToKLADR [name=fulladdress]', address)
      await hands.pause(1000)
      const [first] = hands.suggestions()
      if (!first) continue
      first.click()
      await hands.pause(500)
      hands.submit('FormAddToKLADR')
      await hands.pause(500)
    }
  }
}

/** A chunk that was not imported goes back onto the work list. */
async function importChunks(hands: Hands): Promise<void> {
  for (let inns = window.chunks?.shift(); inns; inns = window.chunks?.shift()) {
    try {
      await post('customers/import', { tp_zk: 1, tp_ow: 1, inns }, longWork)
    } catch (failure) {
      window.chunks?.unshift(inns)
      throw failure
    }
    await hands.pause(1000)
  }
}

export function start(session: Visit): void {
  const hands = new Hands(session)
  Object.assign(window, {
    AddNewKont: companyCollector(hands),
    AddNewUser: staffFiller(hands),
    newReq: requestFiller(hands),
    newAddress: addressFiller(hands),
    xxs: () => importChunks(hands),
  })
}
