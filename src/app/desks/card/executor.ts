/*
 * Keeps the contacts and the absence note beside the mechanic field in step with the mechanic
 * chosen there. Three sources feed the same two places: the card's reply at the start, the entry
 * picked in the select, and a request to the helper when the field changes. They describe an
 * absence in different shapes, so each is turned into a note of its own before `show` draws it.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import type { Form } from '#lib/form/form.ts'
import { post } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { type ServerEntry, serverSelect } from '#lib/widgets/select/server-select.ts'
import { drawIn, textButton } from '../look.ts'
import { chosenLabel } from '../place/fields.ts'
import { otherMechanic } from './fields.ts'
import { contactLines, type PersonActions } from './people.ts'
import type { CardReply, Contacts, Person } from './reply.ts'

interface StaffContacts extends Person {
  /** Away until `bend`; `zid` is the substitute. */
  vocation?: { bend?: string; zid?: number; zid_txt?: string; comment?: string }
}

const absent = 'Отсутствует по '

/** Shows the contacts and the absence of the mechanic who is chosen on the card. */
export function followExecutor(
  form: Form,
  helper: string,
  { doing, vocation }: CardReply,
  actions: PersonActions,
): void {
  // Both places are drawn on each call, so leaving out `absence` also removes the note of the
  // mechanic shown before.
  function show(person: Person | undefined, absence: TemplateResult | string = ''): void {
    drawIn(form, 'executor-contacts', person ? contactLines(person, actions) : '')
    drawIn(form, 'vocationInfo', absence)
  }

  // A click assigns the substitute to the card. Without `setMec` the name stays plain text.
  const substitute = (id: number, name?: string) =>
    actions.setMec ? textButton(name, () => actions.setMec?.({ id, name })) : name

  // An `id` of 0 or none means no absence and gives an empty note. A `zid` of 0 leaves out the
  // part about the substitute.
  const storedAbsence = ({ id, end, zid, name }: NonNullable<CardReply['vocation']>) =>
    Number(id) > 0
      ? html`${absent}${fromDB(end)}${zid ? html`. На замене: ${substitute(zid, name)}` : nothing}`
      : ''

  const askedAbsence = ({ bend, zid, zid_txt, comment }: NonNullable<StaffContacts['vocation']>) =>
    html`${absent}${fromDB(bend)}. ${zid ? html`На замене ${substitute(zid, zid_txt)}. ` : nothing}${comment ? `(${comment})` : nothing}`

  // The places are emptied first, so that the old contacts don't stand beside a new name while the
  // answer is awaited. The label is read before the wait and so belongs to the mechanic that was
  // asked about.
  async function loadContacts(): Promise<void> {
    show(undefined)
    const name = chosenLabel(form, 'mechanic')
    const asked = post<StaffContacts>(helper, { type: 'stuffContacts', id: form.text('mechanic') })
    const person = await form.visit.latest('contacts', asked)
    if (person) show({ ...person, name }, person.vocation?.bend ? askedAbsence(person.vocation) : '')
  }

  serverSelect(form.field<HTMLSelectElement>('mechanic')!, helper, {
    d: { input: 'mechanic', null: otherMechanic },
    // Here the absence comes as text, so it is appended as it is, without `fromDB`.
    picked: (entry: ServerEntry & Contacts & { vocation?: string }) =>
      show({ ...entry, name: entry.title }, entry.vocation ? absent + entry.vocation : ''),
  })
  show(doing, vocation && storedAbsence(vocation))
  form.on('mechanic', loadContacts)
}
