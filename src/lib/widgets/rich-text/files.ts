import type { IFileBrowserAnswer, IUploaderAnswer } from 'jodit/esm/types/index.js'
import { ajaxError } from '../../server/failure.ts'
import { connection, header, post, type Reply, RequestFailure } from '../../server/request.ts'
import { plainText } from '../../text/sanitised.ts'

/** The editor's settings for a server path that lists and takes files; `onUpload` hears of each upload. */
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
      // Read at each request: the editor outlives a lock, and the session's headers don't.
      ajax: { url: connection.apiurl + path, headers: () => ({ ...header }), process: withoutMarkup },
      getMessage: (reply: Reply & Partial<IFileBrowserAnswer>) =>
        plainText(reply.data?.messages?.join(' ') ?? reply.mess ?? ''),
    },
  }
}

/** Goes the way of every request, so that a refusal is told and an ended session asks for the password. */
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

/** The file browser writes names into its markup unescaped, so those that would break out are not listed. */
function withoutMarkup(reply: IFileBrowserAnswer): IFileBrowserAnswer {
  if (!Array.isArray(reply.data?.sources)) return reply
  const sources = reply.data.sources.filter(isPlain).map((source) => ({
    ...source,
    files: source.files?.filter(isPlain),
    folders: source.folders?.filter(isPlain),
  }))
  return { ...reply, data: { ...reply.data, sources } }
}
