/*
 * Defines the risk register, its categories and its settings. One constant, known, feeds the
 * samples of both entities: its keys become the categories and its lists the risks, linked by
 * position. The assessment of a risk is not stored but worked out from probability and severity
 * when a row is joined.
 */
import { entity, optionalNumber, reference, type SettingsPane, text } from '#server/authoring.ts'
import { journal } from './journal.ts'

/**
 * The keys are the factors that are multiplied in the assessment as well as codes, so changing one
 * changes the results and not just a label. With both scales ending at 8, the highest assessment
 * is 64.
 */
const probabilities = { 0: 'Очень низкая', 1: 'Низкая', 2: 'Средняя', 4: 'Высокая', 8: 'Очень высокая' }
const severities = { 0: 'Очень слабое', 1: 'Слабое', 2: 'Среднее', 4: 'Сильное', 8: 'Очень сильное' }

/**
 * The order matters, since the samples take the tuple apart by position: probability comes before
 * severity, and swapping the two numbers would not be a type error.
 */
type Risk = [descrt: string, probability: number, severity: number, effects: string, measures: string]

const known: Record<string, Risk[]> = {
  Персонал: [
    ['Уход единственного эксперта', 2, 8, 'Остановка работ в области', 'Подготовить второго эксперта'],
    ['Истёк допуск по электробезопасности', 1, 4, 'Отстранение от испытаний', 'Напоминания за месяц'],
    ['Перегрузка инженеров в конце года', 4, 2, 'Ошибки в протоколах', 'Распределить заявки по месяцам'],
    ['Давление заказчика на инженера', 1, 8, 'Недостоверный результат', 'Горячая линия руководителя'],
  ],
  Оборудование: [
    ['Отказ мегаомметра на объекте', 2, 2, 'Повторный выезд', 'Запасной прибор в каждой бригаде'],
    ['Просрочена поверка', 1, 8, 'Протоколы недействительны', 'Проверка графика каждую неделю'],
    ['Потеря прибора в пути', 0, 4, 'Закупка вне плана', 'Кейсы с метками'],
    ['Разряжен динамометр', 4, 1, 'Задержка испытаний', 'Проверка перед выездом'],
  ],
  Документы: [
    ['Работа по отменённой методике', 1, 8, 'Отзыв протоколов', 'Рассылка при каждом изменении'],
    ['Ошибка в заводском номере лифта', 4, 4, 'Перевыпуск протокола', 'Сверка с паспортом'],
    ['Утрата архива', 0, 8, 'Нет подтверждения работ', 'Копии в двух местах'],
  ],
  Заказчики: [
    ['Лифт не подготовлен к испытаниям', 8, 2, 'Простой бригады', 'Памятка вместе с договором'],
    ['Задержка оплаты', 4, 4, 'Кассовый разрыв', 'Предоплата для новых заказчиков'],
    ['Нет доступа в машинное помещение', 4, 1, 'Повторный выезд', 'Звонок накануне'],
  ],
  'Условия работы': [
    ['Температура в шахте ниже допустимой', 2, 1, 'Перенос испытаний', 'Замеры до начала работ'],
    ['Затоплен приямок', 1, 2, 'Отказ от испытаний', 'Осмотр при приёмке'],
    ['Нет освещения в приямке', 0, 0, 'Нет', 'Налобные фонари'],
  ],
}

/**
 * Samples keep the order of the keys in known, which the pid of the sample risks counts on.
 */
export const riskCategories = entity({
  path: 'registers/risks/categories',
  actions: {},
  fields: { name: text() },
  samples: Object.keys(known).map((name) => ({ name })),
})

export const risks = entity({
  ...journal,
  path: 'registers/risks',
  fields: {
    pid: { ...reference('registers/risks/categories'), groupsByText: true },
    descrt: text(),
    probability: optionalNumber({ codes: probabilities }),
    severity: optionalNumber({ codes: severities }),
    effects: text(),
    measures: text(),
    comments: text(),
  },
  // An unrated risk differs from one rated zero: if either factor is null, the assessment is null
  // and its text empty, while 0 × 8 gives 0 and "0". For the loss of the only expert, 2 × 8 gives
  // 16. The text needs ?? because || would blank a zero.
  joins({ probability, severity }) {
    const assessment = probability === null || severity === null ? null : probability * severity
    return { assessment, assessment_txt: String(assessment ?? '') }
  },
  samples: Object.values(known).flatMap((category, place) =>
    category.map(([descrt, probability, severity, effects, measures]) => ({
      pid: place + 1,
      descrt,
      probability,
      severity,
      effects,
      measures,
    })),
  ),
})

/**
 * Engineers may read these settings; the values are the defaults of the pane.
 */
export const riskSettings: SettingsPane = {
  values: { review_months: 12, responsible: 1, notify: 1 },
  engineerMay: 'read',
}
