import { confirmed } from '#lib/dialog/question.ts'
import { post } from '#lib/server/request.ts'
import { toInput } from '#lib/text/dates.ts'
import { actOf } from '../../../document/assessment/act.ts'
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

/** The server analyses what it holds, so a save that was asked for has to succeed first. */
export async function startAnalysis(protocol: OpenProtocol): Promise<void> {
  const { saving, visit } = protocol
  if (saving.isUnsaved && (await visit.keep(confirmed(saveQuestion)))) await saving.savedata()
  await analyse(protocol)
}

/** `forced` is the verdict that the server is to explain. What the reply omits is kept. */
export async function analyse(protocol: OpenProtocol, forced?: number): Promise<void> {
  const { id, visit } = protocol
  const request = { id, ...(forced !== undefined && { assessment: forced }) }
  const reply = await post<AnalysisReply>(`${protocols}/mods/obsled1/analysis`, request, { visit })
  const { assessment, extend, events, dop } = reply?.res ?? {}
  if (assessment === undefined || assessment === null) return
  protocol.change((document) => {
    const act = actOf(document)
    Object.assign(act, {
      res_assessment: Number(assessment),
      res_extend: extend ?? act.res_extend,
      res_events: events ?? act.res_events,
      res_dop: dop ?? act.res_dop,
      DateAct: toInput(),
    })
  })
}
