import { ajaxError } from '#lib/server/failure.ts'
import { get, header, post, quietly, RequestFailure } from '#lib/server/request.ts'
import { holdWindow } from '#lib/unsaved.ts'
import { type Employee, users } from '../employee.ts'
import { type Change, levelIn, type Rights, withChange } from './catalogue.ts'

/** An employee, or a department with only its `id` and `name`. */
export type Holder = Pick<Employee, 'id' | 'name'> & Partial<Employee> & { adm?: number | string }

type Stored = Partial<Rights> & { user: Holder }

const path = `${users}/access`

const rightsIn = ({ access, rx }: Partial<Rights>): Rights => ({ access: access ?? {}, rx: rx ?? {} })

/** One queue for all visits, so that a page that is opened again reads the rights after their last save. */
let queue = Promise.resolve()

/** The rights of one holder. Changes are saved one after another, also after the page is left. */
export class RightsEditor {
  holder?: Holder
  /** What the server is known to hold. */
  stored = rightsIn({})
  /** The methods whose last save was refused. */
  readonly refused = new Set<string>()
  isFullAccessRefused = false
  readonly #waiting: Change[] = []
  readonly #waitingFullAccess: boolean[] = []
  readonly #address: { id: number; to: string }
  readonly #redraw: () => void

  constructor(address: { id: number; to: string }, redraw: () => void) {
    this.#address = address
    this.#redraw = redraw
  }

  /** The stored rights with the changes that are on their way. */
  get wanted(): Rights {
    return this.#waiting.reduce(withChange, this.stored)
  }

  get hasFullAccess(): boolean {
    return Number(this.holder?.adm) === 1
  }

  /** The new state of the full-access switch while that is being saved. */
  get wantedFullAccess(): boolean | undefined {
    return this.#waitingFullAccess.at(-1)
  }

  isSaving = (method: string) => this.#waiting.some((change) => change.method === method)

  /** Reads the rights once the saves before it are through. */
  async load(): Promise<void> {
    await queue
    await this.#read()
    this.refused.clear()
    this.isFullAccessRefused = false
  }

  change(change: Change): void {
    const { method } = change
    if (!change.rx && levelIn(this.wanted, method) === change.access) return
    const { uid: by } = header
    this.#inTurn(this.#waiting, change, async () => {
      this.refused.add(method)
      const reply = await post<Partial<Rights>>(path, { t: 'save', ...this.#address, ...change }, { by })
      if (reply.access) this.stored = rightsIn(reply)
      else await this.#read()
      this.refused.delete(method)
    })
  }

  setFullAccess(isOn: boolean): void {
    const { uid: by } = header
    this.#inTurn(this.#waitingFullAccess, isOn, async () => {
      this.isFullAccessRefused = true
      await post(`${users}/admin`, { id: this.#address.id, set: Number(isOn) }, { by, isChange: true })
      if (this.holder) this.holder.adm = Number(isOn)
      this.isFullAccessRefused = false
    })
  }

  #inTurn<T>(waiting: T[], change: T, send: () => Promise<void>): void {
    waiting.push(change)
    this.#redraw()
    queue = queue.then(async () => {
      try {
        await send()
      } catch (failure) {
        // A save without a reply may still have been stored.
        await quietly(this.#read())
        if (failure instanceof RequestFailure) ajaxError(failure)
        else reportError(failure)
      }
      waiting.shift()
      this.#redraw()
    })
    holdWindow(queue)
  }

  async #read(): Promise<void> {
    const reply = await get<Stored>(path, { ...this.#address, t: 'info' })
    this.holder = reply.user
    this.stored = rightsIn(reply)
  }
}
