/*
 * Builds the page of one complaint: its text, the prepared answer, the facts and the actions its
 * state allows. The answer dialog, the e-mail dialog and the changes of state all end in a reload
 * of the page, so what is shown comes from the server again. On the full desk an open complaint
 * without an answer brings up the answer dialog by itself, both when the page opens and after a
 * return to work.
 */
import './complaints.css'
import { html, nothing } from 'lit-html'
import { askAndSend } from '#lib/form/ask.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { panel } from '#lib/page/panel.ts'
import { type RecordPage, recordPage } from '#lib/record/record-page.ts'
import type { Fields } from '#lib/server/fields.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post } from '#lib/server/request.ts'
import { isAdministrator } from '#lib/session/session.ts'
import { fromDB } from '#lib/text/dates.ts'
import { icon } from '#lib/text/icon.ts'
import { phrase } from '#lib/text/phrase.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import { answerDialog } from './answer/dialog.ts'
import { complaintFacts, phoneAfter } from './card-facts.ts'
import { type Complaint, type ComplaintDesk, ComplaintType, complaintsPath, formsArea } from './complaint.ts'

const button = (look: string, picture: string, name: string, act: () => unknown) =>
  html`<button type="button" class="btn ${look}" @click=${act}>${icon(picture)} ${name}</button>`

export function complaintCard(desk: ComplaintDesk): RecordPage<Complaint> {
  // `page` is declared further down; it may be used here only because the callback runs after a
  // save, when the page exists.
  const answer = answerDialog(desk, () => page.reload())

  const email = dialogForm({
    area: formsArea(desk),
    id: 'FormComplaintSend',
    title: 'Отправить ответ по почте:',
    edit: complaintsPath(desk, 'sendAnswer'),
    fields: [html`Кому: <b>Заявителю</b>`, field.email('email', 'На Email:', { focus: true })],
    cancel: 'Отмена',
    submit: 'Отправить',
    saved: { after: () => page.reload() },
  })

  // Passes over a complaint that already has an answer or is closed, so reopening the page doesn't
  // bring the dialog up again. A certificate takes the longer way, with its stock opening and the
  // measures.
  function offerAnswer(complaint?: Complaint): void {
    if (!complaint || !desk.isFull || complaint.info.answer || complaint.info.enddat) return
    if (Number(complaint.info.typecomplaint) === ComplaintType.certificate) answer.openCertificate(complaint)
    else answer.open(complaint)
  }

  /** Returns whether the user has agreed and the server has made the change. */
  async function changeState(title: string, no: string, change: Fields): Promise<boolean> {
    // Closing and returning share the address of the answer; the flags in `change` tell the server
    // which is meant.
    const send = () => post(complaintsPath(desk, 'answer'), change, { isChange: true })
    if (!(await askAndSend({ icon: 'question', title, yes: 'Да', no, send }))) return false
    // The reload is awaited before true is returned, because `returnToWork` then reads the fresh
    // record.
    await page.reload()
    return true
  }

  const finish = (id: number) =>
    changeState('Жалоба полностью отработана?', 'Нет', { id, closeComplaint: true })

  // Must take `page.record` and not the complaint drawn earlier: the old one still has its closing
  // date, and `offerAnswer` would turn it down.
  async function returnToWork(id: number): Promise<void> {
    if (await changeState('Вернуть в работу?', 'Отмена', { id, back: true })) offerAnswer(page.record)
  }

  // An open complaint can be answered or closed. A closed one has at most the return to work, for
  // administrators of the full desk; for others the result is false.
  function actions(complaint: Complaint) {
    const { id, info } = complaint
    if (!info.enddat)
      return [
        button('btn-primary', 'fas fa-pen', 'Подготовить ответ', () => answer.open(complaint)),
        button('btn-secondary', 'fas fa-check', 'Готово', () => finish(id)),
      ]
    const mayReturn = desk.isFull && isAdministrator()
    return (
      mayReturn && button('btn-secondary', 'fas fa-rotate-left', 'Вернуть в работу', () => returnToWork(id))
    )
  }

  function answerPanel({ id, info, address, from }: Complaint) {
    // The buttons follow the state of the complaint: green when it is closed, red while it is
    // open.
    const look = `btn-sm btn-outline-${info.enddat ? 'success' : 'danger'}`
    const file = (name: string, type: string) => ({
      name,
      // The file is named after the number and the address, as in "15 - " and the name of the
      // house; missing parts leave blanks. The `type` tells the server which format to make.
      action: () =>
        download(withQuery(complaintsPath(desk, 'download'), { id, type }), {
          name: `${info.num ?? ''} - ${address?.name ?? ''}`,
        }),
    })
    // Shown in place of an empty `answercut`. That short text is put in as plain text, whereas the
    // full `answer` is markup and isn't drawn on this page.
    const noAnswer = html`<span class="text-secondary">Ответ еще не подготовлен</span>`
    // The complainant's address is only a preset, which the user can change before sending.
    const send = () => email.open(id, { presets: { email: from?.email } })
    return panel(
      { title: 'Подготовленный текст ответа:' },
      html`<p class="complaint-text complaint-answer ${info.enddat ? 'is-closed' : ''}">${info.answercut || noAnswer}</p>
        <div class="answer-tools m-0">
          ${menuButton({ label: 'Скачать', icon: 'fas fa-download', look }, [file('Word', 'DOCX'), file('PDF', 'PDF'), 'separator', file('PDF с подписью', 'signPDF')])}
          ${button(look, 'fas fa-envelope', 'Ответить по email', send)}
        </div>`,
    )
  }

  // `opened` gets the record and offers the answer; `actions` and `content` build their parts from
  // the record they are given, so neither keeps a state of its own.
  const page: RecordPage<Complaint> = recordPage<Complaint>({
    path: complaintsPath(desk, 'info'),
    missing: { text: 'Жалоба не найдена', goTo: `#/${formsArea(desk)}` },
    name: 'Жалобы',
    icon: 'far fa-angry',
    crumbs: [
      { a: `#/${desk.name}`, n: desk.title },
      { a: `#/${formsArea(desk)}`, n: 'Жалобы' },
    ],
    title: ({ info }) => phrase`Жалоба №${info.num} от ${fromDB(info.begindat)}`,
    crumb: () => 'Жалоба',
    description: ({ address }) => `Адрес: ${address?.name ?? ''}`,
    status: ({ info: { enddat } }) =>
      enddat
        ? { label: `Жалоба закрыта: ${fromDB(enddat)}`, icon: 'fas fa-check', color: 'text-success' }
        : { label: 'Жалоба не закрыта', icon: 'fas fa-circle-exclamation', color: 'text-danger' },
    actions,
    content: (complaint) => html`<div class="complaint">
      <div>${textPanel(complaint)}${answerPanel(complaint)}</div>
      ${complaintFacts(desk, complaint)}
    </div>`,
    opened: offerAnswer,
  })
  return page
}

/**
 * An empty complaint shows a dash, and the phone goes into the title only when there is one.
 */
const textPanel = ({ from, info }: Complaint) =>
  panel(
    {
      title: html`От ${from?.name} ${from?.phone ? html`<small>${phoneAfter('тел: ', from.phone)}</small>` : nothing}`,
    },
    html`<div class="text-secondary">Содержание жалобы:</div>
      <p class="complaint-text m-0">${info.complaint || '–'}</p>`,
  )
