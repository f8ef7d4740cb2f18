/*
 * Opens the dialog for adding or editing an agreement to a contract. Which conditions it offers
 * depends on the kind of contract; other kinds get just the number, dates and text. In a new
 * agreement, a change of the start date fetches the conditions in force on that day and fills them
 * in around what the user has typed.
 */
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { holdForLookUp } from '#lib/form/sending/pending.ts'
import { post } from '#lib/server/request.ts'
import { liftCount, priceSection } from '../conditions.ts'
import { type Contract, contractsPath, Kind, priceFields } from '../contract.ts'

export const agreementsPath = `${contractsPath}/agreement`

/** What an agreement may change, by the kind of its contract. */
const conditions: Record<string, field.Parts> = {
  [Kind.assessment]: [liftCount, priceSection()],
  [Kind.maintenance]: [liftCount],
}

export const editAgreement = (contract: Contract, id: number, onSaved: () => unknown) =>
  openFor(
    {
      area: 'system/customers',
      id: 'FormDopContractEditor',
      title: { add: 'Новое доп.соглашение', edit: 'Редактирование доп.соглашения' },
      size: 'lg',
      path: agreementsPath,
      fields: [
        field.hidden('agree_id', contract.id),
        field.text('dnum', '№ Соглашения', { width: 3, required: true }),
        field.date('dsing', 'Дата подписания', { width: 3 }),
        field.date('dstart', 'Вступает в силу с', { width: 3 }),
        ...(conditions[contract.tp] ?? []),
        field.area('inform', 'Изменения', { rows: 3 }),
      ],
      // A stored agreement has conditions of its own, which a changed date must not overwrite.
      ready: (dialog) => dialog.isNew && followStart(dialog),
    },
    id,
    { onSaved },
  )

/** A new agreement starts from the conditions in force on its first day. What the user has typed himself stays. */
function followStart(dialog: Form): void {
  // Names of the fields the user has typed in; a name is never taken out again while the dialog is
  // open.
  const typed = new Set<string>()

  async function takeConditions(): Promise<void> {
    // Emptied before asking, so that a condition the reply doesn't mention isn't left over from
    // the date before.
    for (const name of ['quan', ...priceFields]) if (!typed.has(name)) dialog.set(name, '')
    const sd = dialog.text('dstart')
    const fields = { input: 'agpriceondat', aid: dialog.text('agree_id'), sd }
    const { h } = await post<{ h?: object }>(`${contractsPath}/helper`, fields)
    // The date may have changed while the request ran. The reply for the old date is then dropped,
    // as the newer change has started its own request.
    if (dialog.text('dstart') !== sd) return
    // Looks at `typed` again, since the user may have filled in a field during the wait.
    dialog.fill(Object.fromEntries(Object.entries(h ?? {}).filter(([name]) => !typed.has(name))))
  }

  // Input events bubble, so one listener on the dialog hears all its fields.
  dialog.visit.on(dialog.element, 'input', ({ target }) => typed.add((target as HTMLInputElement).name))
  dialog.on('dstart', () => holdForLookUp(dialog.element, takeConditions()))
}
