import { html } from 'lit-html'
import { ownRobot } from '#lib/data/settings.ts'
import { tell } from '#lib/dialog/question.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { commands } from '#lib/server/push/push.ts'
import { post, quietly } from '#lib/server/request.ts'
import { keep, session } from '#lib/session/session.ts'
import { users } from '../../employee.ts'

const path = `${users}/telegram`

const isLink = (address: string) => /^(https?:|tg:|\/)/i.test(address)

const form = dialogForm({
  area: users,
  id: 'FormEditTelegram',
  title: 'Привязка Telegram',
  icon: 'fab fa-telegram',
  add: path,
  submit: 'Сохранить',
  view: () => html`<p>
    Откройте робота <a id="TgRobotHref" class="text-decoration-underline" target="_blank" rel="noopener">${ownRobot()}</a> и нажмите «Старт»: привязка
    завершится сама. Или введите свой Telegram ID.
  </p>`,
  fields: [field.text('tgid', 'Telegram ID')],
})

function remember(telegaid: unknown, reloadProfile: () => unknown): void {
  if (telegaid) keep('user', { ...session.user, telegaid })
  reloadProfile()
}

export async function bindTelegram(reloadProfile: () => unknown): Promise<void> {
  const dialog = await form.open(0, { onSaved: ({ tgid }) => remember(tgid, reloadProfile) })
  // The user may finish in the messenger long after the dialog was closed.
  commands.addTelegram = ({ tgID }) => {
    if (!tgID) return
    if (dialog.visit.alive) dialog.close()
    remember(tgID, reloadProfile)
    tell('success', 'Готово', 'Telegram успешно привязан')
  }
  const asked = post<{ link?: string; tgid?: string }>(
    path,
    { action: 'info', getlink: true },
    { visit: dialog.visit },
  )
  const { link, tgid } = (await quietly(asked)) ?? {}
  if (link && isLink(link)) dialog.element.querySelector('#TgRobotHref')?.setAttribute('href', link)
  if (tgid && !dialog.text('tgid')) dialog.set('tgid', tgid)
}
