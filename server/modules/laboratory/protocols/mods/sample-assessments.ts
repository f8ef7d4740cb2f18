/*
 * Makes up the stored tables of a full inspection or an examination from the lift's data and the
 * requirement lists. Requirements are marked 1 for conforming, 2 for failed and 3 for not
 * applicable. The tables come first, then the act, and for an examination from approval on also
 * the conclusion that `analysed` draws from both. The protocol's id decides whether there is a
 * finding and which one.
 */
import type { Firm, Values } from '#server/authoring.ts'
import { Random } from '#server/samples/random.ts'
import { times } from '#server/samples/records.ts'
import { Assessment, Status } from '../../codes.ts'
import { lifts } from '../../requests/lifts.ts'
import { certificates } from './certificates.ts'
import { listsOf } from './requirement-lists.ts'
import { analysed } from './verdict.ts'

/**
 * Keys count from 1, so a list of 'a' and 'b' has 'a' under 1 and 'b' under 2.
 */
const fromOne = <T>(values: T[]) => Object.fromEntries(values.map((value, place) => [place + 1, value]))

/** The tables of a sample full inspection or examination. In work the lift is still to be tested. */
export function sampleAssessment(firm: Firm, id: number, assessment: number, status: number): Values {
  const { gost, maindrive, door, ystart, tdate, has_lp, speed, stops, ltp } = firm.table(lifts).find(id)!
  const isFull = assessment === Assessment.full
  const [isHydraulic, hasGear] = [Number(maindrive) === 1, Number(has_lp) === 2]
  // Counts calendar years: built in 1999 and tested in 2024 gives 25, which is old. An empty
  // `tdate` reads as 0, so such a lift is not old.
  const isOld = Number(tdate.slice(0, 4)) - ystart >= 25
  const isTested = status > Status.inWork
  const inSlot = (slot: number) => listsOf(firm, assessment, Number(gost), [String(slot)])

  function marksOf(slot: number, isSwitchedOff = false) {
    const available = inSlot(slot).req.filter((requirement) => !requirement.status)
    return Object.fromEntries(
      available.map(({ id, n_elsh, n_gid, n_25, n_rdoor, n_lp }) => {
        // `n_elsh` and `n_gid` each exclude a requirement for one type of drive; `n_25` excludes
        // it for old lifts when 1 and for newer ones when 2.
        const isOfOtherLift = (isHydraulic ? n_gid : n_elsh) || n_25 === (isOld ? 1 : 2)
        // The door values are shifted by one: door 0 is excluded by `n_rdoor` 1, and door 1 by 2.
        const isOfOtherDesign = n_rdoor === Number(door) + 1 || n_lp === (hasGear ? 2 : 1)
        return [id, isSwitchedOff || isOfOtherLift || isOfOtherDesign ? 3 : 1]
      }),
    )
  }

  const isSmallGoods = firm.table('system/lists/param').find(ltp)?.latname === 'Malyy_gruzovoy'
  // Small goods lifts are tested for first, so one takes slot 5 even when it is hydraulic. Of the
  // rest, hydraulic lifts take 4, and others take 1 in a full inspection and 0 in an examination.
  const slot = isSmallGoods ? 5 : isHydraulic ? 4 : Number(isFull)
  const requirements = marksOf(slot)
  const { req, non } = inSlot(slot)
  // Hints are taken just from requirements marked as conforming, so a finding cannot land on one
  // that does not apply.
  const plain = non.filter(
    ({ txt, visualelka, rid }) => !txt.includes('{') && !visualelka && requirements[rid] === 1,
  )
  // Gives one finding at most: id 7 with 5 hints has 7 % 3 = 1 and 7 % 5 = 2, so the third hint is
  // picked. Ids 6 and 8 get none.
  const items = plain
    .filter((_, place) => id % 3 === 1 && place === id % plain.length)
    .map(({ id: val, rid, nid, txt, nlink, crit }) => {
      const tn = req.findIndex((requirement) => requirement.id === rid) + 1
      return {
        val,
        tab: 'requirements',
        tn,
        tv: rid,
        crit: crit === 9 ? 1 : 2,
        days: 10,
        nd: nid,
        text: txt,
        gost: nlink,
      }
    })
  const passed = (checks: number, outcome = 1) => fromOne(times(checks, () => outcome))
  const sound = { presence: 1, condition: 1, conformity: 'Соответствует' }
  const papers = ['passport', 'drawing', 'elschema', 'instruction', 'gidschema']
  const examined = {
    startDate: `${ystart}-09-01`,
    shaft: 1,
    control: 1,
    heightf: String((stops - 1) * 3),
    mr: 2,
  }
  // Later spreads win: the marks of the findings turn a 1 into a 2, and the nulls in `safety`
  // replace the passed checks 2 and 4 when `hasGear` is false.
  const tables = {
    main: { fire: 1, sedentary: 1, ...(!isFull && examined) },
    requirements: { ...requirements, ...Object.fromEntries(items.map(({ tv }) => [tv, 2])) },
    sedentary: marksOf(2, true),
    fire: marksOf(3, true),
    techdoc: isFull ? marksOf(0) : Object.fromEntries(papers.map((key) => [key, sound])),
    ...(isFull
      ? { devcheck: devices(hasGear, isHydraulic) }
      : { metal: Object.fromEntries(inSlot(1).req.map(({ id }) => [id, { 0: 1, 1: 1, 2: 1, 3: 1 }])) }),
    testLift: testData(new Random(id), Number(speed)),
    safety: {
      ...fromOne([2, 2, 3, 3, 4, 3].map((checks) => passed(checks))),
      ...(!hasGear && { 2: null, 4: null }),
    },
    elv: fromOne([3, 1, 2].map((checks) => passed(checks, Number(isTested)))),
  }
  const act = {
    items,
    res: passedResults,
    recommend: '',
    ...testResults(isTested, Number(gost), isHydraulic),
  }
  const isConcluded = !isFull && status >= Status.onApproval
  return {
    ...tables,
    act: {
      ...act,
      ...(!isFull && { res_visual: visualResult }),
      ...(isConcluded && conclusion({ ...tables, act }, id, tdate)),
    },
  }
}

const passedResults = fromOne(times(6, () => true))

const visualResult =
  'Результаты испытания изоляции электрических цепей и электрооборудования, визуального контроля и измерительного контроля заземления (зануления) оборудования лифта положительные.'

/** The results that the protocol's page writes by itself. */
function testResults(isTested: boolean, gost: number, isHydraulic: boolean): Values {
  const incomplete = 'Не все проверки пройдены.'
  if (!isTested) return { res_ub: incomplete, res_isp: incomplete }
  const [standard, letter] = gost ? ['ГОСТ 34583 – 2019', 'Е'] : ['ГОСТ Р 53783 – 2010', 'В']
  const clauses = isHydraulic ? `${letter}.3.1.3` : `${letter}.3.1.1, ${letter}.3.1.2`
  return {
    res_ub: `В результате испытаний лифта, проведенных по ${standard}, ${clauses} (приложение ${letter}) установлено, что лифт испытания выдержал.`,
    res_isp: `В результате проверки функционирования устройств безопасности лифта по ${standard}, ${letter}.4.1.1 - ${letter}.4.1.3 (приложение ${letter}) выявлено, что устройства безопасности лифта функционируют в соответствии с установленными требованиями.`,
  }
}

/** What the analysis has found, and the page has kept. */
function conclusion(document: Values, id: number, day: string): Values {
  const { assessment, extend, events, dop } = analysed(document)
  return {
    ...{ res_assessment: assessment, res_extend: extend, res_events: events, res_dop: dop },
    ...{ NumAct: String(id), DateAct: day },
  }
}

function devices(hasGear: boolean, isHydraulic: boolean): Values {
  // These are device numbers counted from 1: a lift without gear that is not hydraulic lacks 3, 5
  // and 8, which become blank rows with `n` 1.
  const lacking = [...(hasGear ? [] : [3, 5]), ...(isHydraulic ? [] : [8])]
  return fromOne(
    times(8, (place) => {
      const i = place + 1
      if (lacking.includes(i)) return { i, m: '', f: '', s: '', sc: '', ss: '', se: '', p: 0, l: 0, n: 1 }
      const {
        number: s,
        manufacterName: f,
        productFullName: sc,
        date: ss,
        endDate: se,
      } = certificates[place]!
      return { i, m: `УБ-${i}0${i}`, f, s, sc, ss, se, p: 1, l: 1, n: 0 }
    }),
  )
}

function testData(random: Random, speed: number): Values {
  // The range is in percent of the speed, and the result has two decimals: 1.6 at 97 % is 155.2,
  // rounded to 155, so 1.55.
  const ofSpeed = (from: number, to: number) => Math.round(speed * random.whole(from, to)) / 100
  const values = [
    ...times(2, () => random.whole(280, 420) / 100),
    ...[ofSpeed(97, 102), ofSpeed(98, 103), ofSpeed(118, 130), ''],
    ...[random.whole(150, 260), random.whole(90, 180), 1100, 1400, 2100, ''],
  ]
  // Blank values keep their row, so the numbering of the later ones holds; their `c` is 0.
  return fromOne(values.map((v) => ({ v, p: '', c: v ? 1 : 0 })))
}
