/* The deployment's settings. The client reads this file before everything else. */
window.GConf = {
  /* Base address of the server, ending in "/". Without it the sign-in screen asks for the server. */
  // server: 'https://lift.example.ru/',
  /* Completes a short account name, typed at the sign-in, to a host name. */
  // baseDomain: 'example.ru',
  platform: 'browser',
  debug: false,
  /* Outside addresses that scripts may be loaded from. */
  scripts: [],
  /* Outside addresses and identifiers, by name. */
  outside: {},
}
