/*
 * Builds the panel that lists an employee's signature and stamp pictures and the dialog form that
 * adds, changes or deletes one. A click on a row or on the add button goes through `edit`, which
 * uses the stored file name to tell the two cases apart: an empty name means a new picture. After
 * a save or a confirmed deletion the panel's `reload` runs, so the list is read from the server
 * again.
 */
import { html, nothing } from 'lit-html'
import { confirmed } from '#lib/dialog/question.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { picture } from '#lib/form/fields/picture.ts'
import * as field from '#lib/form/fields.ts'
import { post } from '#lib/server/request.ts'
import { type ListPanel, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { users } from '../../employee.ts'

interface Sign {
  uid: number
  type: string
  /** The stored name, by which the server knows it. */
  file: string
  fname: string
  /** The picture's address. */
  img: string
}

const path = `${users}/signs`

const kinds = [
  { value: 'sign', label: 'подпись' },
  { value: 'stamp', label: 'штамп' },
]

/**
 * Gives undefined for a type that `kinds` does not have, which lets it serve as a row filter as
 * well as a source of labels.
 */
const kindOf = ({ type }: Sign) => kinds.find(({ value }) => value === type)

const rules = { smallest: { width: 631, height: 235 }, keepsPng: true }

const fields = [
  field.radios('type', 'Вид', kinds, { value: 'sign', inRow: true }),
  field.text('fname', 'Название'),
  field.hidden('file'),
  picture('img', '', {
    id: 'signImg',
    by: 'type',
    // The rules depend on the chosen kind: 'sign' adds a ratio of 2.68 and the guide, while
    // 'stamp' keeps just the smallest size and `keepsPng`.
    rules: (form) => (form.text('type') === 'sign' ? { ...rules, ratio: 268 / 100, guide: true } : rules),
    stored: ({ address }) => (address ? String(address) : undefined),
  }),
]

async function load(file: string): Promise<object> {
  // The picture comes back as `img` but is handed on as `address`, the key that the picture
  // field's `stored` reads. An answer without `ok` or `res` becomes an empty object.
  const { ok, res } = await post<{ ok?: boolean; res?: Sign }>(`${path}/info`, { file }, { readsOk: true })
  return ok && res ? { type: res.type, fname: res.fname, file: res.file, address: res.img } : {}
}

async function remove(file: string, ...afterwards: (() => void)[]): Promise<void> {
  const question = {
    title: 'Вы действительно хотите удалить файл?',
    text: 'После удаления файл будет невозможно восстановить',
    yes: 'Удалить',
    danger: true,
    no: 'Отмена',
  }
  // Without a confirmation nothing is posted and none of the `afterwards` callbacks run.
  if (!(await confirmed(question))) return
  await post(`${path}/delete`, { file })
  // Reached after the post has succeeded; a rejected one skips these callbacks, so the form is not
  // closed by a deletion that failed.
  for (const act of afterwards) act()
}

/** A stored picture has no id, so its form opens like a new one that loads and posts elsewhere. */
const edit = (uid: number, file: string, reload: () => void) =>
  openFor(
    {
      area: users,
      id: 'FormEditSignFile',
      title: file ? 'Редактирование файла' : 'Новая подпись или штамп',
      size: 'lg',
      add: file ? `${path}/edit` : `${path}/add`,
      submit: file ? 'Сохранить' : 'Добавить',
      missing: 'Файл не найден',
      fields,
      // The delete button needs a stored file, so the form for a new picture goes without it.
      // `close` runs before `reload`.
      buttons: ({ close }) =>
        html`${file ? html`<button type="button" class="btn btn-danger me-auto" @click=${() => remove(file, close, reload)}>Удалить</button>` : nothing}`,
    },
    0,
    { locked: { uid }, loads: file ? () => load(file) : undefined, onSaved: reload },
  )

export function signs(uid: number): ListPanel {
  const panel: ListPanel = listPanel<Sign>({
    id: 'SignsList',
    title: 'Подписи и штампы',
    icon: 'fas fa-signature',
    path: `${path}/list`,
    data: () => ({ id: uid }),
    // Takes `res` as an array or as a keyed object, and a missing one as no rows. Rows of a type
    // other than 'sign' or 'stamp' are dropped.
    rows: ({ res }) => Object.values(res ?? []).filter(kindOf),
    columns: [
      { cell: (sign) => html`${kindOf(sign)?.label} <span class="text-secondary">${sign.fname}</span>` },
      { cell: ({ img }) => html`<img class="profile-sign" src=${img} alt="" />`, align: 'end' },
    ],
    // `panel` is still unassigned while these options are built, so `reload` has to be read inside
    // the callback.
    open: ({ file }) => edit(uid, file, panel.reload),
    add: {
      hint: 'Добавить подпись или штамп',
      access: `${path}/add`,
      open: () => edit(uid, '', panel.reload),
    },
    empty: 'Изображений нет',
    quiet: true,
  })
  return panel
}
