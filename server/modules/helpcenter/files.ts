/*
 * Answers a file browser that works in an editor, and serves the files it lists. The names kept in
 * one note of the firm are the shared state: an upload stores the bytes and then appends the
 * names, a listing reads them, and a download is checked against them. The action in the request
 * picks the shape of the reply.
 */
import { type Call, defineModule, type Firm, storedFile, takes, textOf } from '#server/authoring.ts'

const note = 'helpcenter files'

const isImage = (name: string) => /\.(png|jpe?g|gif|webp)$/i.test(name)

function storedNames(firm: Firm): string[] {
  const names = firm.note(note)
  // Anything but an array in the note counts as an empty list, so the first upload needs no
  // preparation.
  return Array.isArray(names) ? names.map(String) : []
}

/** The editor's file browser and uploader. There is one folder, and files are only added to it. */
function answer({ fields, files, firm, origin }: Call<Partial<Call['fields']>>) {
  const baseurl = `${origin}/api/helpcenter/file?name=`
  const source = { name: 'default', baseurl, path: '' }
  switch (textOf(fields.action)) {
    case 'fileUpload': {
      const added = files.map(({ name, bytes }) => firm.files.keep(name, bytes))
      firm.writeNote(note, [...storedNames(firm), ...added])
      return { baseurl, files: added, isImages: added.map(isImage) }
    }
    case 'files': {
      const listed = storedNames(firm).map((file) => ({ file, isImage: isImage(file) }))
      return { sources: [{ ...source, files: listed }] }
    }
    case 'folders':
      return { sources: [{ ...source, folders: [] }] }
    case 'permissions':
      return { permissions }
  }
}

const denied = ['FileMove', 'FileRemove', 'FileRename', 'FileUploadRemote', 'ImageResize', 'ImageCrop']
  .concat(['FolderCreate', 'FolderMove', 'FolderRemove', 'FolderRename'])
  .map((action) => [`allow${action}`, false])

const permissions = {
  allowFiles: true,
  allowFolders: true,
  allowFileUpload: true,
  ...Object.fromEntries(denied),
}

export default defineModule({
  handlers: {
    'helpcenter/files': takes(['action', 'path', 'source', 'mods'], (call) => {
      const data = answer(call)
      // An action without a case in answer gives undefined, which turns into success false with
      // the message.
      return { success: Boolean(data), data: data ?? { messages: ['Это действие недоступно'] } }
    }),
  },
  openHandlers: {
    // The file browser puts a slash before the name, and a time stamp after it.
    'helpcenter/file': takes(['name', '_tmst'], ({ fields, firm }) => {
      // Turns /a.png?17 into a.png, the form in which the note holds names.
      const name = textOf(fields.name).replace(/^\/|\?.*$/g, '')
      return storedFile(firm, storedNames(firm).includes(name) ? name : '')
    }),
  },
})
