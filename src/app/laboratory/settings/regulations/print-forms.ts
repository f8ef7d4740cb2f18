/*
 * Draws the buttons that manage the Word templates of one kind of assessment. The kind selects the
 * list of forms, and each form becomes a template widget that can show, download or remove its
 * file. Whether a file is stored is read by `holds`, first from the loaded set and later from the
 * server's replies.
 */
import { html, type TemplateResult } from 'lit-html'
import { isOn } from '#lib/data/settings.ts'
import { confirmed } from '#lib/dialog/question.ts'
import { wordTemplate } from '#lib/form/attachments/word-template.ts'
import { isRecord } from '#lib/form/values.ts'
import { embed } from '#lib/page/embed.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { Assessment } from '../../codes.ts'

/**
 * A form is identified to the server by this number together with `rk` and `tpr`, so different
 * kinds may use the same number.
 */
interface PrintForm {
  /** Its number. */
  f: number
  label: string
  tip: string
  icon: string
  /** The name of the downloaded file, where it is not the label. */
  file?: string
}

/**
 * One address serves every action and `tp` tells them apart: 'd' on download, 'r' on removal, 'u'
 * in the widget's own fields.
 */
const path = 'laboratory/rk/pform'

const [presentation, word] = ['far fa-file-powerpoint', 'far fa-file-word']

/**
 * The array's order is the order of the buttons, which is why 5 stands between 1 and 2.
 */
const protocols: PrintForm[] = [
  { f: 1, label: 'Протокол', tip: 'Печатная форма протокола', icon: presentation },
  {
    f: 5,
    label: 'Протокол с ЭЦП',
    tip: 'Печатная форма протокола с информацией об электронной подписи',
    icon: 'fas fa-file-signature',
  },
  {
    f: 2,
    label: 'Протокол с подписью',
    tip: 'Печатная форма протокола с наложением подписей',
    icon: presentation,
  },
]

const act = {
  f: 3,
  label: 'Акт (1 на листе)',
  tip: 'Печатная форма акта с 1 актом в документе',
  icon: word,
  file: 'Акт',
}
const twoActs = {
  f: 4,
  label: 'Акт (2 на листе)',
  tip: 'Печатная форма акта с 2 (двумя) актами в документе',
  icon: word,
  file: 'Акт 2 на лист',
}
/**
 * Keeps number 3 from the act and changes the wording. The two never meet in one list, so the
 * number stays unique within a kind.
 */
const conclusion = { ...act, label: 'Заключение', tip: 'Печатная форма заключения' }

/**
 * Examination gets forms 1, 5, 2 and 3, the last as a conclusion. Full assessment gets the same
 * numbers with the act, and the remaining kinds also get form 4.
 */
function formsOf(kind: number): PrintForm[] {
  if (kind === Assessment.examination) return [...protocols, conclusion]
  return kind === Assessment.full ? [...protocols, act] : [...protocols, act, twoActs]
}

/** Whether a kind set says that the template of a form is stored. */
const holds = (set: unknown, f: number) => isRecord(set) && isRecord(set.pf) && isOn(Number(set.pf[f]))

/** The buttons of a kind's Word templates. */
export const printForms = (rk: number, tpr: number, set: object, visit: Visit): TemplateResult =>
  html`${formsOf(tpr).map(({ f, file, ...look }) =>
    embed(
      wordTemplate({
        ...look,
        id: `${tpr}-${f}`,
        path,
        fields: { f, rk, tpr, tp: 'u' },
        isStored: holds(set, f),
        isStoredAfter: ({ res }) => holds(res, f),
        download: () => download(withQuery(path, { rk, tp: 'd', tpr, f }), { name: file ?? look.label }),
        async remove() {
          if (!(await mayRemove())) return true
          const { res } = await post(path, { rk, tpr, f, tp: 'r' }, { isChange: true })
          return !res || holds(res, f)
        },
      }),
      visit,
    ),
  )}`

/**
 * If the user declines, `remove` returns true, meaning still stored, and sends nothing. After a
 * request, a reply without `res` also counts as still stored, so the button does not show a
 * removal that was not confirmed.
 */
const mayRemove = () =>
  confirmed({
    title: 'Удалить запись?',
    text: 'Рекомендуем сначала скачать копию документа',
    yes: 'Удалить',
    danger: true,
    no: 'Отмена',
    outside: false,
  })
