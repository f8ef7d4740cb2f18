/* The remote console's agent: it only says which channel it has joined. */
console.info('Удалённая консоль:', document.currentScript.dataset.consolejsChannel)
