import { defineModule, keptFile, Refusal, takes } from '#server/authoring.ts'

/** New files wait here until the form that they belong to is saved. */
export default defineModule({
  everybodyMay: 'all',
  handlers: {
    'system/preloadfile': takes(['miniMaxW', 'miniMaxH', 'thumbnail'], ({ files, firm }) => {
      const [file] = files
      if (!file) throw new Refusal(400, { title: 'Не удалось загрузить этот файл!', mess: 'Файл не пришёл' })
      return { file: firm.files.keep(file.name, file.bytes) }
    }),
    'system/preloadfiledownload': keptFile(),
  },
})
