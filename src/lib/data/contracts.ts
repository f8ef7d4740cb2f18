import { codeTable } from './codes.ts'

export const contractKinds = codeTable({
  10: { label: 'Оценка (Обследование)' },
  30: { label: 'Обслуживание лифтов' },
  35: { label: 'Замена лифтов' },
  40: { label: 'Обслуживание домофонов' },
  199: { label: 'Закупки' },
  200: { label: 'Прочее' },
})

/** The kinds as deployments' scripts read them: by id, each with its id and text. */
export const contracts = {
  list: Object.fromEntries(
    contractKinds.codes.map((id) => [id, { id: Number(id), text: contractKinds.get(id)!.label }]),
  ),
}
