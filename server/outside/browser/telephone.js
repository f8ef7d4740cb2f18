/* A caller's telephone for trying out the softphone. */
const form = document.querySelector('form')
const { to, from, trunk, announced, hangUp, state } = form.elements
const voice = document.body.appendChild(Object.assign(new Audio(), { autoplay: true }))

/**
 * One socket serves the page as long as it is open. `send` awaits this promise, so a message sent
 * early waits for the connection.
 */
const opened = fetch('exchange')
  .then((reply) => reply.json())
  .then(({ address }) => {
    const socket = new WebSocket(address)
    socket.onmessage = ({ data }) => take(JSON.parse(data))
    return new Promise((resolve) => socket.addEventListener('open', () => resolve(socket)))
  })
const send = async (message) => (await opened).send(JSON.stringify(message))

let connection

/**
 * Stopping the tracks releases the microphone, and clearing `connection` lets the form dial again.
 * It also works when there is no call.
 */
function finish(text) {
  for (const { track } of connection?.getSenders() ?? []) track?.stop()
  connection?.close()
  connection = undefined
  state.value = text
}

async function dial() {
  // Drops the previous connection first, which matters when a transfer dials again in mid-call.
  finish('Вызов')
  const peer = new RTCPeerConnection()
  connection = peer
  peer.ontrack = ({ streams }) => Object.assign(voice, { srcObject: streams[0] })
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(() => {
    throw new Error('Нужен микрофон: подключите его и разрешите этой странице')
  })
  peer.addTrack(microphone.getTracks()[0], microphone)
  // The handler is set before `setLocalDescription` starts the gathering. An empty candidate marks
  // its end, so the SDP sent below already holds the candidates.
  const gathered = new Promise((resolve) => {
    peer.onicecandidate = ({ candidate }) => candidate || resolve()
  })
  await peer.setLocalDescription()
  await gathered
  const { sdp } = peer.localDescription
  send({ cmd: 'dial', to: to.value, from: from.value, trunk: trunk.value, announced: announced.checked, sdp })
}

const endings = { ended: 'Разговор окончен', declined: 'Вызов отклонён', unreachable: 'Абонент не в сети' }

async function take({ cmd, sdp, to: number }) {
  if (cmd in endings) return finish(endings[cmd])
  if (cmd === 'transferred') {
    // `to` is the form field, which is why the message's own `to` is renamed to `number`.
    to.value = number
    return dial()
  }
  await connection.setRemoteDescription({ type: cmd === 'offer' ? 'offer' : 'answer', sdp })
  state.value = sdp.includes('a=sendonly') ? 'На удержании' : 'Идёт разговор'
  if (cmd !== 'offer') return
  // With a remote offer in place, the call without arguments creates an answer; in `dial` it
  // creates an offer.
  await connection.setLocalDescription()
  send({ cmd: 'answer', sdp: connection.localDescription.sdp })
}

form.addEventListener('submit', (event) => {
  event.preventDefault()
  // `dial` sets `connection` before its first wait, so a second submit does nothing.
  if (!connection) dial().catch((failure) => finish(failure.message))
})
hangUp.addEventListener('click', () => send({ cmd: 'hangUp' }))
