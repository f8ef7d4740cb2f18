import { html, nothing } from 'lit-html'
import { contractPage, counterpartyPage } from '#app/system/customers/public.ts'
import { dropZone } from '#lib/form/attachments/drop-zone.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { type Card, recordPage } from '#lib/record/record-page.ts'
import { post } from '#lib/server/request.ts'
import { covers } from '#lib/session/session.ts'
import { fromDB } from '#lib/text/dates.ts'
import { phrase } from '#lib/text/phrase.ts'
import { addItem } from './add-lift.ts'
import { copyFrom } from './copy-lifts.ts'
import { handOver, uploadPath, workbookUpload } from './import/upload.ts'
import { lifts, liftsPath } from './lifts.ts'
import { importPage, type LiftRequest, requestsPath } from './request.ts'

type OpenRequest = LiftRequest & {
  /** Confirmed during this visit; id and date of the confirmation come with the next load. */
  isJustAgreed?: boolean
}

export default recordPage<OpenRequest>({
  path: `${requestsPath}/info`,
  missing: { title: 'Ошибка', text: 'Заявка не найдена' },
  name: 'Заявка',
  icon: 'far fa-file-lines',
  crumbs: [
    { a: '#/laboratory', n: 'Лаборатория' },
    { a: '#/laboratory/list', n: 'Заявки' },
  ],
  title: ({ id }) => `Заявка №${id}`,
  crumb: ({ id }) => `ID: ${id}`,
  description: ({ cid, cname, dsing, aid, aid_txt, phone }) =>
    html`Заказчик: <a href=${counterpartyPage(cid)}>${cname}</a> от ${fromDB(dsing)}<br />
      Договор: <a href=${contractPage(aid)}>${aid_txt}</a> ${phone ? nothing : noPhone}`,
  content: ({ id }, card) => card.embed(liftsOf(Number(id), card)),
})

const noPhone = html`<b class="text-danger ms-2">
  <i class="fas fa-triangle-exclamation" aria-hidden="true"></i> Не указан контактный номер заказчика!
</b>`

/** The request's lifts; a workbook dropped on them goes on to the import. */
function liftsOf(id: number, card: Card<OpenRequest>): Embeddable {
  const list = lifts.within({
    stateName: lifts.id,
    data: { zid: id },
    add: {
      label: 'Добавить лифт',
      hint: 'Добавить лифт',
      access: `${liftsPath}/add`,
      open: () => addItem(id),
    },
    buttons: [
      {
        name: 'Импортировать заявку из Excel',
        icon: 'fas fa-upload',
        access: uploadPath,
        href: importPage(id),
      },
      {
        name: 'Копировать из другой заявки',
        icon: 'far fa-clone',
        access: `${requestsPath}/clone`,
        action: () => copyFrom(id),
      },
    ],
    tools: { right: () => agreement(card) },
  })
  return {
    id: list.id,
    view: list.view,
    enter(visit, element) {
      list.enter(visit)
      const upload = workbookUpload(id, { taken: (workbook) => handOver(id, workbook) })
      const hint = 'Для импорта из Excel перенесите сюда файл'
      dropZone(element.querySelector<HTMLElement>('.list')!, { ...upload, hint }, visit)
    },
  }
}

const actionPath = `${requestsPath}/action`

function agreement(card: Card<OpenRequest>) {
  const { agid, agdat, isJustAgreed } = card.record ?? {}
  const isStored = Number(agid) > 0
  if (isStored || isJustAgreed)
    return html`<span class="badge text-bg-success p-2" role="status" title=${isStored ? phrase`ID: ${agid} от ${fromDB(agdat)}` : nothing}>
      <i class="fas fa-check-double" aria-hidden="true"></i> Согласовано
    </span>`
  return html`<button
    type="button"
    class="btn btn-sm btn-danger RagreeItm"
    title="Согласовать заявку"
    ?disabled=${!covers(actionPath)}
    @click=${({ currentTarget }: { currentTarget: HTMLButtonElement }) => agreeItm(card, currentTarget)}
  ><i class="fas fa-signature" aria-hidden="true"></i> Согласовать</button>`
}

async function agreeItm(card: Card<OpenRequest>, button: HTMLButtonElement): Promise<void> {
  const { visit, record } = card
  button.disabled = true
  const options = { isChange: true, needsOk: true }
  await post(actionPath, { id: record?.id, action: 'confirm' }, options).finally(() => {
    button.disabled = false
  })
  if (!visit.alive) return
  card.change({ isJustAgreed: true })
  lifts.drawTools()
}
