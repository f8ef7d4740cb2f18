/* The signature plug-in's objects in the page. The stand-in keeps the test certificates and signs with them. */
{
  // The one search criterion that `Find` tells apart; with any other value the listing comes back
  // whole.
  const validNow = 9

  // The body is parsed before the status is checked, so a refusal must be JSON too: its `mess`
  // becomes the text of the thrown error.
  async function ask(what, fields = {}) {
    const response = await fetch(`/outside/${what}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(fields),
    })
    const reply = await response.json()
    if (!response.ok) throw new Error(reply.mess)
    return reply
  }

  const isValidNow = ({ validFrom, validTo }) =>
    new Date(validFrom) < new Date() && new Date() < new Date(validTo)

  const certificate = (told) => ({
    thumbprint: told.thumbprint,
    SubjectName: told.subject,
    IssuerName: told.issuer,
    Version: 3,
    SerialNumber: told.serialNumber,
    Thumbprint: told.thumbprint,
    ValidFromDate: told.validFrom,
    ValidToDate: told.validTo,
    HasPrivateKey: async () => true,
    IsValid: async () => ({ Result: isValidNow(told) }),
  })

  // Places count from one, so `Item(1)` gives `all[0]`. `Find` returns a new listing with its own
  // count and places.
  const listed = (all) => ({
    Count: all.length,
    Item: async (place) => certificate(all[place - 1]),
    Find: async (by) => listed(by === validNow ? all.filter(isValidNow) : all),
  })

  const objects = {
    'CAdESCOM.Store': () => ({
      async Open() {
        // `Certificates` does not exist until `Open` has resolved.
        this.Certificates = listed(await ask('certificates'))
      },
      async Close() {},
    }),
    'CAdESCOM.CPSigner': () => ({
      async propset_Certificate(chosen) {
        // `SignCades` receives this signer and reads `thumbprint` straight from it.
        this.thumbprint = chosen.thumbprint
      },
      async propset_Options() {},
      async propset_TSAAddress() {},
    }),
    'CAdESCOM.CadesSignedData': () => ({
      async propset_ContentEncoding() {},
      async propset_Content(content) {
        this.content = content
      },
      async SignCades({ thumbprint }) {
        return (await ask('sign', { thumbprint, content: this.content })).signature
      },
    }),
  }

  // A resolved promise with a method attached, so a page can await it and also call it.
  window.cadesplugin = Object.assign(Promise.resolve(), {
    // Each call builds a fresh object, so signers and contents don't mix. An unknown name rejects.
    CreateObjectAsync: async (name) => objects[name](),
  })
}
