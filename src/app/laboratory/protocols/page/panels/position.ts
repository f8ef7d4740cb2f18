/*
 * Sends the browser's position to the server as the place of the tests, and counts it in the
 * record.
 */
import { tell } from '#lib/dialog/question.ts'
import { post } from '#lib/server/request.ts'
import { session } from '#lib/session/session.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { protocols } from '../../record.ts'

const currentPosition = () =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject),
  )

/** Tells the server where the tests take place. */
export async function sendPosition(protocol: OpenProtocol): Promise<void> {
  const { id, visit, record } = protocol
  // A refused or failed query becomes undefined here and ends in the message below.
  const position = await visit.keep(currentPosition()).catch(() => undefined)
  if (!position) {
    const text = 'В настройках Вашего браузера заблокирована возможность получения данных геолокации'
    return void tell('error', 'Заблокирован доступ', text)
  }
  const { latitude, longitude, accuracy, altitude, altitudeAccuracy, heading, speed } = position.coords
  // Copied by name, because the browser's coordinates are getters on the prototype, which a spread
  // would miss.
  const coordinates = { latitude, longitude, accuracy, altitude, altitudeAccuracy, heading, speed }
  await post(
    `${protocols}/setGPS`,
    { ...coordinates, pid: id, uid: session.user.id },
    { visit, isChange: true },
  )
  // Counted only after the request has succeeded: no `gps` yet gives 1, a count of 2 gives 3.
  protocol.take({ gps: { count: Number(record.gps?.count ?? 0) + 1 } })
  tell('success', 'Геолокация отправлена')
}
