/* The page is dark from its first moment where the user has chosen so. */
if (/(^|; )night-theme=/.test(document.cookie)) document.documentElement.dataset.bsTheme = 'dark'
