/*
 * Defines a kind with eleven tabs of findings, a list of main parameters and a conclusion in place
 * of the act. The tabs and the main parameters are set up once on loading, the sources once for
 * each opened protocol.
 */
import { type Source, Sources } from '../tables/assessment/sources.ts'
import { mods } from '../tables/mods.ts'
import { mainTab, ndlS, shared, tablesOf } from './assessment.ts'
import { actTab, type Kind } from './kind.ts'

const tabs: Source[] = [
  {
    key: 'requirements',
    mod: 'nd',
    ndl: ndlS(0),
    sname: 'Таб. №3: Требования',
    title: 'Требования, подлежащие контролю',
  },
  {
    key: 'metal',
    mod: 'metal',
    ndl: 1,
    sname: 'Таб. №4: Металлоконструкция',
    title: 'Обследование металлоконструкции',
  },
  { ...shared.testLift, sname: 'Таб. №5: Данные испытаний' },
  { ...shared.safety, sname: 'Таб. №6: Функционирование УБ' },
  { ...shared.elv, sname: 'Таб. №7: Результаты испытаний' },
  { ...shared.visualelka('ГОСТ Р 53783, В.3.1.4'), sname: 'Таб. №8: Визуальный контроль', dv: 'tab8' },
  { ...shared.caeit, sname: 'Таб. №9: Замер изоляции', dv: 'tab9' },
  { ...shared.grounding, sname: 'Таб. №10: Заземление' },
  { ...shared.overcurrent, sname: 'Таб. №11: Фаза-нуль', dv: 'tab11' },
  { ...shared.sedentary, sname: 'Таб. №12: Перевозка инвалидов' },
  { ...shared.fire, sname: 'Таб. №13: Перевозка пожарных' },
]

/**
 * Made outside the function below, so the same table use goes into the definition of each protocol
 * of this kind.
 */
const mainParameters = mods.main({
  fresh: { startDate: null, shaft: null, control: 0, heightf: null, model: null, fire: 0, sedentary: 0 },
  shown: ['startDate', 'shaft', 'control', 'heightf', 'mr', 'sedentary', 'fire'],
})

/** The examination of a lift that has served its time. */
const obsled1: Kind = (protocol) => {
  // The catalogue, the tables of findings and the conclusion share this instance. The main
  // parameters and mods.techdoc have no tab, so they appear on the main tab, and a gap found in
  // them is reported without a pane.
  const sources = new Sources(protocol, tabs)
  return {
    catalogue: sources,
    tables: [
      { table: mainParameters },
      { table: mods.techdoc() },
      ...tablesOf(sources),
      { table: mods.conclusion(sources), tab: { ...actTab, sname: 'Заключение' } },
    ],
    copies: 'examination',
    main: mainTab,
  }
}

export default obsled1
