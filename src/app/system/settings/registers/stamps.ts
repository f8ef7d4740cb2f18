/*
 * Shows an organisation's stamps as tiles inside its form, with a button to add one and a button
 * on each to delete it. The first tiles come from the record that fills the form; after an
 * addition or deletion the list is fetched anew. Whatever the state, it is rendered into the one
 * element that draw leaves empty.
 */
import { html, render } from 'lit-html'
import { askAndSend } from '#lib/form/ask.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import type { Part } from '#lib/form/fields/part.ts'
import { picture } from '#lib/form/fields/picture.ts'
import { failedState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'

const path = 'system/sys/orgs/stamp'

interface Stamp {
  /** Address of the picture. */
  img: string
  /** File name, and the stamp's key. */
  name: string
}

/**
 * Has a path for adding but none for editing: a stamp is replaced by deleting it and adding
 * another.
 */
const stampForm = dialogForm({
  area: 'system/settings',
  id: 'FormEditStampFile',
  title: 'Новый оттиск',
  icon: 'fas fa-plus',
  container: 'MDWindow',
  add: `${path}/add`,
  fields: [
    picture('stamp', '', {
      id: 'signImg',
      rules: { smallest: { width: 450, height: 450 }, ratio: 1 },
      hint: 'Квадратное изображение, не меньше 450 × 450 точек',
    }),
  ],
})

/** The stamps of the organisation in the form; they are added and removed at once. */
export const stamps: Part = {
  draw: () => html`<div class="col-12 stampList"></div>`,
  // recordId is the organisation's id, and each request below sends it as cid.
  start({ element, visit }, { recordId: cid }) {
    const place = element.querySelector<HTMLElement>('.stampList')!
    // Opens the dialog for a new stamp with cid locked to this organisation; reload then shows the
    // saved stamp.
    const add = () => stampForm.open(0, { locked: { cid }, onSaved: reload })

    const tile = ({ img, name }: Stamp) => html`<div class="stamp-tile">
      <img src=${img} alt=${name} />
      <button type="button" class="btn btn-sm btn-danger" title="Удалить" @click=${() => remove(name)}>Удалить</button>
    </div>`

    // Object.values takes an array as well as an object keyed by anything, and missing stamps
    // leave just the add button.
    function show({ stamps }: { stamps?: Stamp[] }): void {
      render(
        html`${Object.values(stamps ?? []).map(tile)}
          <button type="button" class="stamp-tile" title="Добавить штамп" aria-label="Добавить штамп" @click=${add}>
            <i class="fas fa-plus fa-2x" aria-hidden="true"></i>
          </button>`,
        place,
      )
    }

    async function reload(): Promise<void> {
      render('загрузка...', place)
      try {
        show(await visit.latest('stamps', post(`${path}/list`, { cid })))
      } catch (failure) {
        // Takes the place of the loading text and is given reload, so that loading can be tried
        // again.
        render(failedState('Не удалось загрузить оттиски', reload), place)
        // Thrown on after the failed state is drawn, so the caller also learns of the failure.
        throw failure
      }
    }

    async function remove(file: string): Promise<void> {
      const removed = await askAndSend({
        icon: 'question',
        title: 'Удалить оттиск?',
        yes: 'Да, удалить!',
        danger: true,
        // The file name is the stamp's key, so cid and name together tell the server which one to
        // delete.
        send: () => post(`${path}/delete`, { cid, file }),
      })
      // Fetches the list again only after a deletion that went through; otherwise the tiles stay
      // as they are.
      if (removed) await reload()
    }

    // A fill without an id isn't a whole record and leaves the tiles alone. A record without
    // stamps falls back to the empty list and shows the add button.
    visit.on(element, 'filled', ({ detail }) => 'id' in detail && show({ stamps: [], ...detail }))
  },
}
