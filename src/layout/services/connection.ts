/*
 * Shows the state of the server's push channel as a coloured icon in the frame's status area. Each
 * change of the channel updates `wasLost` and redraws the frame, which calls `view` again.
 */
import { html } from 'lit-html'
import { addToFrame, redrawFrame } from '#lib/page/frame.ts'
import { channelChanged, isChannelOpen } from '#lib/server/push/push.ts'

const open = { color: '#4caf50', title: 'Связь с сервером есть' }
const lost = { color: '#f44336', title: 'Нет связи с сервером' }
const opening = { color: 'inherit', title: 'Связь с сервером устанавливается' }

/**
 * False until the channel first reports a loss, so a starting page shows "opening" and not "lost".
 */
let wasLost = false

function state() {
  if (isChannelOpen()) return open
  return wasLost ? lost : opening
}

/** Tells whether the server's messages reach this window. */
addToFrame({
  place: 'status',
  view: () => {
    const { color, title } = state()
    return html`<span class="korvim-connection-ico" role="img" title=${title} aria-label=${title}>
      <span style="color: ${color}"><i class="fas fa-tower-broadcast" aria-hidden="true"></i></span>
    </span>`
  },
})

channelChanged.on((isOpen) => {
  // Set before the redraw, because `state` reads it.
  wasLost = !isOpen
  redrawFrame()
})
