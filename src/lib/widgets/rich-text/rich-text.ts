import type { IJodit } from 'jodit/esm/types/index.js'
import { connection, header } from '../../server/request.ts'
import { sanitisedSource } from '../../text/sanitised.ts'
import type { Visit } from '../../visit.ts'

export interface RichTextOptions {
  /** The buttons of the toolbar; by default the usual ones. */
  buttons?: string[]
  placeholder?: string
  minHeight?: number
  focus?: boolean
  /** For long texts: the toolbar stays in sight, and a small one appears at a selection. */
  long?: boolean
  /** Enter begins a paragraph in place of a line. */
  paragraphs?: boolean
  /** The toolbar begins with a button that submits the text's form. */
  saves?: boolean
  /** The server path that lists and takes the pictures and files of the text. */
  files?: string
}

const saveButton = (area: HTMLTextAreaElement) => ({
  name: 'save',
  icon: 'save',
  text: 'Сохранить',
  tooltip: 'Сохранить',
  exec: () => area.form?.requestSubmit(),
})

function fileSettings(path: string) {
  const url = connection.apiurl + path
  // Read at each request: the editor outlives a lock, and the session's headers don't.
  const headers = () => ({ ...header })
  return { uploader: { url: `${url}?action=fileUpload`, headers }, filebrowser: { ajax: { url, headers } } }
}

const plainButtons = [
  'bold',
  'italic',
  'underline',
  'strikethrough',
  'ul',
  'ol',
  'table',
  'link',
  'undo',
  'redo',
]

/**
 * Lets people write formatted text in a text area, which holds the markup all the time. What is pasted comes in as
 * cleaned markup. The editor is loaded with its first use and ends with the visit.
 */
export async function richText(area: HTMLTextAreaElement, visit: Visit, options: RichTextOptions = {}) {
  const { buttons = plainButtons, placeholder = '', minHeight = 180, focus = false, long = false } = options
  const { Jodit } = await visit.keep(import('./editor.ts'))
  area.value = sanitisedSource(area.value)
  const editor = Jodit.make(area, {
    language: 'ru',
    buttons: options.saves ? [saveButton(area), '|', ...buttons] : buttons,
    ...(options.files && fileSettings(options.files)),
    placeholder,
    inline: true,
    autofocus: focus,
    toolbarInline: long,
    toolbarInlineForSelection: long,
    toolbarAdaptive: false,
    toolbarButtonSize: 'small',
    toolbarSticky: long,
    toolbarStickyOffset: 50,
    // The other source views and the beautifier would come from outside.
    sourceEditor: 'area',
    beautifyHTML: false,
    enter: options.paragraphs ? 'p' : 'br',
    spellcheck: true,
    showCharsCounter: false,
    showWordsCounter: false,
    showXPathInStatusbar: false,
    hidePoweredByJodit: true,
    askBeforePasteHTML: false,
    askBeforePasteFromWord: false,
    defaultActionOnPaste: 'insert_clear_html',
    defaultActionOnPasteFromWord: 'insert_clear_html',
  })
  editor.container.style.setProperty('--writing-height', `${minHeight}px`)
  reportEdits(editor, area)
  keepLastEdit(area, visit)
  // The editor fills the text area with a delay, in which a button would read it without the last letters.
  editor.editor.addEventListener('input', () => editor.setEditorValue())
  // So does the source view.
  editor.container.addEventListener('focusout', ({ target }) => {
    if (target instanceof HTMLTextAreaElement && target.matches('.jodit-source__mirror'))
      editor.value = target.value
  })
  visit.onEnd(() => editor.destruct())
  return editor
}

/** The editor reports changes late, and also when it has only tidied a stored text. The form hears of edits, at once. */
function reportEdits(editor: IJodit, area: HTMLTextAreaElement): void {
  let isInUse = false
  let isEdited = false
  const use = () => {
    isInUse = true
  }
  for (const type of ['pointerdown', 'keydown', 'beforeinput', 'drop'])
    editor.container.addEventListener(type, use, { capture: true })
  editor.events.on('change', () => {
    isEdited = isInUse
    if (isEdited) area.dispatchEvent(new Event('input', { bubbles: true }))
  })
  area.addEventListener('change', (event) => isEdited || event.stopPropagation())
}

/** `change` comes after a pause in typing, which may outlast the page; a field that saves itself needs it. */
function keepLastEdit(area: HTMLTextAreaElement, visit: Visit): void {
  let isPending = false
  for (const type of ['input', 'change'])
    visit.on(area, type, () => {
      isPending = type === 'input'
    })
  visit.on(window, 'beforeunload', (event) => isPending && event.preventDefault())
  visit.onEnd(() => isPending && area.dispatchEvent(new Event('change', { bubbles: true })))
}
