/* Some browsers ask for a second background worker. It does nothing. */
addEventListener('install', () => {})
addEventListener('activate', () => {})
