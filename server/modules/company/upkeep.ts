/*
 * Serves backups to two targets, export and import of the database, and updates. Each backup
 * target is one endpoint that tests the settings, starts a job or reports its state, and remembers
 * the start time in a firm note. Export and restore both pass through `withSessions`: an exported
 * copy contains no sessions, and a restore keeps those of the running firm.
 */
import {
  type Call,
  defineModule,
  FileReply,
  type Firm,
  isRecord,
  now,
  Refusal,
  russianDate,
  settingsOf,
  takes,
  textOf,
} from '#server/authoring.ts'
import type { KeptFirm } from '#server/engine/firm.ts'
import { sampleDay } from '#server/samples/days.ts'
import { systemPane } from './system-pane.ts'

/**
 * In milliseconds. It sets both the pace of the job's two reports, 2000 each, and the time during
 * which a status request answers that copying is still running.
 */
const backupTakes = 4000

/** In bytes. The client refuses a shorter file, because no real database is that short. */
const smallestCopy = 11_840

/**
 * Status 200 means that the client gets these refusals as an ordinary reply with a title and
 * message.
 */
const refusal = (title: string, mess: string) => new Refusal(200, { title, mess })

/**
 * `setting` and `member` name the value that must be filled in before any request is served;
 * `tested` is merged into the answer to a test. A request with neither `test` nor `start` is
 * answered with the current state.
 */
const backupTarget = (mod: string, [setting, member]: [string, string], tested: object) =>
  takes(['test', 'start', 'check'], ({ fields, firm, job }) => {
    const stored = settingsOf(firm, 'system', systemPane)[setting]
    if (!isRecord(stored) || !stored[member])
      throw refusal('Копирование не настроено', 'Заполните параметры подключения')
    if (fields.test) return { ok: true, ...tested }
    // The note's name includes `mod`, so the two targets keep separate start times.
    const note = `backup ${mod}`
    // Cuts a time written as day, space, clock: the first ten characters are the day, and
    // '03:00:00' is shortened to '03:00'.
    const done = (time: string) =>
      `Последняя копия: <b>${russianDate(time.slice(0, 10))} в ${time.slice(11, 16)}</b>`
    const running = 'Идёт копирование...'
    if (fields.start) {
      firm.writeNote(note, now())
      // Both texts are made at the start, so the final report shows the time when copying began,
      // as the status request below does too.
      const reports = [running, done(now())].map((status) => ({ cmd: 'backup', mod, status }))
      return job({ reply: () => ({ ok: true }), reports: () => reports, pace: backupTakes / 2 })
    }
    // A target that was never started counts as last copied yesterday at 03:00.
    const started = String(firm.note(note) ?? `${sampleDay(-1)} 03:00:00`)
    // 2500 ms after the start this is true; from 4000 ms on it is false and the finished text is
    // shown.
    const state = Date.now() - new Date(started).getTime() < backupTakes
    return { state, status: state ? running : done(started) }
  })

/**
 * The number in an id is the copy's age in days, so 'copy-7' is the copy made a week ago.
 */
const storedCopies = () =>
  [1, 2, 7].map((days) => ({ id: `copy-${days}`, date: `${sampleDay(-days)} 03:00:00` }))

/**
 * Goes by the prefix alone, so any note whose name begins with 'session' is left out of copies and
 * survives a restore.
 */
const isSession = ([name]: [string, unknown]) => name.startsWith('session')

/** Sessions are not part of a copy: people stay signed in, and their tokens are not copied. */
const withSessions = ({ tables, notes }: KeptFirm, current: KeptFirm['notes']): KeptFirm => ({
  tables,
  notes: Object.fromEntries([
    ...Object.entries(notes).filter((note) => !isSession(note)),
    ...Object.entries(current).filter(isSession),
  ]),
})

/**
 * The current notes are read before `firm.restore` replaces them, which is how the sessions are
 * carried over.
 */
const restore = (firm: Firm, copy: KeptFirm) => firm.restore(withSessions(copy, firm.kept().notes))

/**
 * Bytes that are not JSON, and JSON without both `tables` and `notes` as records, end in the same
 * refusal. The spaces that pad an exported file do no harm, because JSON allows trailing
 * whitespace.
 */
function copyIn(bytes: Buffer): KeptFirm {
  try {
    const { tables, notes } = JSON.parse(bytes.toString('utf8'))
    if (isRecord(tables) && isRecord(notes)) return JSON.parse(bytes.toString('utf8'))
  } catch {}
  throw refusal('Не корректный файл', 'Это не копия базы данных')
}

function update({ files: [file] }: Pick<Call, 'files'>) {
  // ZIP archives begin with the bytes 'PK'. With no file the left side is undefined, so that case
  // is refused as well.
  if (file?.bytes.toString('latin1', 0, 2) !== 'PK')
    throw refusal('Обновление не установлено', 'Это не пакет обновления')
  return { ok: true }
}

/** Backups, the database and updates. The stand-in has one version, and its stored copies hold the sample data. */
export default defineModule({
  handlers: {
    'system/backup': backupTarget('yandex', ['sysbackup', 'yandex'], { free: 37, space: 100 }),
    'system/backup_ftp': backupTarget('ftp', ['sysftpbackup', 'ip'], {}),
    'system/sys/bdlist': () => ({ res: storedCopies() }),
    'system/sys/bdexport': ({ firm }) =>
      new FileReply(
        'korvim.json',
        Buffer.from(JSON.stringify(withSessions(firm.kept(), {})).padEnd(smallestCopy)),
      ),
    'system/sys/bdimport': takes(['file'], ({ fields, files: [file], firm }) => {
      // An uploaded file takes precedence over the id of a stored copy, and it is fully parsed
      // before the restore begins.
      if (file) restore(firm, copyIn(file.bytes))
      else if (storedCopies().some(({ id }) => id === textOf(fields.file)))
        restore(firm, { tables: {}, notes: {} })
      else throw refusal('Ошибка', 'Копия не найдена')
      return { ok: true }
    }),
    'system/sys/update': takes(['check', 'fromServer'], (call) => {
      if (call.fields.check) return { new: false }
      return call.fields.fromServer ? { ok: true } : update(call)
    }),
  },
})
