/*
 * Fills in the instruments, marks and act of a sample protocol by its kind of assessment. Periodic
 * and partial inspections are built here, the other kinds by `sampleAssessment`; the three
 * conditions exclude one another, so exactly one of them adds its part. The id decides which
 * periodic samples have findings.
 */
import { type Firm, listOf, today, type Values } from '#server/authoring.ts'
import { Assessment, Status } from '../../codes.ts'
import { lifts } from '../../requests/lifts.ts'
import { protocols } from '../protocols.ts'
import { placedWith } from './placed-instruments.ts'
import { listsOf } from './requirement-lists.ts'
import { sampleAssessment } from './sample-assessments.ts'

const Mark = { conforms: 1, fails: 2, notApplicable: 3 }
const inspectionTypes = [1, 2, 3, 4, 6, 7, 14]
const Criticality = { defect: 5, violation: 9 }

/** The instruments, marks and act of a sample protocol whose work has begun. */
export function sampleCheckLists(firm: Firm, id: number, assessment: number, status: number): Values {
  const { sip, tdate } = firm.table(lifts).find(id)!
  const isInspection = assessment === Assessment.periodic || assessment === Assessment.partial
  // Each instrument held on that day is listed; in an inspection just the types in
  // `inspectionTypes` are ticked.
  const held = placedWith(firm, sip, tdate || today())
  return {
    pribors: Object.fromEntries(
      held.map(({ id, tp }) => [id, !isInspection || inspectionTypes.includes(tp)]),
    ),
    visualelka: { 1: true, 2: true, 3: true, 4: true, 5: true, 6: true },
    ...(assessment === Assessment.periodic && periodicMarks(firm, id, status)),
    ...(assessment === Assessment.partial && partialMarks(firm, id)),
    ...(!isInspection && sampleAssessment(firm, id, assessment, status)),
  }
}

/** Every third protocol has findings; in work, the last rows are still to be marked. */
function periodicMarks(firm: Firm, id: number, status: number): Values {
  const { gost, maindrive, door, ystart, tdate } = firm.table(lifts).find(id)!
  const { req, non } = listsOf(firm, Assessment.periodic, Number(gost), ['0'])
  const isOld = Number(tdate.slice(0, 4)) - ystart >= 25
  const marks = req
    .filter((requirement) => !requirement.status)
    .map(({ id, n_elsh, n_gid, n_25, n_rdoor }, place, all): [number, number | null] => {
      const isExcluded =
        (Number(maindrive) ? n_gid : n_elsh) || n_25 === (isOld ? 1 : 2) || n_rdoor === Number(door) + 1
      // Places count within the filtered list: of 50 rows, those at 30 to 49 stay open. A row that
      // does not apply is marked all the same.
      const isOpen = status === Status.inWork && place >= all.length - 20
      return [id, isExcluded ? Mark.notApplicable : isOpen ? null : Mark.conforms]
    })
  const tab2 = Object.fromEntries(marks)
  const plain = non.filter(
    ({ txt, visualelka, rid }) => !txt.includes('{') && !visualelka && tab2[rid] === Mark.conforms,
  )
  const found = (criticality: number) => {
    // Id 10 with 20 hints takes place 10 % 7 = 3, the fourth; with 4 hints it takes 10 % 4 = 2. On
    // an empty list the filter's callback does not run, so there is no remainder by zero.
    const hints = id % 3 === 1 ? plain.filter(({ crit }) => crit === criticality) : []
    return hints.filter((_, place) => place === id % Math.min(hints.length, 7))
  }
  // Ids 7, 19 and 31 can have a violation; each also leaves 1 when divided by 3, as `found`
  // demands, so a defect can stand beside it.
  const [defects, violations] = [found(Criticality.defect), id % 12 === 7 ? found(Criticality.violation) : []]
  const finding = ({ txt, nlink, rid, id }: (typeof non)[number]) => ({
    text: txt,
    gost: nlink,
    rid,
    val: id,
  })
  // The test that belongs to the other type of drive is null, neither passed nor failed.
  const [traction, hydraulic] = Number(maindrive) ? [null, true] : [true, null]
  const tests: Values = Number(gost)
    ? { 3: traction, 4: hydraulic }
    : { 3: true, 4: true, 5: true, 6: traction, 7: hydraulic, 8: true }
  // Findings are spread last, so their requirements turn from conforming to failed; a violation
  // also makes result 1 false.
  return {
    tab2: { ...tab2, ...Object.fromEntries([...defects, ...violations].map(({ rid }) => [rid, Mark.fails])) },
    act: {
      res: { 1: !violations.length, 2: true, ...tests },
      crit: violations.map(finding),
      def: defects.map((hint) => ({ ...finding(hint), fixdays: String(hint.days) })),
      recomend: { txt: '' },
    },
    zmt: {},
  }
}

const controlCabinet = '7'
const timeToFix = 5 * 24 * 60 * 60 * 1000

function partialMarks(firm: Firm, id: number): Values {
  const replaced = listOf(firm.table(protocols).find(id)?.wparams)
  const { req } = listsOf(firm, Assessment.partial, 0, replaced)
  // `deftime` falls five days after `pdate`, so the 30th of March gives the 4th of April. A plain
  // date is parsed and written back in UTC, so no time zone shifts the day. Without a `pdate` it
  // is left out.
  const { pdate } = firm.table(lifts).find(id)!
  const isElectrical = replaced.includes(controlCabinet) || null
  return {
    tab2: Object.fromEntries(req.map((requirement) => [requirement.id, Mark.conforms])),
    act: {
      res: { 1: true, 2: true, 3: isElectrical, 4: isElectrical },
      crit: {},
      recomend: { 1: false, 2: true, txt: '' },
      ...(pdate && { deftime: new Date(Date.parse(pdate) + timeToFix).toISOString().slice(0, 10) }),
    },
  }
}
