const loaded = new Map<string, Promise<boolean>>()

/** Loads an outside script once. After a failure it gives false, and the next call tries again. */
export function loadScript(address: string, attributes: Record<string, string> = {}): Promise<boolean> {
  const known = loaded.get(address)
  if (known) return known
  const script = document.createElement('script')
  for (const [name, value] of Object.entries(attributes)) script.setAttribute(name, value)
  const loading = new Promise<boolean>((resolve) => {
    script.onload = () => resolve(true)
    script.onerror = () => {
      script.remove()
      loaded.delete(address)
      resolve(false)
    }
  })
  loaded.set(address, loading)
  script.src = address
  document.head.append(script)
  return loading
}
