/* The client's second background worker: it is there for browsers that ask for one, and keeps nothing. */
addEventListener('install', () => {})
addEventListener('activate', () => {})
