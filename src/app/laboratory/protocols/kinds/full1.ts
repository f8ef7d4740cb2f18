/*
 * Defines a kind with a main table, twelve tabs of findings and an act. The list of tabs is fixed
 * when the module loads, while the function below runs for each opened protocol and builds the
 * sources from that list. The engine starts the returned tables and checks them in the order given
 * here.
 */
import { Risk } from '../document/assessment/act.ts'
import { type Source, Sources } from '../tables/assessment/sources.ts'
import { mods } from '../tables/mods.ts'
import { mainTab, ndlS, shared, tablesOf } from './assessment.ts'
import { actTab, type Kind } from './kind.ts'

/**
 * Entries that begin with a spread take a shared definition and then add or replace fields, so the
 * spread has to stay first for the caption and the crit given here to win.
 */
const tabs: Source[] = [
  {
    key: 'techdoc',
    mod: 'nd',
    ndl: 0,
    sname: 'Таб. №3: Тех.документация',
    title:
      'Перечень технической документации, наличие которой контролируется при проведении полного технического освидетельствования и результат проверки комплектности документации',
  },
  {
    key: 'devcheck',
    table: mods.devcheck(),
    sname: 'Таб. №4: Устройства безопасности',
    title: 'Результат идентификации устройств безопасности лифта',
  },
  {
    key: 'requirements',
    mod: 'nd',
    ndl: ndlS(1),
    sname: 'Таб. №5: Требования к лифту',
    title:
      'Перечень установленных требований к лифту, подлежащих контролю при полном техническом освидетельствовании лифта и результаты проверки этих требований',
  },
  { ...shared.testLift, sname: 'Таб. №6: Данные испытаний' },
  { ...shared.safety, sname: 'Таб. №7: Функционирование УБ', crit: Risk.critical },
  { ...shared.elv, sname: 'Таб. №8: Испытание лифта', crit: Risk.critical },
  { ...shared.visualelka('ГОСТ Р 53782, В.4.5'), sname: 'Таб. №9: Визуальный контроль', dv: 'tab9' },
  { ...shared.caeit, sname: 'Таб. №10: Замер изоляции', dv: 'tab10' },
  { ...shared.grounding, sname: 'Таб. №11: Заземление' },
  { ...shared.overcurrent, sname: 'Таб. №12: Фаза-нуль', dv: 'tab12' },
  { ...shared.sedentary, sname: 'Таб. №13: Перевозка инвалидов' },
  { ...shared.fire, sname: 'Таб. №14: Перевозка пожарных' },
]

/** The full inspection of a new lift. */
const full1: Kind = (protocol) => {
  // One instance serves the catalogue, the tables of findings and the act, so all three work from
  // the same lists of this protocol.
  const sources = new Sources(protocol, tabs)
  return {
    catalogue: sources,
    tables: [
      { table: mods.main({ fresh: { fire: 1, sedentary: 1 }, shown: ['sedentary', 'fire'] }) },
      ...tablesOf(sources),
      { table: mods.fullAct(sources), tab: actTab },
    ],
    copies: 'full',
    main: { ...mainTab, showsModel: true },
  }
}

export default full1
