import { html, nothing, render } from 'lit-html'
import '../../../assets/styles/facts.css'
import '../../../assets/styles/letter.css'
import '../../../assets/styles/panel.css'
import { data, settingsTaken } from '../../../lib/data/settings.ts'
import { AttachmentList } from '../../../lib/form/attachments/attachment-list.ts'
import type { StoredFile } from '../../../lib/form/attachments/files.ts'
import { ChangeTitle, goBack } from '../../../lib/page/header.ts'
import type { Page } from '../../../lib/page/page.ts'
import { post, RequestFailure, type Row } from '../../../lib/server/request.ts'
import { fromDB } from '../../../lib/text/dates.ts'
import type { Visit } from '../../../lib/visit.ts'
import { type Direction, responsibleFor } from './directions.ts'

interface Letter extends Row {
  num: string
  cinfo: string
  /** The firm's own organisation. */
  ztp: number
  comments: string
  ufiles?: StoredFile[]
}

const index = '#/registers/correspondence'

/** A letter as it was registered; it is read here, not changed. */
export const letterPage = (direction: Direction): Page => ({
  title: 'Письмо',
  icon: 'fas fa-envelope-open-text',
  description: direction.about,
  crumbs: [{ a: index, n: 'Корреспонденция' }],
  view: () => html`<div class="letter">
    <section class="panel"><dl class="panel-content facts" id="CorInfo"></dl></section>
    <section class="panel"><div class="panel-content"><div class="letter-files"></div></div></section>
  </div>`,
  async enter(visit, page) {
    const letter = await letterOf(direction, visit)
    const day = fromDB(String(letter[direction.day.field] ?? ''))
    const draw = () => render(info(letter, direction, day), page.querySelector<HTMLElement>('#CorInfo')!)
    draw()
    settingsTaken.on(draw, visit)
    ChangeTitle({ t: `Письмо ${letter.num} от ${day}`, a: direction.name }, visit)
    const files = page.querySelector<HTMLElement>('.letter-files')!
    const attachments = new AttachmentList(files, {
      download: `${direction.path}/download`,
      isReadOnly: true,
    })
    attachments.show(letter.ufiles ?? [], letter.id)
  },
})

const sessionEnded = [401, 419]

/** The letter of the address; without one the user is told and led back. */
async function letterOf({ path }: Direction, visit: Visit): Promise<Letter> {
  try {
    const { res } = await post<{ res?: Letter }>(`${path}/info`, { id: visit.params.id }, { visit })
    if (!res) throw new RequestFailure(200, '')
    return res
  } catch (failure) {
    if (!(failure instanceof RequestFailure && sessionEnded.includes(failure.status))) goBack(index)
    throw failure
  }
}

function info(letter: Letter, { day, party, own }: Direction, date: string) {
  const { orgs } = data.sets
  const line = (name: string, label: string, value: unknown) => html`<dt>${label}</dt>
    <dd cn=${name}>${value || '–'}</dd>`
  return html`${line('num', 'Рег №', letter.num)} ${line(day.field, day.label, date)}
    ${line(party.field, party.label, letter[party.field])}
    ${orgs ? line('ztp_info', own, orgs[letter.ztp]) : nothing}
    ${line('whoresponsible', 'Ответственный', responsibleFor(letter))}
    ${line('cinfo', 'Краткое содержание', letter.cinfo)} ${line('comments', 'Комментарий', letter.comments)}`
}
