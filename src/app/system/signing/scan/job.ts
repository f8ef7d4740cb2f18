/*
 * Keeps the state of one scan, from the reply to the upload until the finished file is downloaded.
 * Pushed messages enter through `take`, which collects pages and moves the stage; the user's
 * actions enter through `show`, `insert` and `generate`. Inserted boxes live in the same page
 * objects that the editor moves in place, so `generate` sends their latest positions. After a
 * change the `changed` callback lets the owner redraw.
 */
import type { Fields } from '#lib/server/fields.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { longWork, post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { newBoxPlace, type PagePicture } from '../box-editor.ts'

export const path = 'system/eScan/eScan'

export type Uploaded = Fields & { sid: string; name?: string }

/** `wh` goes back with each insert, and all further fields with the generation. */
type ScanPage = PagePicture & { wh?: string | number }

export interface ScanMessage {
  action?: string
  sid?: string
  title?: string
  mess?: string
  /** How many pages the document has. */
  count?: number
  page?: number
  param?: ScanPage
  finish?: boolean
}

export interface Insert {
  type: 'sign' | 'signStamp' | 'stamp'
  /** The staff member, or the organisation of a stamp. */
  val: string
  /** The signer's row, or that organisation again. */
  row: number | string
}

const ColorLists = [
  'rgba(255,0,158,0.3)',
  'rgba(0,255,247,0.3)',
  'rgba(124,255,0,0.3)',
  'rgba(4,7,113,0.3)',
  'rgba(255,188,0,0.3)',
  'rgba(255,32,0,0.3)',
  'rgba(77,0,79,0.3)',
  'rgba(255,92,0,0.3)',
  'rgba(0,255,49,0.3)',
  'rgba(26,95,69,0.3)',
  'rgba(79,65,39,0.3)',
  'rgba(87,43,93,0.4)',
]

const stampFill = 'rgba(136,168,239,0.3)'

/**
 * Rows count from 1, and the twelve colours repeat: row 1 gives index 0, and row 13 gives (13 - 1)
 * % 12 = 0 again.
 */
export const signerColor = (row: number) => ColorLists[(row - 1) % ColorLists.length]!

/** One uploaded document on its way to a scan. */
export class ScanJob {
  stage: 'preparing' | 'ready' | 'generating' | 'finished' = 'preparing'
  title = 'Подготовка к обработке'
  message = ''
  pageCount = 0
  activePage?: number
  readonly pages: Record<number, ScanPage> = {}
  readonly uploaded: Uploaded
  readonly visit: Visit
  readonly #changed: () => void

  constructor(uploaded: Uploaded, visit: Visit, changed: () => void) {
    this.uploaded = uploaded
    this.visit = visit
    this.#changed = changed
  }

  get page(): ScanPage | undefined {
    return this.pages[this.activePage ?? 0]
  }

  take({ action, sid, title = '', mess = '', count, page, param, finish }: ScanMessage): void {
    // Ids are compared as strings, so 7 matches '7'; a message for another upload changes nothing.
    if (String(sid) !== String(this.uploaded.sid)) return
    if (action === 'preliminaryStatus' || action === 'prepare') Object.assign(this, { title, message: mess })
    // The first count that is not zero stays, whatever later messages say.
    if (action === 'preliminaryStatus') this.pageCount ||= Number(count ?? 0)
    if (action === 'loadPage' && param) this.#loadPage(Number(page), param)
    // A repeated message cannot reopen a job that is already generating or finished.
    if (action === 'wasPreliminary' && this.stage === 'preparing') this.stage = 'ready'
    if (action === 'prepare' && finish) {
      this.stage = 'finished'
      this.download()
    }
    this.#changed()
  }

  /**
   * The page is stored before its picture is asked for, so `show` accepts it in the meantime. Page
   * 1 opens by itself once its picture is there, unless the user has already chosen another.
   */
  async #loadPage(number: number, page: ScanPage): Promise<void> {
    this.pages[number] = page
    const request = { sid: this.uploaded.sid, page: number, action: 'preview', w: page.mw, h: page.mh }
    page.data = (await post<{ data?: string }>(path, request, { visit: this.visit })).data
    if (number === 1) this.activePage ??= 1
    this.#changed()
  }

  show(number: number): void {
    if (this.pages[number]) this.activePage = number
    this.#changed()
  }

  /** The box goes to the page that it was asked for. */
  async insert({ type, val, row }: Insert): Promise<void> {
    const { page, visit } = this
    if (!page) return
    const { title, data, name, width, height, ...reply } = await post<{
      type?: string
      data?: string
      name?: string
      title?: string
      width: number
      height: number
    }>(path, { type, val, rz: page.wh, action: 'getInsert' }, { visit })
    // A missing width fails this comparison just as zero does, and the page then stays as it was.
    if (!(width > 0) || Number(val) < 0) return
    // The type in the reply decides the colour, not the type that was asked for.
    const fill = reply.type === 'sign' ? signerColor(Number(row)) : stampFill
    const size = { width: Number(width), height: Number(height) }
    // The fields that `Box` does not declare stay on the object and go to the server with the page
    // in `generate`.
    const box = {
      ...newBoxPlace,
      ...size,
      uid: val,
      sid: row,
      data,
      name,
      type: reply.type,
      text: title ?? '',
      fill,
    }
    page.box = [...(page.box ?? []), { ...box, isDragging: false }]
    this.#changed()
  }

  /**
   * Success leaves the stage at `generating`, because the end is announced by a pushed `prepare`
   * message with `finish`. A failure returns to `ready`, so that the user can start again with the
   * same boxes.
   */
  async generate(look: { compress: number; black: number }): Promise<void> {
    const { uploaded, activePage, visit } = this
    const title = 'Начинаем формировать'
    Object.assign(this, { stage: 'generating', title, message: 'финальный документ' })
    this.#changed()
    const pages = Object.fromEntries(
      Object.entries(this.pages).map(([number, page]) => [number, withoutImages(page)]),
    )
    try {
      await post(
        path,
        { data: { ...look, ...uploaded, pages, activePage }, action: 'gen' },
        { visit, ...longWork },
      )
    } catch (failure) {
      this.stage = 'ready'
      this.#changed()
      throw failure
    }
  }

  download(): Promise<boolean> {
    const { sid, name = '' } = this.uploaded
    return download(withQuery(path, { action: 'download', sid }), { name: `Скан ${name}` })
  }
}

/**
 * Works on copies: the pages on screen keep their pictures and can still be drawn if the
 * generation fails.
 */
const withoutImages = ({ box, ...page }: ScanPage): Fields => ({
  ...page,
  data: '',
  ...(box && { box: box.map((one) => ({ ...one, data: '' })) }),
})
