/* Applies the dark theme before anything is drawn, if the user has chosen it. */
if (/(^|; )night-theme=/.test(document.cookie)) document.documentElement.dataset.bsTheme = 'dark'
