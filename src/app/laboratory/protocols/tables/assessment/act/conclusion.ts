/*
 * Renders the act of an examination as two groups of panels: the lists of items with the result
 * texts, then the verdict with its actions and the recommendations. What is typed goes through
 * `changeTxt` into the act, and the view reads it back from the act at the next redraw. The
 * analysis button and the verdict share one flag, so only one analysis started from here runs at a
 * time. The table itself, with its completing and copying, comes from `actTable`; this code
 * supplies just the view.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { type Block, iconButton, panel } from '#lib/page/panel.ts'
import { type ActItem, type AssessmentAct, itemsOf } from '../../../document/assessment/act.ts'
import type { CheckTable } from '../../../document/assessment/check-texts.ts'
import { genRes } from '../../../document/assessment/result-texts.ts'
import { verdictOf } from '../../../document/assessment/verdict.ts'
import type { OpenProtocol } from '../../../open-protocol.ts'
import { contradictionsPanel } from '../../act/contradictions.ts'
import { actPane } from '../../act/panels.ts'
import type { Sources } from '../sources.ts'
import { analyse, startAnalysis } from './analysis.ts'
import { actTable, changeTxt, itemsPanel, type TextKey, textBox } from './pane.ts'

const lists = [
  {
    id: 'ProtActList-tab13',
    title: 'Выявленные несоответствия (таб.3)',
    holds: ({ tab }: ActItem) => ['requirements', 'fire', 'sedentary'].includes(tab),
  },
  {
    id: 'ProtActList-tab14',
    title: 'Выявленные дефекты (таб.4)',
    holds: ({ tab }: ActItem) => tab === 'metal',
    hasReferences: false,
  },
]

/**
 * The items that were entered for other tables. The list is shown only while it has any. The items of failed checks are
 * part of the results.
 */
const otherItems = {
  id: 'ProtActList-other',
  title: 'Несоответствия по другим таблицам',
  // An item with `mod` never gets here. One without it does when its `tab` is none of the four
  // names in `lists`, so a new list there also takes its items out of this one.
  holds: (item: ActItem) => !item.mod && !lists.some(({ holds }) => holds(item)),
}

/** `next` is the verdict that a click on this one forces. */
const verdicts = {
  conforms: { look: 'success', icon: 'fa-check', text: 'Лифт соответствует ТР ТС 011/2011', next: 1 },
  partly: {
    look: 'warning',
    icon: 'fa-hourglass-half',
    text: 'Лифт частично не соответствует ТР ТС 011/2011',
    next: 0,
  },
  fails: { look: 'danger', icon: 'fa-xmark', text: 'Лифт не соответствует ТР ТС 011/2011', next: 100 },
}

const further = 'Дополнительные рекомендации'

/** The conclusion of an examination. */
export default (protocol: OpenProtocol, sources: Sources) => {
  // Lives as long as this table, not in the document, so it is never stored with the protocol.
  let isAnalysing = false

  // A click during a running analysis is dropped, not queued. The button merely gets a class for
  // its look, so this check is what holds back a second run.
  async function exclusively(run: () => Promise<void>): Promise<void> {
    if (isAnalysing) return
    isAnalysing = true
    protocol.redraw()
    // The first redraw shows the spinner, this one removes it. `finally` clears the flag after a
    // rejection too, which still reaches the caller; otherwise the buttons would stay dead.
    await run().finally(() => {
      isAnalysing = false
      protocol.redraw()
    })
  }

  const box = (act: AssessmentAct, id: string, key: TextKey, label: string, actions?: Block) =>
    panel({ id, title: label, actions }, textBox(protocol, act, { key, label }))

  // Regenerates the text from the checks of one table: 'safety' for `res_ub`, 'elv' for `res_isp`.
  // The visual results have no such button and are only typed.
  const rebuildButton = (table: CheckTable) =>
    iconButton({
      hint: 'Сформировать на основе протокола',
      icon: 'fas fa-arrows-rotate',
      action: () => protocol.change((document) => genRes(document, table, protocol.record)),
    })

  // `live` compares with what the input holds now, not with the last rendered value, since typing
  // changes the input between redraws. A field not yet filled shows as empty.
  const input = (act: AssessmentAct, key: 'NumAct' | 'DateAct' | 'res_extend', type: string, label: string) =>
    html`<label>
      <span class="form-label">${label}</span>
      <input class="form-control" type=${type} id=${key} name=${key} autocomplete="off"
        .value=${live(act[key] ?? '')} @input=${changeTxt(protocol, key)} />
    </label>`

  // Nothing is shown until `verdictOf` yields a name. A click passes `next` to the analysis: from
  // `conforms` that is 1, from `partly` 0, from `fails` 100.
  function verdict(act: AssessmentAct) {
    const name = verdictOf(act)
    if (!name) return nothing
    const { look, icon, text, next } = verdicts[name]
    return html`<button type="button" class="verdict bg-${look}-subtle text-${look}-emphasis" title="Изменить вывод"
      @click=${() => exclusively(() => analyse(protocol, next))}>
      <i class="fas ${icon}" aria-hidden="true"></i> ${text}
    </button>`
  }

  const conclusions = (act: AssessmentAct) => html`<div class="conclusion">
    <button type="button" class="btn btn-secondary ${isAnalysing ? 'disabled' : ''}"
      @click=${() => exclusively(() => startAnalysis(protocol))}>
      <i class="fas ${isAnalysing ? 'fa-spinner fa-spin' : 'fa-scale-balanced'}" aria-hidden="true"></i> Провести анализ протокола
    </button>
    ${input(act, 'NumAct', 'text', 'Заключение №')} ${input(act, 'DateAct', 'date', 'от')}
    <div id="resAssessment" role="status">${verdict(act)}</div>
    ${contradictionsPanel(protocol)}
    ${input(act, 'res_extend', 'month', 'Продлить до:')}
  </div>`

  const view = (act: AssessmentAct) =>
    actPane(
      [
        lists.map((list) => itemsPanel(protocol, sources, act, list)),
        itemsOf(protocol.document).some(otherItems.holds) && itemsPanel(protocol, sources, act, otherItems),
        box(act, 'ProtActList-RES_UB', 'res_ub', 'Результаты проверки УБ:', rebuildButton('safety')),
        box(act, 'ProtActList-RES_ISP', 'res_isp', 'Результаты испытаний:', rebuildButton('elv')),
        box(act, 'ProtActList-RES_VISUAL', 'res_visual', 'Результаты визуального контроля:'),
      ],
      [
        panel('Выводы и условия продления:', conclusions(act)),
        box(act, 'ProtActList-RES_EVENTS', 'res_events', 'Необходимые мероприятия:'),
        panel(
          further,
          textBox(protocol, act, {
            key: 'res_dop',
            name: 'act_res_dop',
            label: further,
            placeholder: further,
          }),
        ),
      ],
    )

  return actTable(protocol, sources, view)
}
