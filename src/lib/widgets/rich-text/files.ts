import type { IFileBrowserAnswer, IUploaderAnswer } from 'jodit/esm/types/index.js'
import { ajaxError } from '../../server/failure.ts'
import { connection, header, post, type Reply, RequestFailure } from '../../server/request.ts'
import { plainText } from '../../text/sanitised.ts'

/** The editor's settings for a server path that lists and takes files; `onUpload` gets each upload. */
export function fileSettings(path: string, onUpload: (upload: Promise<unknown>) => void) {
  return {
    uploader: {
      url: `${connection.apiurl}${path}?action=fileUpload`,
      customUploadFunction(body: FormData, showProgress: (percent: number) => void) {
        showProgress(30)
        const upload = uploadFiles(path, body).finally(() => showProgress(100))
        onUpload(upload)
        return upload
      },
      getDisplayName: (_base: string, name: string) => name,
    },
    filebrowser: {
      // Read for each request, because the session may have changed since the editor was opened.
      ajax: { url: connection.apiurl + path, headers: () => ({ ...header }), process: withoutMarkup },
      getMessage: (reply: Reply & Partial<IFileBrowserAnswer>) =>
        plainText(reply.data?.messages?.join(' ') ?? reply.mess ?? ''),
    },
  }
}

/** Uses the client's requests, so that refusals and ended sessions are handled as everywhere. */
async function uploadFiles(path: string, body: FormData): Promise<IUploaderAnswer> {
  const failed = {
    success: false,
    time: '',
    data: { baseurl: '', files: [], messages: ['Файл не загружен'] },
  }
  try {
    const reply = await post<IUploaderAnswer>(`${path}?action=fileUpload`, body)
    if (reply?.success) return reply
    throw new RequestFailure(200, '', { title: 'Файл не загружен', mess: reply?.data?.messages?.join(' ') })
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure
    ajaxError(failure)
    return failed
  }
}

const isPlain = (entry: string | object) =>
  (typeof entry === 'string' ? [entry] : Object.values(entry)).every(
    (value) => typeof value !== 'string' || !/[<>"]/.test(value),
  )

/** The file browser doesn't escape names, so those that could break its markup are left out. */
function withoutMarkup(reply: IFileBrowserAnswer): IFileBrowserAnswer {
  if (!Array.isArray(reply.data?.sources)) return reply
  const sources = reply.data.sources.filter(isPlain).map((source) => ({
    ...source,
    files: source.files?.filter(isPlain),
    folders: source.folders?.filter(isPlain),
  }))
  return { ...reply, data: { ...reply.data, sources } }
}
