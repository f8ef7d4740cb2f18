import './duty.css'
import { Calendar, type EventApi, type EventInput, type EventSourceFuncArg } from '@fullcalendar/core'
import russian from '@fullcalendar/core/locales/ru'
import dayGrid from '@fullcalendar/daygrid'
import interaction, { Draggable } from '@fullcalendar/interaction'
import { askAndSend } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post } from '#lib/server/request.ts'
import { toInput } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'

interface DutyCalendar {
  /** Holds the people who are dragged onto days, each with its `data-staff` and `data-title`. */
  people?: HTMLElement | null
  /** The path and the further fields of the request for a month's entries. */
  entries(): [path: string, fields: Fields]
  /** The path that adds, moves and removes entries. */
  record: string
  /** Asked when a drag begins: what the new entry is sent with, and its colour until the server has it. */
  dragged(staff: string): { fields: Fields; color?: string }
  /** Runs when an entry was added, before the month is loaded again. */
  onAdded?(fields: Fields): void
  mayMove?: boolean
  mayRemove?: boolean
}

const rangeOf = ({ start, end, startStr, endStr, timeZone }: EventSourceFuncArg) => ({
  start: String(start),
  end: String(end),
  startStr,
  endStr,
  timeZone,
})

/** A month of duties. After every change, also a refused one, it shows what the server has. */
export function dutyCalendar(element: HTMLElement, visit: Visit, options: DutyCalendar) {
  const { people, entries, record, dragged, onAdded, mayMove = true, mayRemove = true } = options
  const send = (fields: Fields) => post(record, fields, { isChange: true })
  const reload = () => visit.alive && calendar.refetchEvents()

  async function add(fields: Fields): Promise<void> {
    try {
      await send({ action: 'add', ...fields })
      onAdded?.(fields)
    } finally {
      reload()
    }
  }

  async function addDropped(entry: EventApi): Promise<void> {
    await add({ ...entry.extendedProps.fields, dat: toInput(entry.start!) }).finally(() => entry.remove())
  }

  /** For use without dragging: a click or Enter on a person asks for the day. */
  async function addOnAskedDay({ dataset: { staff = '', title } }: HTMLElement): Promise<void> {
    await askAndSend({
      title: `Дежурство: ${title}`,
      fields: [field.date('dat', 'День', { value: toInput(calendar.getDate()), required: 'checked' })],
      yes: 'Добавить',
      async send({ dat }) {
        await add({ ...dragged(staff).fields, dat })
        if (visit.alive) calendar.gotoDate(String(dat))
      },
    })
  }

  async function move(entry: EventApi, revert: () => void): Promise<void> {
    try {
      await send({ action: 'edit', id: entry.id, dat: entry.start!.toISOString() })
    } catch (failure) {
      revert()
      throw failure
    } finally {
      reload()
    }
  }

  async function remove({ id, title }: EventApi): Promise<void> {
    const question = {
      icon: 'question',
      title: `Удалить запись ${title}?`,
      yes: 'Удалить',
      danger: true,
    } as const
    if (await askAndSend({ ...question, send: () => send({ action: 'remove', id }) })) reload()
  }

  const calendar = new Calendar(element, {
    plugins: [dayGrid, interaction],
    locale: russian,
    firstDay: 1,
    headerToolbar: { left: 'prev,next', center: 'title', right: '' },
    buttonHints: { prev: 'Предыдущий месяц', next: 'Следующий месяц' },
    height: 'auto',
    fixedWeekCount: false,
    eventDisplay: 'block',
    longPressDelay: 300,
    droppable: Boolean(people),
    eventStartEditable: mayMove,
    eventDurationEditable: false,
    eventInteractive: mayRemove,
    events(range, show, fail) {
      const [path, fields] = entries()
      post<EventInput[]>(path, { ...fields, info: rangeOf(range) }, { visit }).then(
        (found) => show(found ?? []),
        (failure) => {
          fail(failure)
          throw failure
        },
      )
    },
    loading: (isLoading) => element.setAttribute('aria-busy', String(isLoading)),
    // A day is read out with its duties, not by its date alone.
    dayCellDidMount: ({ el }) => el.removeAttribute('aria-labelledby'),
    eventDidMount({ el, event }) {
      el.title = event.title
      if (event.extendedProps.gradient) el.style.background = event.extendedProps.gradient
    },
    eventReceive: ({ event }) => addDropped(event),
    eventDrop: ({ event, revert }) => move(event, revert),
    eventClick({ event, jsEvent }) {
      jsEvent.preventDefault()
      if (mayRemove && event.id) remove(event)
    },
  })
  calendar.render()
  for (const arrow of element.querySelectorAll('.fc-icon')) arrow.ariaHidden = 'true'

  const source =
    people &&
    new Draggable(people, {
      itemSelector: '[data-staff]',
      longPressDelay: 300,
      eventData: ({ dataset: { staff = '', title } }) => ({ title, startEditable: false, ...dragged(staff) }),
    })
  if (people)
    visit.on(people, 'click', ({ target }) => {
      const person = target instanceof Element && target.closest<HTMLElement>('[data-staff]')
      if (person) addOnAskedDay(person)
    })
  const size = new ResizeObserver(() => requestAnimationFrame(() => visit.alive && calendar.updateSize()))
  size.observe(element)
  visit.onEnd(() => {
    size.disconnect()
    source?.destroy()
    calendar.destroy()
  })
  return { reload }
}
