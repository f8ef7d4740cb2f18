import { type Code, codeTable } from '#lib/data/codes.ts'

/** The status of a protocol. Lists send it as text: compare `Number(row.status)`. */
export const Status = {
  /** The protocol was deleted and its lift withdrawn from the request. */
  cancelled: -10,
  /** Only on a request's lift, where an empty status says the same. */
  notCreated: -5,
  new: 0,
  draft: 3,
  inWork: 6,
  onApproval: 9,
  approved: 15,
  /** To the federal registry. */
  sent: 20,
  published: 21,
  revoked: 90,
} as const

const mainSteps = {
  [Status.draft]: { label: 'Черновик', icon: 'fas fa-pen-nib', color: 'text-secondary' },
  [Status.inWork]: { label: 'В работе', icon: 'fas fa-hourglass-half', color: 'text-info' },
  [Status.onApproval]: { label: 'На утверждении', icon: 'fas fa-eye', color: 'text-warning' },
  [Status.approved]: { label: 'Утвержден', icon: 'fas fa-check', color: 'text-success' },
  [Status.sent]: { label: 'Отправлен', icon: 'fas fa-paper-plane', color: 'text-purple' },
  [Status.published]: { label: 'Опубликован', icon: 'fas fa-paper-plane', color: 'text-success' },
}

const stopped = (label: string): Code => ({ label, icon: 'fas fa-ban', color: 'text-danger' })

const inLists = {
  ...mainSteps,
  [Status.revoked]: stopped('Отозван'),
  [Status.cancelled]: stopped('Заявка снята'),
}

/** In the lists of lifts and tasks. A new protocol has no name there. */
export const liftStatuses = codeTable(
  {
    ...inLists,
    [Status.notCreated]: { label: 'Еще не создан', icon: 'fas fa-square-plus', color: 'text-danger' },
  },
  [Status.notCreated, ...Object.keys(inLists)],
)

/** In the journal of protocols, where a new one has no name either. */
export const journalStatuses = codeTable(inLists, [
  Status.cancelled,
  ...Object.keys(mainSteps),
  Status.revoked,
])

/** On the protocol's own page, which has no name for a revoked one. */
export const pageStatuses = codeTable({
  [Status.new]: { label: 'Новый' },
  ...mainSteps,
  [Status.cancelled]: stopped('Отменен'),
})

/** The kind of assessment: `tp` of a request or a journal row, `ptp` of a protocol. */
export const Assessment = { periodic: 1, partial: 2, full: 3, examination: 4 } as const

export const assessments = codeTable({
  [Assessment.periodic]: { label: 'Периодика' },
  [Assessment.partial]: { label: 'Частичка' },
  [Assessment.full]: { label: 'Полное' },
  [Assessment.examination]: { label: 'Обследование' },
})

/** The family of standards that a lift is assessed by: `gost` of a protocol. */
export const Standard = { gost53780: 0, gost33984: 1 } as const

export const standards = codeTable({
  [Standard.gost53780]: { label: 'ГОСТ 53780-2010' },
  [Standard.gost33984]: { label: 'ГОСТ 33984.1-2016' },
})

/** The journal names a family by the number of its standard for test methods. */
export const journalStandards = codeTable({
  [Standard.gost53780]: { label: '53783' },
  [Standard.gost33984]: { label: '34583' },
})

/** What may have been replaced before a partial inspection: `wparams` of a protocol. */
export const replacedElements = codeTable({
  1: { label: 'КВШ' },
  2: { label: 'Несущие металлоконструкций кабины' },
  3: { label: 'Противовес' },
  4: { label: 'Уравновешивающие устройство' },
  5: { label: 'Подъемный механизм' },
  6: { label: 'Тяговых элементов' },
  7: { label: 'Шкаф или система управления' },
  8: { label: 'Ограничитель скорости лифта' },
  9: { label: 'Ловители' },
  10: { label: 'Буфер' },
  11: { label: 'Замок шахты' },
  12: { label: 'Гидроагрегат' },
  13: { label: 'Гидроцилиндр' },
  14: { label: 'Трубопровод лифта' },
})
