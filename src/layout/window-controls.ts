/*
 * Handles the full-screen and restart controls with one click listener on the document. Controls
 * are recognised by class, so those drawn later work without being registered.
 */
import { ask } from '#lib/dialog/question.ts'

function toggleFullScreen(): void {
  if (document.fullscreenElement) document.exitFullscreen()
  else document.documentElement.requestFullscreen()
}

async function restart(): Promise<void> {
  const answer = await ask({
    icon: 'question',
    title: 'Перезапустить Korvim?',
    buttons: [
      { id: 'restart', label: 'Да, перезапустить!', look: 'danger' },
      { id: 'stay', label: 'Нет, отменить', look: 'primary' },
    ],
  })
  // Only the explicit choice reloads the page; a missing answer counts as a refusal.
  if (answer?.button === 'restart') location.reload()
}

/** Controls anywhere in the frame that act on the whole window. */
export function followWindowControls(): void {
  document.addEventListener('click', (event) => {
    if (!(event.target instanceof Element)) return
    // closest also finds the control when the click landed on an icon inside it.
    if (event.target.closest('.toggle_fullscreen')) toggleFullScreen()
    if (event.target.closest('.toggle-reload-korvim')) restart()
  })
}
