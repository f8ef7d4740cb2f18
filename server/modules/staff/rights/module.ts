import {
  type Call,
  defineModule,
  isTicked,
  numberOf,
  Refusal,
  rightsOf,
  takes,
  textOf,
} from '#server/authoring.ts'
import { grant, type Holder, storedRights } from '#server/engine/rights.ts'
import { departments } from '../departments.ts'
import { users, userWith } from '../users.ts'
import { catalogue } from './catalogue.ts'

const access = takes(['t', 'to', 'id', 'method', 'access', 'rx'], (call) => {
  const { fields, firm } = call
  const holder: Holder = { to: textOf(fields.to).toLowerCase() === 'd' ? 'd' : 'u', id: numberOf(fields.id) }
  const user = describe(holder, call)
  if (fields.t !== 'save') return { user, ...storedRights(firm, holder) }
  const method = textOf(fields.method)
  const rights = grant(firm, holder, { method, access: numberOf(fields.access), rx: textOf(fields.rx) })
  const concerned = holder.to === 'u' ? [holder] : firm.table(users).pointingAt('department', holder.id)
  for (const { id } of concerned) announce(method, id, call)
  return rights
})

function describe({ to, id }: Holder, { firm }: Pick<Call, 'firm'>) {
  if (to === 'u') {
    const { fname, name, oname, funct, adm } = userWith(firm, id)
    return { id, fname, name, oname, funct, adm }
  }
  const department = firm.table(departments).find(id)
  if (!department) throw new Refusal(404, { title: 'Отдел не найден' })
  return { id, name: department.name }
}

/** When a path is removed, the client also drops the paths below it, so the remaining ones are pushed again. */
function announce(changed: string, uid: number, { firm, push }: Pick<Call, 'firm' | 'push'>): void {
  const { access, rx } = rightsOf(firm, uid)
  const tell = (data: object) => push({ cmd: 'sys_user_access', data }, uid)
  if (!(changed in access)) tell({ action: 'remove', method: changed })
  for (const method of Object.keys(access))
    if (method === changed || method.startsWith(`${changed}/`))
      tell({ action: 'add', method, access: access[method], rx: rx[method] ?? [] })
}

const fullAccess = takes(['id', 'set'], ({ fields, firm, uid }) => {
  const { id } = userWith(firm, fields.id)
  if (id === uid) throw new Refusal(400, { title: 'Ошибка', mess: 'Свой полный доступ изменить нельзя' })
  firm.table(users).change(id, { adm: Number(isTicked(fields.set)) })
  return { ok: true }
})

export default defineModule({
  handlers: {
    'system/users/access': access,
    'system/users/accesslist': ({ firm }) => catalogue(firm),
    'system/users/admin': fullAccess,
  },
})
