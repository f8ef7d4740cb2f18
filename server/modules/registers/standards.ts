/*
 * Defines the register of standards, in which a row can refer to another row of the same register
 * through pid. The samples are built by the helper standard, which derives dates and copy counts
 * from the designation and from whether the standard is in force. It is called while the module
 * loads, and this works because a function declaration is hoisted; a const arrow function in its
 * place would throw.
 */
import { date, entity, number, reference, text } from '#server/authoring.ts'
import { journal } from './journal.ts'

export const standards = entity({
  ...journal,
  path: 'registers/standards',
  fields: {
    tme: number(),
    sname: text(),
    fname: text(),
    fdat: date(),
    ednum: text(),
    eddat: date(),
    scopy: text(),
    ucopy: text(),
    locat: reference('system/departments'),
    pid: reference('registers/standards'),
    comments: text(),
  },
  // Selection lists show the short designation, with the full name as a hint.
  caption: ({ sname }) => sname,
  entry: ({ fname }) => ({ hint: fname }),
  samples: [
    standard('ГОСТ Р 53780-2010', 'Лифты. Общие требования безопасности к устройству и установке', 0),
    standard('ГОСТ 33984.1-2016', 'Лифты. Общие требования безопасности к устройству и установке', 1, 1),
    standard('ГОСТ Р 53782-2010', 'Лифты. Правила и методы оценки соответствия при вводе в эксплуатацию', 0),
    standard('ГОСТ 34583-2019', 'Лифты. Правила и методы оценки соответствия лифтов', 1, 3),
    standard('ГОСТ Р 53783-2010', 'Лифты. Правила и методы оценки соответствия в период эксплуатации', 1),
    standard('ГОСТ 33653-2019', 'Лифты. Специальные требования безопасности и доступности для инвалидов', 1),
    standard('ГОСТ 33652-2019', 'Лифты. Требования доступности для маломобильных пассажиров', 1),
    standard('ГОСТ Р 56943-2016', 'Лифты. Общие требования к модернизации находящихся в эксплуатации', 0),
    standard('ГОСТ 34582-2019', 'Лифты. Правила организации безопасной эксплуатации', 1),
    standard('ТР ТС 011/2011', 'Технический регламент «Безопасность лифтов»', 1),
    standard('ГОСТ ISO/IEC 17025-2019', 'Общие требования к компетентности испытательных лабораторий', 1, 12),
    standard('ГОСТ ИСО/МЭК 17025-2009', 'Общие требования к компетентности испытательных лабораторий', 0),
    standard('ГОСТ Р ИСО/МЭК 17020-2012', 'Требования к работе органов инспекции', 1),
    standard('ПУЭ, 7-е издание', 'Правила устройства электроустановок', 1),
  ],
})

/**
 * Here pid is the place of another standard in the samples, counted from 1, and 0 means none: ГОСТ
 * 34583-2019 has 3 and so points to ГОСТ Р 53782-2010. Inserting a row before a target shifts
 * these numbers.
 */
function standard(sname: string, fname: string, tme: 0 | 1, pid = 0) {
  // The year is the four digits that end the designation; ПУЭ, 7-е издание has none and falls back
  // to 2011.
  const [year = '2011'] = /\d{4}$/.exec(sname) ?? []
  // With tme 1 there are three copies, two of them in ucopy; with tme 0 one and one. ГОСТ Р
  // 53780-2010 gets fdat 2019-12-31, ГОСТ 33984.1-2016 gets eddat 2018-06-01.
  const copies = tme ? 3 : 1
  return {
    sname,
    fname,
    tme,
    pid,
    fdat: tme ? '' : `${Number(year) + 9}-12-31`,
    ednum: tme ? '1' : '',
    eddat: tme ? `${Number(year) + 2}-06-01` : '',
    scopy: String(copies),
    ucopy: String(copies - (tme ? 1 : 0)),
    locat: 2,
    comments: tme ? '' : 'Копии изъяты',
  }
}
