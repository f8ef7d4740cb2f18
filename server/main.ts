/*
 * Starts the server with the port, data folder and debug switch from the environment, then prints
 * where to open it.
 */
import { DamagedFile } from './engine/json-file.ts'
import { sampleKey } from './outside/registry-relay/key.ts'
import { startStandin } from './standin.ts'

const { PORT = '8080', KORVIM_DATA = '.data', KORVIM_DEV } = process.env

try {
  const { url } = await startStandin({
    port: Number(PORT),
    data: KORVIM_DATA,
    debug: Boolean(KORVIM_DEV),
  })
  console.log(`
  Korvim готов к работе: ${KORVIM_DEV ? 'http://localhost:5173/' : url}

  Администратор:        admin / admin
  Инженер лаборатории:  engineer / engineer

  Ключ подключения ко ФГИС (#/laboratory/syncfgis):
  ${sampleKey}
`)
} catch (failure) {
  // A damaged data file ends the process with its message alone; other failures keep their stack
  // trace.
  if (!(failure instanceof DamagedFile)) throw failure
  console.error(failure.message)
  process.exit(1)
}
