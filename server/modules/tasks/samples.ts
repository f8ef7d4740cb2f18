import { attached } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'

const tasks: [
  title: string,
  status: number,
  priority: number,
  author: number,
  executor: number,
  dueIn: number,
][] = [
  ['Сдать приборы на поверку', 0, 6, 1, 2, 3],
  ['Оформить протоколы по заявке №1', 2, 9, 1, 2, 1],
  ['Проверить акты за прошлый месяц', 7, 3, 1, 2, -1],
  ['Согласовать график отпусков', 2, 3, 5, 1, 10],
  ['Обновить руководство по качеству', 1, 0, 1, 2, 20],
  ['Заказать бланки удостоверений', 9, 0, 1, 2, -14],
]

export const sampleTasks = () =>
  tasks.map(([title, status, priority, whoadd, executor, dueIn], index) => ({
    ...{ title, status, priority, whoadd, executor },
    description: `${title}. О ходе работы пишите в <b>комментариях</b>.`,
    deadline: `${sampleDay(dueIn)} 18:00:00`,
    viewed: index % 2,
    executors: index === 1 ? [3, 4] : [],
    observed: index === 1 ? [5] : [],
    ufiles: index === 0 ? [attached('Список приборов.xlsx', sampleDay(-5))] : [],
  }))

const talk = [
  'Заказчик просит закончить до конца недели.',
  'Первые три лифта испытаны.',
  'В четвёртом подъезде нет доступа в машинное помещение.',
  'Ключи будут у консьержа с утра.',
  'Испытания закончены, вношу результаты.',
  'Не забудьте про акт по второму лифту.',
  'Акт готов, остались два протокола.',
]

export const sampleComments = () =>
  talk.map((description, index) => ({
    tid: 2,
    uid: [0, 3, 5].includes(index) ? 1 : 2,
    description,
    created_at: `${sampleDay(index - talk.length)} 15:40:00`,
  }))
