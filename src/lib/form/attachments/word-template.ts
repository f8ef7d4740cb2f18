import { html, render } from 'lit-html'
import { tell } from '../../dialog/question.ts'
import type { Embeddable } from '../../page/embed.ts'
import type { Fields } from '../../server/fields.ts'
import { uploadFile } from '../../server/files/upload.ts'
import type { Reply } from '../../server/request.ts'
import { menuButton, type PopupItem } from '../../widgets/popup-menu.ts'
import { fileChooser } from './picking.ts'

const wordType = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'

/** A Word document without any content is a little shorter than this, in bytes. */
const shortest = 11_840

export interface WordTemplate {
  /** The name of the slot, which its element has as `ftp`. */
  id: string
  label: string
  tip?: string
  icon?: string
  /** Takes the file as `doc`, with these fields. */
  path: string
  fields: Fields
  /** Whether the server has a template; undefined if it isn't known. */
  isStored?: boolean
  /** The same after an upload; by default it has one. */
  isStoredAfter?(reply: Reply): boolean
  download?(): unknown
  /** Resolves with whether the server still has a template. */
  remove?(): Promise<boolean>
}

const looks = {
  unknown: { look: 'btn-secondary', mark: '', words: '' },
  missing: { look: 'btn-danger', mark: 'fas fa-minus', words: 'Шаблон не загружен' },
  failed: { look: 'btn-danger', mark: 'fas fa-xmark', words: 'Не удалось загрузить' },
  sending: { look: 'btn-warning', mark: 'fas fa-spinner fa-spin', words: 'Загрузка...' },
  stored: { look: 'btn-success', mark: 'fas fa-check', words: 'Шаблон загружен' },
}

/** The button of one Word template: red without it, yellow while it is sent, green with it. */
export const wordTemplate = (slot: WordTemplate) =>
  ({
    id: slot.id,
    view: () => html`<div class="word-template" ftp=${slot.id}></div>`,
    enter: (_visit, element) => start(slot, element.querySelector('.word-template')!),
  }) satisfies Embeddable

function start(slot: WordTemplate, element: HTMLElement): void {
  const { label, tip, icon = 'far fa-file-word', download, remove } = slot
  let { isStored } = slot
  const choose = fileChooser(([file]) => file && upload(file), { accepted: `.docx,${wordType}` })

  function show(state: keyof typeof looks): void {
    const { look, mark, words } = looks[state]
    const entries: PopupItem[] = [{ name: 'Загрузить новый', icon: 'fas fa-upload', action: choose }]
    if (download && isStored !== false)
      entries.push({ name: 'Скачать текущий', icon: 'fas fa-download', action: download })
    if (remove && isStored)
      entries.push({ name: 'Удалить текущий', icon: 'fas fa-trash', action: () => remove().then(settle) })
    const offered = entries.map((entry) => ({ ...entry, disabled: state === 'sending' }))
    render(
      html`${menuButton({ label, title: tip, icon, look }, offered)}
        <small role="status"><i class=${mark} aria-hidden="true"></i> ${words}</small>`,
      element,
    )
  }

  function settle(isStoredNow: boolean | undefined): void {
    isStored = isStoredNow
    if (isStored === undefined) show('unknown')
    else show(isStored ? 'stored' : 'missing')
  }

  async function upload(file: File): Promise<unknown> {
    const problem = problemOf(file)
    if (problem) return tell('error', 'Не корректный файл', problem)
    show('sending')
    try {
      const reply = await uploadFile(slot.path, file, { name: 'doc', fields: slot.fields })
      settle(slot.isStoredAfter?.(reply) ?? true)
    } catch (failure) {
      show('failed')
      throw failure
    }
  }

  settle(isStored)
}

function problemOf({ type, size }: File): string | undefined {
  if (type !== wordType) return 'Загружать можно только документы в формате Word'
  if (size < shortest) return 'Документ пустой'
}
