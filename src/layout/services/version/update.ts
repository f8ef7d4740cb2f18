/*
 * Updates the Android app from within: it opens a dialog, downloads the package with a progress
 * bar and starts the installation.
 */
import { GConf } from '#lib/config.ts'
import { canUpdateApp, downloadUpdate, installUpdate } from '#lib/device/phone.ts'
import { progressIn } from '#lib/dialog/progress.ts'
import { connection } from '#lib/server/request.ts'

/**
 * Rounded to two decimals: 5,000,000 bytes give 4.77.
 */
const megabytes = (bytes: number) => `${Math.round((bytes / 1_048_576) * 100) / 100} Мб.`

/** Downloads the phone app's newer package from the server and has the phone install it. */
export async function updateClient(): Promise<void> {
  // On other platforms the call does nothing, not even open the dialog.
  if (GConf.platform !== 'android' || !canUpdateApp()) return
  const { updateForm } = await import('./update-form.ts')
  // The dialog has to be open before its container can be looked up.
  const { element } = await updateForm.open()
  const progress = progressIn(element.querySelector<HTMLElement>('.update-progress')!, 'Загрузка обновления')
  try {
    await downloadUpdate(`${connection.url}_dist/Korvim.apk`, ({ progress: share, bytesWritten }) =>
      progress.percent(share, megabytes(bytesWritten)),
    )
  } catch {
    progress.title('Ошибка загрузки обновления')
    // Returning here keeps a failed download from being installed.
    return progress.fail('')
  }
  progress.title('Установка обновления')
  await installUpdate().catch(() => {
    progress.title('Ошибка установки обновления')
    progress.fail('')
  })
}
