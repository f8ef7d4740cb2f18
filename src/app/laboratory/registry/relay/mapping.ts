/*
 * Opens three dialogs over the registry's data, which FSASync delivers: one binds staff, one binds
 * instruments and one imports instruments. The dialogs get readers instead of lists, so loading
 * happens inside them, and a reader that yields undefined is handled there like an empty list. An
 * import goes card by card: the card is fetched from the registry, posted to our server, and its
 * result is reported both to the dialog's view and to the run that counts it.
 */
import { html } from 'lit-html'
import { toast } from '#lib/dialog/notice.ts'
import { tell } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import type { FieldValue } from '#lib/server/fields.ts'
import { isSessionEnd, post, RequestFailure } from '#lib/server/request.ts'
import { type ImportView, importInstruments } from '../shared/import.ts'
import { mapInstruments, mapStaff } from '../shared/mapping.ts'
import type { RegistryEmployee, RegistryInstrument } from '../shared/records.ts'
import { closeWithError } from '../shared/registry-dialog.ts'
import { FSASync } from './connection/client.ts'
import { tryLater } from './connection/failure.ts'
import { ItemFailure, reasonOf, relayRuns, runThrough, serverPath, tellOutcome } from './run.ts'

const laboratoryId = async () => (await FSASync.laboratory.labInfo()).id

/**
 * Any reply that isn't an array becomes undefined, while a rejected request still reaches the
 * caller.
 */
async function readList<T>(url: string, data = {}): Promise<T[] | undefined> {
  const list = await FSASync.send<T[]>({ type: 'get', url, data })
  return Array.isArray(list) ? list : undefined
}

const employees = async () =>
  readList<RegistryEmployee>('development/api/employees/protocol/get', { id: await laboratoryId() })

const instruments = async () =>
  readList<RegistryInstrument>(`development/api/equipments/protocol/${await laboratoryId()}`)

const ErrModal = (dialog: Dialog, text: string) => closeWithError(dialog, 'Ошибка', text)

/** Shows why a dialog has closed itself: its data failed to load. */
const opening = (open: () => Promise<void>) => () =>
  open().catch((failure) => {
    // Only a RequestFailure that leaves the session running is told here; everything else is
    // rethrown to whoever called the opener.
    if (!(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
    tell('error', 'Ошибка', tryLater)
  })

export const UsersList = opening(() => mapStaff({ employees, refuse: ErrModal }))

export const SIList = opening(() => mapInstruments(instruments))

/**
 * SIGoImpStart is declared further down, so it may be read only inside this callback, which runs
 * after the module has been evaluated.
 */
export const SIImpList = opening(() =>
  importInstruments({ instruments, start: SIGoImpStart, refuse: ErrModal }),
)

/**
 * Made once for the module, so the guard spans dialogs: an import begun in an earlier dialog also
 * blocks one from a new dialog.
 */
const alone = relayRuns(() => toast('info', 'Дождитесь окончания начатого импорта'))

const SIGoImpStart = (list: RegistryInstrument[], view: ImportView) =>
  alone(async (signedIn) => {
    const outcome = await runThrough(signedIn, {
      items: list,
      // With id 7, no name and factory number 15 this gives "ID 7 (15)".
      name: ({ id, equipment_name, factory_number }) =>
        `${equipment_name || `ID ${id}`}${factory_number ? ` (${factory_number})` : ''}`,
      // With 10 items and 3 handled it shows 7.
      progress: (handled) =>
        view.progress(html`<p class="mb-1">Осталось импортировать</p><h3>${list.length - handled}</h3>`),
      async each({ id }) {
        try {
          await importCard(id)
          view.imported(id)
        } catch (failure) {
          view.failed(id, reasonOf(failure))
          // The row is marked first, then the failure goes on to runThrough, which counts an item
          // as done unless this throws.
          throw failure
        }
      },
    })
    const finished = 'Импорт завершен'
    // After failures the progress is cleared, so the table with its marks and the buttons come
    // back for another try.
    view.progress(outcome.failures.size ? undefined : html`<h3 class="text-success">${finished}</h3>`)
    tellOutcome(outcome, { success: ['Готово', finished], counted: 'Импортировано СИ: ' })
  })

type CardTab = { content?: { table?: FieldValue } }

interface Card {
  data?: {
    details?: {
      head?: { content?: { title?: string } }
      tabs?: { generalInfo?: CardTab; documents?: CardTab }
    }
  }
}

async function importCard(id: RegistryInstrument['id']): Promise<void> {
  const card = await FSASync.send<Card>({ type: 'get', url: `development/equipments/details/${id}` })
  const { head, tabs } = card?.data?.details ?? {}
  const data = tabs?.generalInfo?.content?.table
  if (!data) throw new ItemFailure('во ФГИС нет карточки этого СИ')
  const verif = tabs?.documents?.content?.table
  const instrument = { id, alid: await laboratoryId(), data, title: head?.content?.title ?? '' }
  // A missing documents table leaves verif out of the request altogether, while a missing title is
  // sent as an empty string.
  await post(`${serverPath}/importsi`, { ...instrument, ...(verif && { verif }) }, { isChange: true })
}
