/** A panel that slides in at the side. Its toggles stand anywhere in the frame; Escape leads back to the one used. */
export function followSidePanel(panel: HTMLElement, toggles: string): void {
  let opener: HTMLElement | null = null
  panel.tabIndex = -1

  document.addEventListener('click', (event) => {
    const toggle = event.target instanceof Element && event.target.closest<HTMLElement>(toggles)
    if (!toggle) return
    event.preventDefault()
    if (!panel.classList.toggle('open')) return
    opener = toggle
    panel.focus({ preventScroll: true })
  })

  panel.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented) return
    panel.classList.remove('open')
    opener?.focus()
  })
}
