import { html, nothing } from 'lit-html'
import { tell } from './question.ts'

interface Loss {
  name: string
  typed: string
  reason: string
}

const untold: Loss[] = []
let telling = Promise.resolve()

/**
 * Reports a value that was refused after its page had been left, because it is shown nowhere else. Refusals that
 * follow while the message is open are reported together in the next one.
 */
export function tellLost(name: string, typed: string, reason: string): void {
  untold.push({ name, typed, reason })
  telling = telling.then(async () => {
    const losses = untold.splice(0)
    const [first, ...others] = losses
    if (others.length) await tell('error', 'Не сохранено', lossesByReason(losses))
    else if (first)
      await tell('error', ['Не сохранено', first.name].filter(Boolean).join(': '), lossText(first))
  })
}

const lossText = ({ typed, reason }: Loss) =>
  html`${typed ? html`<p class="mb-2">${typed}</p>` : nothing}${reason}`

function lossesByReason(losses: Loss[]) {
  const reasons = [...new Set(losses.map(({ reason }) => reason))]
  const linesOf = (reason: string) =>
    losses
      .filter((loss) => loss.reason === reason)
      .map(({ name, typed }) => html`<div>${[name, typed].filter(Boolean).join(': ')}</div>`)
  return html`${reasons.map((reason) => html`${linesOf(reason)}<p class="mb-2">${reason}</p>`)}`
}
