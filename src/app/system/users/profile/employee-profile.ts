import { instrumentDialogs } from '#app/laboratory/instruments/public.ts'
import { columns } from '#lib/page/panel.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { post } from '#lib/server/request.ts'
import { enterAs } from '#lib/session/another-user.ts'
import { type SignInReply, session } from '#lib/session/session.ts'
import { protectedStore } from '#lib/session/store.ts'
import { formatName } from '#lib/text/names.ts'
import type { Visit } from '#lib/visit.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import { type Employee, staffCrumb, users } from '../employee.ts'
import { showHistory } from './dialogs/history.ts'
import { showSessions } from './dialogs/sessions.ts'
import { showTrack } from './dialogs/track.ts'
import { counters } from './panels/counters.ts'
import { documents } from './panels/documents.ts'
import { experience } from './panels/experience.ts'
import { measverif } from './panels/instruments.ts'
import { signs } from './panels/signs.ts'
import { contacts, editLinks, profile } from './profile.ts'

const loginAs = async (id: number, visit: Visit) =>
  enterAs(await visit.latest('loginAs', post<SignInReply>(`${users}/loginas`, { id })))

const moreActions = (id: number, visit: Visit) =>
  menuButton({ label: 'Действия' }, [
    {
      name: 'Выдать средства измерения',
      icon: 'fas fa-ruler-combined',
      access: 'laboratory/measuring/place/add',
      action: () => instrumentDialogs.handOver(id, measverif(id).reload),
    },
    {
      name: 'История действий',
      icon: 'fas fa-clock-rotate-left',
      access: `${users}/lastAction`,
      action: () => showHistory(id),
    },
    { name: 'Перемещения', icon: 'fas fa-route', access: `${users}/getGeo`, action: () => showTrack(id) },
    { name: 'Сеансы', icon: 'fas fa-laptop', action: () => showSessions(id) },
    'separator',
    {
      name: 'Войти как сотрудник',
      icon: 'fas fa-user-secret',
      access: `${users}/loginas`,
      // There is room for one way back only.
      disabled: Number(id) === Number(session.user.id) || Boolean(protectedStore.get('erm_admin_id')),
      action: () => loginAs(id, visit),
    },
  ])

export default recordPage<Employee>({
  ...profile,
  name: 'Сотрудник',
  crumbs: [staffCrumb],
  crumb: formatName,
  actions: (employee, { visit }) => [moreActions(employee.id, visit), ...editLinks(employee)],
  content: (employee, { embed }) => [
    embed(counters(employee.id)),
    columns(
      [contacts(employee), embed(measverif(employee.id))],
      [embed(documents(employee.id)), embed(experience(employee.id)), embed(signs(employee.id))],
    ),
  ],
})
