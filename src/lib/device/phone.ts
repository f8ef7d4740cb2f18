/** The packaging framework around the client: it makes a phone app of it, or a packaged browser build. */
interface Device {
  /** `browser`, `Android` … */
  platform: string
}

interface FileEntry {
  nativeURL: string
  createWriter(
    act: (writer: {
      onwriteend: () => void
      onerror: (failure: unknown) => void
      write(content: Blob): void
    }) => void,
    fail: (failure: unknown) => void,
  ): void
}

interface Folder {
  getFile(
    name: string,
    options: { create: boolean },
    act: (file: FileEntry) => void,
    fail: (failure: unknown) => void,
  ): void
}

interface Permissions {
  [name: string]: unknown
  checkPermission(name: string, act: (answer: { hasPermission: boolean }) => void, fail: () => void): void
  requestPermission(name: string, act: (answer: { hasPermission: boolean }) => void, fail: () => void): void
}

/** How far the download of an update is. */
export interface UpdateProgress {
  /** In percent. */
  progress: number
  bytesWritten: number
}

interface PackageUpdater {
  download(
    address: string,
    options: { onDownloadProgress: (state: UpdateProgress) => void },
  ): Promise<unknown>
  install(): Promise<unknown>
}

declare global {
  interface Window {
    device?: Device
    ApkUpdater?: PackageUpdater
    universalLinks?: { subscribe(event: string, act: (link: { hash?: string }) => void): void }
    resolveLocalFileSystemURL?(
      address: string,
      act: (folder: Folder) => void,
      fail: (failure: unknown) => void,
    ): void
  }
}

interface Framework {
  platformId: string
  file?: { externalDataDirectory: string }
  plugins?: {
    permissions?: Permissions
    fileOpener2?: {
      open(
        address: string,
        type: string,
        answer: { success: () => void; error: (failure: unknown) => void },
      ): void
    }
  }
}

const framework = (): Framework | undefined => window.cordova

/** The framework's own name for the platform, once its device layer is ready. */
export const devicePlatform = () => window.device?.platform.toLowerCase()

/** Runs when the framework's device layer is ready; never in a plain browser. */
export const whenDeviceReady = (act: () => void) => document.addEventListener('deviceready', act)

/** Whether the phone grants a permission, after asking the user if necessary. Always true in a browser. */
export function phonePermission(name: string): Promise<boolean> {
  const service = framework()?.plugins?.permissions
  if (!service) return Promise.resolve(true)
  const full = String(service[name] ?? name)
  const ask = (how: 'checkPermission' | 'requestPermission') =>
    new Promise<boolean>((resolve) =>
      service[how](
        full,
        ({ hasPermission }) => resolve(hasPermission),
        () => resolve(false),
      ),
    )
  return ask('checkPermission').then((granted) => granted || ask('requestPermission'))
}

/** The phone has created the file but could not write it. */
export class WriteFailure extends Error {}

/** Writes a file into the app's external data folder; gives its address on the phone. */
export async function saveOnPhone(name: string, content: Blob): Promise<string> {
  const folder = await new Promise<Folder>((resolve, reject) =>
    window.resolveLocalFileSystemURL!(framework()!.file!.externalDataDirectory, resolve, reject),
  )
  const file = await new Promise<FileEntry>((resolve, reject) =>
    folder.getFile(name, { create: true }, resolve, reject),
  )
  await new Promise<void>((resolve, reject) =>
    file.createWriter((writer) => {
      writer.onwriteend = resolve
      writer.onerror = (failure) => reject(new WriteFailure(String(failure)))
      writer.write(content)
    }, reject),
  )
  return file.nativeURL
}

/** Opens a file of the phone in an app that its user chooses. */
export const openOnPhone = (address: string, type: string): Promise<void> =>
  new Promise((resolve, reject) =>
    framework()!.plugins!.fileOpener2!.open(address, type, { success: resolve, error: reject }),
  )

export const canUpdateApp = () => Boolean(window.ApkUpdater)

export const downloadUpdate = (address: string, onProgress: (state: UpdateProgress) => void) =>
  window.ApkUpdater!.download(address, { onDownloadProgress: onProgress })

export const installUpdate = () => window.ApkUpdater!.install()

/** Links that open the app carry the route to go to. */
export const followPhoneLinks = (event: string, act: (hash: string) => void) =>
  window.universalLinks?.subscribe(event, ({ hash }) => hash && act(hash))
