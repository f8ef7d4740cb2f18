/** A backup tells how far it is; `mod` names its block on the settings page. */
export function backup({ mod, status = '' }: { mod?: string; status?: string }): void {
  const place = mod && document.querySelector(`#list-BackupConf .${CSS.escape(mod)} [id^="lastSync"]`)
  if (place) place.textContent = status
}
