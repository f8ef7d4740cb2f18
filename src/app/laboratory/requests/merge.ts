/*
 * Collects uploaded files under a random id, has the server join them into one request and
 * downloads the result. The upload address, the hidden field and the initial values must carry the
 * same id, since it ties the files to the form that is sent.
 */
import { formPage } from '#lib/form/dialog/form-page.ts'
import * as field from '#lib/form/fields.ts'
import type { Page } from '#lib/page/page.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { randomText } from '#lib/text/random.ts'
import { requestsPath } from './request.ts'

const path = `${requestsPath}/KarventCompress`

/** The id groups the files of one merge at the server. */
const mergePage = (id: string) =>
  formPage(
    {
      area: 'laboratory',
      id: 'FormKarventCompress',
      title: 'Заявки Карвент',
      icon: 'fas fa-object-group',
      add: `${path}/gen`,
      isLongWork: true,
      onlyAsks: true,
      fileIn: ['result'],
      fields: [
        field.hidden('idKarventCompress', id),
        field.attachments({
          title: 'Файлы для формирования единой заявки:',
          isDirect: true,
          url: withQuery(`${path}/upload`, { id }),
          download: `${path}/download`,
          remove: `${path}/remove`,
        }),
      ],
      initial: () => ({ id, ufiles: [] }),
      submit: 'Старт',
      saved: {
        stays: true,
        // The download is asked for by the `result` of the reply, not by the id of the uploads.
        goes: ({ result }) => download(withQuery(`${path}/finish`, { id: String(result) })),
      },
    },
    { description: 'Объединение заявки от КарВента', crumbs: [{ a: '#/laboratory', n: 'Лаборатория' }] },
  )

/** Has the server make one request file of the several that a lift firm sends. */
export default {
  ...mergePage(''),
  // Entering builds the form anew with a fresh id, so files from two visits do not mix. The page
  // spread above supplies the remaining members.
  enter: (visit, page) => mergePage(randomText(25)).enter?.(visit, page),
} satisfies Page
