import {
  entity,
  type Firm,
  keepCropped,
  numberOf,
  Refusal,
  reference,
  type Sent,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { userWith } from '../users.ts'

const path = 'system/users/signs'

/** An employee's signatures and stamps; screens know each by its file. */
export const signs = entity({
  path,
  actions: {},
  fields: { uid: reference('system/users'), type: text(), file: text(), fname: text() },
})

const signIn = (firm: Firm, file: Sent | undefined) =>
  [...firm.table(signs)].find((sign) => sign.file === textOf(file))

function stored(firm: Firm, file: Sent | undefined) {
  const sign = signIn(firm, file)
  if (!sign) throw new Refusal(404, { title: 'Файл не найден' })
  return sign
}

const shown = <Sign extends { id: number; file: string }>({ id: _id, ...sign }: Sign) => ({
  ...sign,
  img: `/images/users/0_${sign.file}`,
})

export const signHandlers = {
  [`${path}/list`]: takes(['id'], ({ fields, firm }) => ({
    res: firm.table(signs).pointingAt('uid', numberOf(fields.id)).map(shown),
  })),
  [`${path}/info`]: takes(['file'], ({ fields, firm }) => {
    const sign = signIn(firm, fields.file)
    return sign ? { ok: true, res: shown(sign) } : {}
  }),
  [`${path}/add`]: takes(['uid', 'type', 'fname', 'file', 'img'], ({ fields, firm }) => {
    const file = keepCropped(firm, fields.img)
    if (!file) throw new Refusal(400, { title: 'Ошибка', mess: 'Выберите изображение' })
    const { id: uid } = userWith(firm, fields.uid)
    firm.table(signs).add({ uid, file, type: textOf(fields.type), fname: textOf(fields.fname) })
    return { ok: true }
  }),
  [`${path}/edit`]: takes(['uid', 'type', 'fname', 'file', 'img'], ({ fields, firm }) => {
    const before = stored(firm, fields.file)
    const file = keepCropped(firm, fields.img) ?? before.file
    firm.table(signs).change(before.id, { file, type: textOf(fields.type), fname: textOf(fields.fname) })
    return { ok: true }
  }),
  [`${path}/delete`]: takes(['file'], ({ fields, firm }) => {
    firm.table(signs).remove(stored(firm, fields.file).id)
    return { ok: true }
  }),
}
