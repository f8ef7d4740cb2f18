import { html } from 'lit-html'
import { confirmed, tell } from '#lib/dialog/question.ts'
import { post } from '#lib/server/request.ts'
import { toInput } from '#lib/text/dates.ts'
import { actOf } from '../../../document/assessment/act.ts'
import { verdictOf } from '../../../document/assessment/verdict.ts'
import { contradictions } from '../../../document/contradictions.ts'
import type { TestDocument } from '../../../document/document.ts'
import type { OpenProtocol } from '../../../open-protocol.ts'
import { type Numeric, protocols } from '../../../record.ts'

interface AnalysisReply {
  res?: { assessment?: Numeric; extend?: string; events?: string; dop?: string }
}

const saveQuestion = {
  title: 'Есть незаписанные изменения.',
  text: 'Сохранить из перед анализом?',
  outside: false,
}

const notTaken = [
  'Положительный вывод не принят',
  'Он не учитывает последние изменения протокола. Сохраните их и проведите анализ снова',
] as const

const captions = { res_events: 'Необходимые мероприятия', res_dop: 'Дополнительные рекомендации' }

/** The server analyses what it holds, so a save that was asked for has to succeed first. */
export async function startAnalysis(protocol: OpenProtocol): Promise<void> {
  const { saving, visit } = protocol
  if (saving.isUnsaved && (await visit.keep(confirmed(saveQuestion)))) await saving.savedata()
  await analyse(protocol)
}

export async function analyse(protocol: OpenProtocol, forced?: number): Promise<void> {
  const { id, visit, saving, record, kind } = protocol
  const found = (document: TestDocument) => JSON.stringify(contradictions(document, record, kind?.catalogue))
  const analysed = found(JSON.parse(saving.lastdata))
  const request = { id, ...(forced !== undefined && { assessment: forced }) }
  const reply = await post<AnalysisReply>(`${protocols}/mods/obsled1/analysis`, request, { visit })
  const { assessment, extend, events, dop } = reply?.res ?? {}
  if (assessment === undefined || assessment === null) return
  const isPositive = verdictOf({ res_assessment: Number(assessment) }) === 'conforms'
  if (forced === undefined && isPositive && analysed !== found(protocol.document))
    return void tell('warning', ...notTaken)
  const texts = { ...(events && { res_events: events }), ...(dop && { res_dop: dop }) }
  protocol.change((document) =>
    Object.assign(actOf(document), {
      res_assessment: Number(assessment),
      // An earlier extension does not outlive a negative verdict.
      ...((extend || Number(assessment) <= 0) && { res_extend: extend ?? '' }),
      ...texts,
      DateAct: toInput(),
    }),
  )
  if (forced === undefined) await clearOutdated(protocol, texts)
}

/** What the server does not name may come from an earlier analysis, or have been typed. */
async function clearOutdated(protocol: OpenProtocol, named: object): Promise<void> {
  const act = actOf(protocol.document)
  const outdated = (['res_events', 'res_dop'] as const).filter((key) => !(key in named) && act[key])
  if (!outdated.length) return
  const question = {
    title: 'Убрать прежние записи?',
    text: html`Анализ этого не называет:
      ${outdated.map((key) => html`<p class="mt-2 mb-0">${captions[key]}: <b>${act[key]}</b></p>`)}`,
    yes: 'Убрать',
    no: 'Оставить',
    danger: true,
    outside: false,
  }
  if (!(await protocol.visit.keep(confirmed(question)))) return
  protocol.change((document) => {
    for (const key of outdated) actOf(document)[key] = ''
  })
}
