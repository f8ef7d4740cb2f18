/*
 * Serves the built client from a folder whose file names are listed once, at the start. The
 * returned function maps an address to a file, picks an encoding and gives a promise of headers
 * and bytes, or undefined when there is no such file. Results stay in memory by encoding and file,
 * so later changes on disk are not seen for files already loaded.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { extname, join, posix } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import { version } from '../../version.ts'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.ico': 'image/x-icon',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.ogg': 'audio/ogg',
  '.mp3': 'audio/mpeg',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
}

/**
 * Images other than SVG, fonts and sound go out as they are; most of these formats are compressed
 * already.
 */
const compressible = /^(text|application\/json|image\/svg)/

const compressions = {
  br: (bytes: Buffer) =>
    promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: (bytes: Buffer) => promisify(gzip)(bytes, { level: 9 }),
}

export interface ClientFile {
  headers: Record<string, string>
  bytes: Buffer
}

/** The root of the site, and the version's folder. */
const folders = ['/', `/${version}`, `/${version}/`]

/** Serves the built client. Each file is compressed once. */
export function clientFiles(folder: string) {
  // A missing folder gives no names, so every address is answered with undefined.
  const names = existsSync(folder) ? readdirSync(folder, { recursive: true, encoding: 'utf8' }) : []
  // Addresses use forward slashes, while Windows lists names with backslashes.
  const addresses = new Set(names.map((name) => `/${name.replaceAll('\\', '/')}`))
  // Holds promises and not results, so requests that arrive during a load share it.
  const made = new Map<string, Promise<ClientFile>>()

  return (address: string, acceptedEncodings: string): Promise<ClientFile> | undefined => {
    const file = folders.includes(address) ? posix.join(address, 'index.html') : address
    // The recursive listing names folders too; one without an extension, such as `/assets`, is
    // turned away here.
    if (!addresses.has(file) || !extname(file)) return undefined
    // Brotli is preferred when both are accepted; an empty text means no compression.
    const encoding = acceptedEncodings.includes('br')
      ? 'br'
      : acceptedEncodings.includes('gzip')
        ? 'gzip'
        : ''
    const key = `${encoding} ${file}`
    const known = made.get(key)
    if (known) return known
    const ready = load(file, encoding)
    made.set(key, ready)
    return ready
  }

  async function load(file: string, encoding: keyof typeof compressions | ''): Promise<ClientFile> {
    const bytes = readFileSync(join(folder, file))
    const type = types[extname(file)] ?? 'application/octet-stream'
    // Files in the version's `app` folder may be cached for a year (31536000 seconds) without
    // asking again; others, such as `index.html`, must be revalidated, so a new build is noticed.
    const isHashed = file.startsWith(`/${version}/app/`)
    const headers = {
      'Content-Type': type,
      'Cache-Control': isHashed ? 'public, max-age=31536000, immutable' : 'no-cache',
    }
    if (!encoding || !compressible.test(type)) return { headers, bytes }
    return {
      headers: { ...headers, 'Content-Encoding': encoding },
      bytes: await compressions[encoding](bytes),
    }
  }
}
