import type { IJodit, Modes } from 'jodit/esm/types/index.js'
import { sanitisedSource } from '../../text/sanitised.ts'
import { holds } from '../../unsaved.ts'
import type { Visit } from '../../visit.ts'

export interface RichTextOptions {
  /** The buttons of the toolbar; by default the usual ones. */
  buttons?: string[]
  placeholder?: string
  minHeight?: number
  focus?: boolean
  /** For long texts: the toolbar stays in sight, and a small one appears at a selection. */
  long?: boolean
  /** Enter begins a paragraph, not a line. */
  paragraphs?: boolean
  /** Adds a button that submits the text's form. */
  saves?: boolean
  /** The server path for the text's pictures and files. */
  files?: string
  /** Gets the promise of each upload, which resolves when its files are in the text. */
  onUpload?: (upload: Promise<void>) => void
}

const saveButton = (area: HTMLTextAreaElement, mode: Modes) => ({
  name: 'save',
  icon: 'save',
  tooltip: 'Сохранить',
  mode,
  exec: () => area.form?.requestSubmit(),
})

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
 * An editor for formatted text in a text area, whose value is always the markup. Pasted markup is sanitised. The
 * editor is loaded when it is first used, and ends with the visit. Returns the function that shows what code has put
 * into the area.
 */
export async function richText(area: HTMLTextAreaElement, visit: Visit, options: RichTextOptions = {}) {
  const { buttons = plainButtons, placeholder = '', minHeight = 180, focus = false, long = false } = options
  const { Jodit, fileSettings } = await visit.keep(import('./editor.ts'))
  // The editor normalises markup at once. It gets an area of its own, so that a stored text only changes when the user
  // edits it.
  const draft = document.createElement('textarea')
  draft.value = sanitisedSource(area.value)
  area.after(draft)
  area.style.display = 'none'
  const followUpload = (upload: Promise<unknown>) => options.onUpload?.(takeUpload(editor, upload))
  const inBothViews: Modes = Jodit.constants.MODE_SPLIT
  const editor: IJodit = Jodit.make(draft, {
    language: 'ru',
    buttons: options.saves ? [saveButton(area, inBothViews), '|', ...buttons] : buttons,
    ...(options.files && fileSettings(options.files, followUpload)),
    placeholder,
    inline: true,
    autofocus: focus,
    toolbarInline: long,
    toolbarInlineForSelection: long,
    toolbarInlineDisabledButtons: ['source', 'cut', 'indent', 'outdent', 'dots', 'pencil'],
    toolbarAdaptive: false,
    toolbarButtonSize: 'small',
    // The editor would load other source views and the beautifier from another site.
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
    // Empty elements may be icons.
    cleanHTML: { removeEmptyElements: false },
    defaultActionOnPaste: 'insert_clear_html',
    defaultActionOnPasteFromWord: 'insert_clear_html',
  })
  editor.container.style.setProperty('--writing-height', `${minHeight}px`)
  editor.container.classList.toggle('long-text', long)
  const show = passOnEdits(editor, draft, area)
  keepLastEdit(area, visit)
  // The editor updates the text area after a delay, so a quick click on a button would miss the last letters.
  editor.editor.addEventListener('input', () => editor.setEditorValue())
  // The same in the source view.
  editor.container.addEventListener('focusout', ({ target }) => {
    if (target instanceof HTMLTextAreaElement && target.matches('.jodit-source__mirror'))
      editor.value = target.value
  })
  visit.onEnd(() => editor.destruct())
  return show
}

/** The editor inserts the files right after the upload. */
async function takeUpload(editor: IJodit, upload: Promise<unknown>): Promise<void> {
  await upload
  await new Promise((resolve) => setTimeout(resolve))
  if (!editor.isInDestruct) editor.setEditorValue()
}

/**
 * The editor reports changes late, and also when it has only normalised the markup. The area gets the user's edits at
 * once, and its stored text when they are undone. Returns the function that shows what code has put into the area.
 */
function passOnEdits(editor: IJodit, draft: HTMLTextAreaElement, area: HTMLTextAreaElement): () => void {
  let stored = area.value
  let held = stored
  let untouched = editor.value
  let isInUse = false
  let isEdited = false
  const use = () => {
    if (!isInUse && held === stored) untouched = editor.value
    isInUse = true
  }
  for (const type of ['pointerdown', 'keydown', 'beforeinput', 'input', 'drop'])
    editor.container.addEventListener(type, use, { capture: true })
  editor.events.on('change', () => {
    isEdited = isInUse
    if (!isEdited && held === stored) return
    held = editor.value === untouched ? stored : editor.value
    area.value = held
    if (isEdited) area.dispatchEvent(new Event('input', { bubbles: true }))
  })
  draft.addEventListener('change', (event) => {
    event.stopPropagation()
    if (isEdited) area.dispatchEvent(new Event('change', { bubbles: true }))
  })
  // The late report may come after a save, and would make the form look unsaved again.
  area.form?.addEventListener('saved', () => {
    isInUse = false
    isEdited = false
  })
  return () => {
    if (area.value === held) return
    isInUse = false
    isEdited = false
    stored = area.value
    held = stored
    editor.value = sanitisedSource(stored)
    untouched = editor.value
  }
}

/** Raises `change` after a pause in typing, or when the page is left, for fields that are saved one by one. */
function keepLastEdit(area: HTMLTextAreaElement, visit: Visit): void {
  let isPending = false
  for (const type of ['input', 'change'])
    visit.on(area, type, () => {
      isPending = type === 'input'
    })
  holds(visit, () => isPending, 'work')
  visit.onEnd(() => isPending && area.dispatchEvent(new Event('change', { bubbles: true })))
}
