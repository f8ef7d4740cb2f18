/*
 * Serves the steps of making a signed scan, chosen by action on one path. An upload through new
 * returns a sid, which preview uses to show pages; getInsert draws signatures and seals, and gen
 * stamps the pages and keeps the result for download. The sid links these steps, and gen must come
 * before download, because it writes the note that download reads. Long steps answer at once and
 * send their progress as reports of a job.
 */
import {
  defineModule,
  escaped,
  matching,
  numberOf,
  pdfOfPages,
  Refusal,
  recordOf,
  selectList,
  stamped,
  storedFile,
  takes,
  textOf,
} from '#server/authoring.ts'
import { presentStaff } from '../staff/users.ts'
import { byAction, keepUpload, page, pagePicture, pagesIn, svgAddress } from './documents.ts'

const report = (sid: string, action: string, fields: object = {}) => ({
  cmd: 'eScan',
  action,
  sid,
  ...fields,
})

/**
 * Both gen and download build the note's name here; if they differed, the result could not be
 * found.
 */
const resultNote = (sid: string) => `scan of ${sid}`

const prepare = takes([], (call) => {
  const { sid, name } = keepUpload(call, ['.pdf', '.doc', '.docx'])
  const pages = pagesIn(storedFile(call.firm, sid))
  // Here wh is pixels per millimetre, 840 / 210 = 4.
  const param = { mw: page.mw, mh: page.mh, wh: page.mw / page.width }
  // A two-page file gives four reports: the status with the count, one loadPage for each page, and
  // wasPreliminary last.
  return call.job({
    reply: () => ({ sid, name }),
    reports: () => [
      report(sid, 'preliminaryStatus', {
        title: 'Готовим страницы',
        mess: `Страниц: ${pages.length}`,
        count: pages.length,
      }),
      ...pages.map((_, index) => report(sid, 'loadPage', { page: index + 1, param })),
      report(sid, 'wasPreliminary'),
    ],
    pace: 150,
    early: 1,
  })
})

const ink = 'fill="none" stroke="#23408e" stroke-width="3"'
const stroke = `<path d="M10 70 C40 0 50 110 80 50 S120 90 150 40" ${ink}/>`
const seal = (title: string) =>
  `<circle cx="80" cy="80" r="74" ${ink}/><text x="80" y="84" text-anchor="middle" font-size="11" fill="#23408e">${escaped(title)}</text>`

/**
 * The type decides the drawing: sign gives a stroke 100 high, stamp a seal with the organisation's
 * name, and any other type both, with the name of a user. The two larger forms are 160 high to
 * hold the seal.
 */
const getInsert = takes(['type', 'val', 'rz'], ({ fields, firm }) => {
  const type = textOf(fields.type)
  const title = firm.captionOf(type === 'stamp' ? 'system/sys/orgs' : 'system/users', numberOf(fields.val))
  // An id without a caption is refused, since there would be no name to draw.
  if (!title) throw new Refusal(200, { title: 'Нечего вставить', mess: 'Выберите сотрудника' })
  const size = { width: 160, height: type === 'sign' ? 100 : 160 }
  const drawing = `${type === 'stamp' ? '' : stroke}${type === 'sign' ? '' : seal(title)}`
  return {
    type,
    title,
    name: `${type}-${textOf(fields.val)}`,
    ...size,
    data: svgAddress(size.width, size.height, drawing),
  }
})

/** The result names what was placed on each page; the look of a scan is the real server's work. */
const gen = takes(['data'], ({ fields, firm, job }) => {
  const data = recordOf(fields.data)
  const sid = textOf(data.sid)
  // Reads data.pages[number].box and takes the text of each box. The keys of pages count from 1,
  // which is why the index below is raised by one.
  const placedOn = (number: number) =>
    Object.values(recordOf(recordOf(recordOf(data.pages)[number]).box)).map((box) =>
      textOf(recordOf(box).text),
    )
  const pages = pagesIn(storedFile(firm, sid)).map((page, index) => stamped(page, placedOn(index + 1)))
  // The stamped copy is kept as a new file and the note under the sid points to it, so the upload
  // keeps its own sid.
  firm.writeNote(resultNote(sid), firm.files.keep('scan.pdf', pdfOfPages(pages)))
  return job({
    reply: () => ({ sid }),
    reports: () => [
      report(sid, 'prepare', { title: 'Формируем скан', mess: 'Накладываем подписи' }),
      report(sid, 'prepare', { finish: true }),
    ],
  })
})

export default defineModule({
  everybodyMay: 'all',
  handlers: {
    'system/eScan/eScan': byAction({
      new: prepare,
      preview: takes(['sid', 'page', 'w', 'h'], ({ fields, firm }) => ({
        page: numberOf(fields.page),
        data: pagePicture(storedFile(firm, textOf(fields.sid)), numberOf(fields.page)),
      })),
      hint: takes(['q', 'page', 'lim', 'd'], ({ fields, firm }) =>
        selectList(matching(presentStaff, {}, textOf(fields.q), firm), fields),
      ),
      getInsert,
      gen,
      download: takes(['sid'], ({ fields, firm }) =>
        storedFile(firm, String(firm.note(resultNote(textOf(fields.sid))))),
      ),
    }),
  },
})
