import * as field from '#lib/form/fields.ts'
import { priceFields } from './contract.ts'

export const liftCount = field.number('quan', 'Кол-во лифтов', { width: 3, min: 0 })

const priceLabels = ['Периодика', 'Частичка', 'Полное', 'Обследование']

/** The laboratory's prices, which a contract sets and an agreement may change. */
export const priceSection = (rules: Pick<field.SectionOptions, 'shown'> = {}) =>
  field.section('AssessmentPrices', {
    ...rules,
    title: 'Цена за лифт',
    parts: priceFields.map((name, index) =>
      field.number(name, priceLabels[index]!, { width: 3, min: 0, after: 'руб.' }),
    ),
  })
