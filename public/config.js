/* The deployment's settings. The client reads this file before everything else. */
window.GConf = {
  /* Base address of the server, ending in "/". Without it the sign-in screen asks for the server. */
  // server: 'https://lift.example.ru/',
  /* Completes a short account name, typed at the sign-in, to a host name. */
  // baseDomain: 'example.ru',
  /* Packaged apps replace it by their own platform. */
  platform: 'browser',
  /* The name beside the logo, unless the server gives one; and whether this is a demonstration. */
  // title: 'Лифты', demo: true,
  /* The settings to start with, until the server has sent its own. */
  // sets: {},
  /* Writes more to the browser's console, and adds the developers' fill tools. */
  debug: false,
  /* Outside addresses that scripts may be loaded from. */
  scripts: [],
  /* Outside addresses and identifiers. A service without one is switched off. */
  outside: {
    /* The signature plug-in's script, and the pages from which users install it and a crypto provider. */
    // signaturePlugin: '', signaturePluginPage: '', vipnetPage: '', cryptoProPage: '',
    /* Time stamps for signatures; the second server serves the certificates of the tax service. */
    // timeStampServer: '', secondTimeStampServer: '',
    /* Map tiles: the servers' addresses up to the path, and the loader of one of them. */
    // tiles2gis: '', tilesGoogle: '', tilesOpenStreetMap: '', loader2gis: '',
    /* Push messages: the public key of this deployment. Or a push service of its own, by the address of a script that
       sets window.pushService = { start(act), token() }: start gives each message { id, notification, data } to act. */
    // pushKey: '', pushLibrary: '',
    /* The sync extension's identifier; the registry program on the user's machine, unless it is on its usual port. */
    // syncExtension: '', registryProgram: '',
    /* The relay to the accreditation registry, unless it is at http://127.0.0.1:8020. */
    // registryRelay: '',
    /* The extension's store page; the web interfaces of the two federal registries, ending in "/". */
    // extensionStore: '', accreditationRegistry: '', metrologyRegistry: '',
    /* The service that suggests addresses, firms, names and banks, ending in "/"; its key comes from the server. */
    // suggestions: '',
    /* The service that knows accredited laboratories, ending in "/", and its access key. */
    // labInfo: '', labInfoKey: '',
    /* Remote support: the agent's script with the digest of its content, the beginning of the channel names. */
    // supportAgent: '', supportAgentDigest: 'sha384-…', supportChannel: '', remoteDesktop: '',
    /*
     * A viewer for protocols that are to be signed; the document's address follows its own. By default the browser
     * shows them.
     */
    // documentViewer: '',
    /* The softphone's STUN server, such as "stun:host:3478"; the handle of the system's own Telegram robot. */
    // stunServer: '', telegramRobot: '',
    /* The chat server's host, for users whose chat account names none. */
    // chatServer: '',
    /* The servers, separated by spaces, whose users see the testing page. */
    // testingServers: '',
    /* The same for the product's back office, and for the help centre. */
    // backOfficeServers: '', helpCentreServers: '',
    /* The web interface of the electronic document exchange, ending in "/". */
    // exchangeOperator: '',
    /* The public pages: their access code, and the two parts of the second proof. The server must know the same. */
    // publicAccessCode: '', publicProofLead: '', publicProofTrail: '',
    /*
     * The public pages' endpoint for a client without a server, ending in "/", and what their proof is made of there:
     * the time in milliseconds divided by the divisor, between two more parts.
     */
    // publicInfo: '', publicProofBeforeTime: '', publicProofDivisor: '', publicProofAfterTime: '',
    /* The download page for newer clients, the desktop installer, and the service that checks counterparties. */
    // downloadPage: '', desktopInstaller: '', counterpartyCheck: '',
  },
}
