/**
 * Builds the XML parts that office documents share, as strings by their path in the package.
 * `officeParts` takes its second file from `relations`, and both start with `head`. Names, types
 * and ids go into attributes as they are, so callers must pass text that needs no escaping.
 */
export const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'

/**
 * The ampersand goes first: otherwise the `&` of a new `&lt;` would be escaped again, and `<`
 * would end up as `&amp;lt;`.
 */
export const escaped = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')

/** The two files that every office document needs: the list of content types, and the reference to the main part. */
export const officeParts = (main: string, types: Record<string, string>) => ({
  '[Content_Types].xml': `${head}<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/>${Object.entries(
    types,
  )
    .map(([part, type]) => `<Override PartName="/${part}" ContentType="${office}${type}+xml"/>`)
    .join('')}</Types>`,
  '_rels/.rels': relations({ rId1: ['officeDocument', main] }),
})

export const relations = (targets: Record<string, [type: string, part: string]>) =>
  `${head}<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">${Object.entries(
    targets,
  )
    .map(
      ([id, [type, part]]) =>
        `<Relationship Id="${id}" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/${type}" Target="${part}"/>`,
    )
    .join('')}</Relationships>`

const office = 'application/vnd.openxmlformats-officedocument.'
