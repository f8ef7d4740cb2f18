/*
 * Binds lifts to a contract, or unbinds them, in two steps: tick them in the register, then check
 * the list and send it. The visit's parameters decide the contract, the direction and the texts.
 * `recordPage` loads the contract and embeds `binding`, whose `view` draws both steps and whose
 * `enter` fills in the heading and calls `start`. `start` keeps the picked lifts and connects the
 * buttons to its steps.
 */
import './contract.css'
import { html } from 'lit-html'
import { contractPage } from '#app/system/customers/public.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { tell } from '#lib/dialog/question.ts'
import { fillInfo } from '#lib/form/fill.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { openLinkFunc } from '#lib/routes.ts'
import { longWork, post } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { icon } from '#lib/text/icon.ts'
import { phrase } from '#lib/text/phrase.ts'
import { holds } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import type { Lift } from '../served/lift-columns.ts'
import { bindingOf, pickedList, register } from './lists.ts'

interface Contract {
  id: number
  /** Its number, its counterparty and the day it was signed. */
  cnum: string
  cname: string
  dsing?: string
}

/**
 * By the `action` of the visit.
 */
const titles: Record<string, string> = {
  add: 'Добавление в договор № ',
  remove: 'Удаление из в договора № ',
}

/**
 * By `to`, then by `action`. Under `out` the sense turns round: adding to the list excludes lifts,
 * and removing from it brings them back.
 */
const submitLabels: Record<string, Record<string, string>> = {
  in: { add: 'Привязать лифты', remove: 'Отвязать лифты' },
  out: { add: 'Исключить лифты', remove: 'Вернуть лифты' },
}

/**
 * `step` must be a name in the `steps` of `start`, which finds the button by it.
 */
const button = (step: string, look: string, content: unknown) =>
  html`<button type="button" class="btn btn-${look}" data-step=${step}>${content}</button>`

function view(visit: Visit) {
  const { aid, to, action } = bindingOf(visit)
  // `bindingOf` turns a missing `aid` into the text "undefined", which `Number` makes NaN. Like 0,
  // it means the contract itself rather than an agreement to it.
  const list = `${Number(aid) ? 'дополнительное соглашение, ' : ''}${to === 'out' ? 'исключенные' : 'добавленные'} лифты`
  return html`<p id="ContrInfo" class="text-secondary">Договор № <b nm="cnum"></b> от <span nm="dsing"></span>: ${list}</p>
    <section id="RI_step_1">
      <header class="binding-step">
        <h3>Шаг 1. Отметьте лифты</h3>
        ${button('getList', 'primary', html`Далее ${icon('fas fa-arrow-right')}`)}
      </header>
      ${register.view()}
    </section>
    <section id="RI_step_2" hidden>
      <header class="binding-step">
        <h3>Шаг 2. Проверьте список</h3>
        ${button('back', 'secondary', 'К выбору лифтов')} ${button('delete', 'secondary', 'Убрать отмеченные')}
        ${button('import', 'primary', submitLabels[to]?.[action])}
      </header>
      ${pickedList.view()}
    </section>`
}

/**
 * The state lives in this closure, so each entry of the page begins with nothing picked.
 */
function start(visit: Visit, element: HTMLElement): void {
  let picked: Lift[] = []
  let isBusy = false
  // `rows` is a function because `picked` is replaced by new arrays; it reads the one current at
  // the time.
  const list = pickedList.within({ rows: () => picked })
  holds(visit, () => picked.length > 0, 'rest')

  function showStep(step: 1 | 2): void {
    for (const one of [1, 2])
      element.querySelector(`#RI_step_${one}`)!.toggleAttribute('hidden', one !== step)
  }

  // Sends the ticked ids and takes the full lifts from the reply. With nothing ticked, or nothing
  // returned, the user stays on the first step with a message.
  async function getList(): Promise<void> {
    const elevator = register.selected().map(({ id }) => id)
    if (!elevator.length) return void tell('error', 'Ошибка!', 'Не выбраны лифты')
    picked =
      (await post<{ list?: Lift[] }>('maintenance/contracts/getList', { elevator }, { visit })).list ?? []
    if (!picked.length) return void tell('error', 'Ошибка!', 'Сервер не вернул отмеченные лифты')
    // The section is made visible before its list is drawn. On the first pass the list is entered
    // and takes `picked` through `rows`; when it is shown already, it only gets the new rows.
    showStep(2)
    if (list.isShown()) list.setRows(picked)
    else list.enter(visit)
  }

  // Drops the ticked lifts from the list and unticks them in the register too. Otherwise going
  // back and on again would bring them in once more.
  function drop(): void {
    const ids = list.selected().map(({ id }) => id)
    picked = picked.filter(({ id }) => !ids.includes(id))
    list.setRows(picked)
    register.deselect(ids)
  }

  async function submit(): Promise<void> {
    // Read before the request, so that the way back leads to the contract that was changed.
    const binding = bindingOf(visit)
    await post(
      'maintenance/contracts/edit',
      { ...binding, elevs: picked.map(({ id }) => id) },
      { ...longWork, needsOk: true, refused: 'Сервер не принял список лифтов' },
    )
    // The visit may have ended during the long request. Then the message is shown where the user
    // is now, without taking them to the contract.
    const done = () => tell('success', 'Готово!')
    if (visit.alive) openLinkFunc(contractPage(binding.cid), {}, done)
    else done()
  }

  // The names are the `data-step` values in `view`. Each must have its button there, as the loop
  // relies on finding it.
  const steps = { getList, back: () => showStep(1), delete: drop, import: submit }
  for (const [name, step] of Object.entries(steps))
    visit.on(element.querySelector(`[data-step="${name}"]`)!, 'click', async () => {
      // One flag serves all four buttons, so a second click can't send the list twice or change it
      // during a request.
      if (isBusy) return
      isBusy = true
      const unblock = blockUI(element)
      try {
        await step()
      } finally {
        // In `finally`, so that a failed step frees the page as well and can be tried again.
        isBusy = false
        unblock()
      }
    })
  register.enter(visit)
}

const binding = ({ cnum, dsing }: Contract): Embeddable => ({
  id: 'binding',
  view,
  enter(visit, element) {
    // The names match the `nm` attributes in the heading that `view` draws.
    fillInfo(element, { cnum, dsing: fromDB(dsing) })
    start(visit, element)
  },
})

export default recordPage<Contract>({
  path: 'customers/contracts/info',
  // The address holds the contract as `cid`, while the request calls it `id`.
  data: (visit) => ({ id: bindingOf(visit).cid }),
  missing: { text: 'Договор не найден', goTo: '#/maintenance' },
  name: 'Лифты по договору',
  icon: 'fas fa-link',
  crumbs: [{ a: '#/maintenance', n: 'Обслуживание' }],
  parents: ({ id }) => [{ a: contractPage(id), n: 'Договор' }],
  // The wording depends on the visit as well as on the contract, as one page serves adding and
  // removing.
  title: ({ cnum }, { visit }) => phrase`${titles[bindingOf(visit).action]}${cnum}`,
  crumb: ({ cnum }) => phrase`№ ${cnum}` || 'Договор',
  description: ({ cname }) => cname,
  // The contract is loaded by then, so the embedded part gets it whole and asks for nothing more
  // about it.
  content: (contract, card) => card.embed(binding(contract)),
})
