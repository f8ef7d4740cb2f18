import { type Progress, progressNotice } from '#lib/dialog/notice.ts'
import { type DownloadOptions, download } from '#lib/server/files/download.ts'

/** Does long work under a notice; a failure closes the notice and goes on to the common reporter. */
export async function underNotice(
  title: string,
  work: (notice: Progress) => Promise<unknown>,
): Promise<void> {
  const notice = progressNotice(title)
  notice.percent(0)
  try {
    await work(notice)
  } catch (failure) {
    notice.close()
    throw failure
  }
}

/** Downloads the result of the work in its notice. False when it failed, which has been told. */
export async function deliver(notice: Progress, path: string, options: DownloadOptions): Promise<boolean> {
  notice.title('Файл готов')
  notice.message('Началось скачивание')
  const isSaved = await download(path, { ...options, progress: notice })
  if (!isSaved) notice.close()
  return isSaved
}
