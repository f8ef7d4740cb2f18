/* What the browser of a user has besides the client: the sync extension, the push service, the packaging framework.
   With ?device=android in the address the page is a phone app. */
{
  const isPhone = new URLSearchParams(location.search).get('device') === 'android'
  const answer = (value, milliseconds = 0) => new Promise((done) => setTimeout(done, milliseconds, value))

  /* The framework also calls listeners that were added after its event. */
  const listen = document.addEventListener
  document.addEventListener = function (type, act, ...rest) {
    if (type === 'deviceready') setTimeout(act)
    else listen.call(this, type, act, ...rest)
  }
  window.device = { platform: isPhone ? 'Android' : 'browser' }

  PushManager.prototype.subscribe = async () => ({ endpoint: `${location.origin}/outside/push` })

  const extension = window.GConf.outside.syncExtension
  const raise = (detail) => document.dispatchEvent(new CustomEvent('KorvimExtension', { detail }))
  /*
   * The metrology registry has data since 2020, and one verification a year, on a day derived from the serial number.
   */
  function verificationsOf({ znum }, year) {
    const seed = [...znum].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 99_991, 0)
    const day = (years, days) =>
      new Date(Date.UTC(Number(year) + years, 0, 1 + (seed % 300) + days)).toISOString().slice(0, 10)
    if (year < 2020 || Date.parse(day(0, 0)) > Date.now()) return []
    const number = `${year}${String(seed).padStart(5, '0')}`
    return [
      {
        verification_date: day(0, 0),
        valid_date: day(1, -1),
        org_title: 'ООО "Центр метрологии"',
        result_docnum: `С-МА/${day(0, 0).split('-').reverse().join('-')}/${number}`,
        applicability: true,
        vri_id: `1-${number}`,
      },
    ]
  }
  const said = {
    async getVerification({ measuring, year }) {
      const rows = await answer(verificationsOf(measuring, year), 300)
      raise({
        action: 'VerificationInform',
        result: { id: measuring.id, found: rows.length > 0, year, rows },
      })
    },
    connectToFGIS: () => raise({ action: 'FGIS_Key', key: window.GConf.outside.sampleRegistryKey }),
  }
  window.chrome ??= {}
  window.chrome.runtime = {
    sendMessage(id, message, reply) {
      if (id !== extension) return
      console.info('Расширению:', message.cmd)
      said[message.cmd]?.(message.params)
      reply({})
    },
  }
  addEventListener('load', () => raise({ action: 'init', id: extension }))

  const files = new Map()
  const folder = {
    getFile: (name, _options, found) =>
      found({
        nativeURL: `file:///storage/${name}`,
        createWriter: (act) =>
          act({
            write(content) {
              files.set(`file:///storage/${name}`, content)
              this.onwriteend()
            },
          }),
      }),
  }

  if (isPhone) {
    const granted = new Set()
    window.cordova = {
      platformId: 'android',
      file: { externalDataDirectory: 'file:///storage/' },
      plugins: {
        permissions: {
          checkPermission: (name, act) => act({ hasPermission: granted.has(name) }),
          requestPermission(name, act) {
            if (confirm(`Разрешить приложению ${name}?`)) granted.add(name)
            act({ hasPermission: granted.has(name) })
          },
        },
        fileOpener2: {
          open(address, _type, { success }) {
            open(URL.createObjectURL(files.get(address)))
            success()
          },
        },
      },
    }
    window.resolveLocalFileSystemURL = (_address, found) => found(folder)
    window.ApkUpdater = {
      async download(_address, { onDownloadProgress }) {
        for (let progress = 0; progress <= 100; progress += 10)
          onDownloadProgress(await answer({ progress, bytesWritten: progress * 200_000 }, 300))
      },
      install: () => answer(undefined, 500),
    }
    /* Somebody touches a link: dispatchEvent(new CustomEvent('openPage', { detail: { hash: '/registers' } })) */
    window.universalLinks = {
      subscribe: (name, act) => addEventListener(name, ({ detail }) => act(detail)),
    }
  }
}
