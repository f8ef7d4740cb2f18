import { startStandin } from './standin.ts'

const { PORT = '8080', KORVIM_DATA = '.data', KORVIM_DOOR, KORVIM_DEV } = process.env

const { url } = await startStandin({
  port: Number(PORT),
  data: KORVIM_DATA,
  door: Boolean(KORVIM_DOOR),
  debug: Boolean(KORVIM_DEV),
})

console.log(`
  Korvim готов к работе: ${KORVIM_DEV ? 'http://localhost:5173/' : url}

  Администратор:        admin / admin
  Инженер лаборатории:  engineer / engineer
`)
