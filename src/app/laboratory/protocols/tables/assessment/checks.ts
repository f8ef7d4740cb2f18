/*
 * Shows the checks of one table, with each check as a cell that steps through its outcomes and
 * each device with a tick for not applicable. Every edit here goes through `change`, which stores
 * it and regenerates the result text of the act in the same step. For the safety table, the marks
 * also follow whether the lift has counterweight gear, both when the record changes and when a
 * table is copied.
 */
import { html } from 'lit-html'
import { demo } from '../../auto-fill.ts'
import { TabLi } from '../../document/assessment/check-texts.ts'
import {
  type Check,
  checksOf,
  completeChecks,
  followGear,
  hasCounterweightGear,
  isApplicable,
  Outcome,
  outcomeOf,
  setApplicable,
  setOutcome,
} from '../../document/assessment/checks.ts'
import { genRes } from '../../document/assessment/result-texts.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { table } from '../table.ts'
import { steppingCell, tickLine } from './controls.ts'
import type { ChecksSource } from './sources.ts'

/** The words in which the outcomes of a check differ. */
const resultWords =
  /((?:не )?(?:приводит|находится|останавлива[ею]т|удерживают|возвращаются|ограничивает|превышает|соответствует|выполняется|происходит)|Имеются|отсутствуют|присутствуют)/

/** A phrase states a pass when the passed outcome has it too. */
function emphasised(text: string, passed: string) {
  // Splitting by a pattern with one capturing group puts the matched words at the odd places. With
  // a pass of 'не превышает', a failure's 'превышает' is not among the parts and is marked failed.
  // A second capturing group in `resultWords` would break the odd and even order.
  const ofPass = passed.split(resultWords)
  return text
    .split(resultWords)
    .map((part, place) =>
      place % 2 ? html`<b data-sense=${ofPass.includes(part) ? 'passed' : 'failed'}>${part}</b>` : part,
    )
}

const senses = {
  none: ['far fa-circle', 'Не проверено'],
  passed: ['fas fa-circle-check', 'Соответствует'],
  failed: ['fas fa-circle-xmark', 'Не соответствует'],
} as const

/** The function of the safety devices, or the tests of the lift. */
export default (protocol: OpenProtocol, { key, crit }: ChecksSource) => {
  const { document } = protocol

  // The edit and `genRes` share one `protocol.change`, so the text is made from the new marks and
  // never lags behind them.
  function change(edit: () => void): void {
    protocol.change(() => {
      edit()
      genRes(document, key, protocol.record)
    })
  }

  function line(check: Check) {
    const { number, outcomes } = check
    const state = outcomeOf(document, check)
    // Any state beyond the pass is a failure, as a check may have several failing outcomes.
    const sense = state === Outcome.none ? 'none' : state === Outcome.passed ? 'passed' : 'failed'
    const [icon, label] = senses[sense]
    const step = (next: number) => change(() => setOutcome(document, check, next, crit))
    // State 2 shows `outcomes[1]`. State 0 finds nothing at -1 and falls back to the wording of
    // the pass, while the icon still says it is unchecked.
    const text = emphasised(outcomes[state - 1] ?? outcomes[0]!, outcomes[0]!)
    // With three outcomes a click leads from 0 to 1, 2, 3 and back to 0.
    return steppingCell(
      { state, last: outcomes.length, sense, label, step },
      html`<i class=${icon} role="img" aria-label=${label}></i><span>${number}. ${text}</span>`,
    )
  }

  function row(name: string, number: number) {
    const applies = isApplicable(document, key, number)
    // The tick means excluded while the document stores applicable, hence the negation here and in
    // `!applies`.
    const exclude = (isExcluded: boolean) =>
      change(() => setApplicable(document, key, number, !isExcluded, demo('auto_controltab')))
    return html`<tr>
      <td class="check-number">${number}.</td>
      <td class="device-name">${name}${tickLine(`tab-${key}-n-${number}`, 'Не применимо', !applies, exclude)}</td>
      <td id="txs-${key}-${number}" class=${applies ? '' : 'not-applicable'}>
        ${applies ? checksOf(key, number).map(line) : 'Не предусмотрено конструкцией лифта.'}
      </td>
    </tr>`
  }

  return table(protocol, {
    key,
    fresh: () => ({}),
    rowName: (row) => TabLi[key][Number(row) - 1]?.name,
    // Rows, checks and codes count from 1: code 2 of check 1 in row 3 is
    // `TabLi[key][2].checks[0][1]`.
    codeName: (code, row, check) => TabLi[key][Number(row) - 1]?.checks[Number(check) - 1]?.[code - 1],
    complete: () => completeChecks(document, demo('auto_controltab'), hasCounterweightGear(protocol.record)),
    copied(_own, source) {
      // `followGear` expects a document, so the copied table is wrapped as one. It is fitted to
      // the gear of this protocol's lift, not of the lift it came from.
      if (key === 'safety')
        followGear({ safety: source }, hasCounterweightGear(protocol.record), demo('auto_controltab'))
      return source
    },
    follows: key === 'safety' ? ['has_lp'] : [],
    // Called for `has_lp`, and only in the safety table. A new value that leaves the answer about
    // the gear the same changes neither marks nor text.
    follow(of, now, before) {
      if (hasCounterweightGear(now) === hasCounterweightGear(before)) return
      followGear(of, hasCounterweightGear(now), demo('auto_controltab'))
      genRes(of, key, now)
    },
    view: () => html`<table class="table check-table device-table" data-table=${key}>
      <thead><tr><th class="check-number">№</th><th>Устройство</th><th>Результат проверки</th></tr></thead>
      <tbody>${TabLi[key].map(({ name }, place) => row(name, place + 1))}</tbody>
    </table>`,
  })
}
