/* A visitor of the firm's site, for trying out the chat. */
const form = document.querySelector('form')
const { visitor, text } = form.elements
const pollPause = 1000
const typingPause = 3000

const post = async (action, fields) =>
  (await fetch(`chat/${action}`, { method: 'POST', body: new URLSearchParams(fields) })).json()

let id = 0
let typingTimer

async function showMessages() {
  if (!id) return
  const lines = (await post('messages', { id })).map(({ sender, content }) =>
    Object.assign(document.createElement('li'), { textContent: `${sender.name}: ${content}` }),
  )
  document.querySelector('ol').replaceChildren(...lines)
}

text.addEventListener('input', () => {
  if (!id) return
  post('typing', { id, on: 1 })
  clearTimeout(typingTimer)
  typingTimer = setTimeout(() => post('typing', { id, on: 0 }), typingPause)
})

form.addEventListener('submit', async (event) => {
  event.preventDefault()
  const fields = { id, name: visitor.value, referer: location.href, text: text.value }
  text.value = ''
  visitor.readOnly = true
  id = (await post('write', fields)).id
  showMessages()
})

setInterval(showMessages, pollPause)
post('connect', { id })
