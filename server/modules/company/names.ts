import { Refusal } from '../../authoring.ts'

export function demandName({ name }: { name: string }, field = 'name') {
  if (!name.trim()) throw new Refusal(400, { title: 'Ошибка', mess: 'Укажите название', field })
}
