/*
 * Packs named contents into one archive in memory: a local header and the deflated bytes for each
 * file, then the directory of the files, then the end record. One loop fills both lists in step,
 * and `offset` ties them together.
 */
import { crc32, deflateRawSync } from 'node:zlib'

/** A zip archive; Word and Excel files are zip archives too. */
export function zip(files: Record<string, string | Buffer>): Buffer {
  const entries: Buffer[] = []
  const directory: Buffer[] = []
  let offset = 0
  for (const [name, content] of Object.entries(files)) {
    const bytes = Buffer.from(content)
    const packed = deflateRawSync(bytes)
    const path = Buffer.from(name)
    // The local header and the directory entry have these 26 bytes in common, so both use this
    // buffer. Bytes that aren't set stay 0.
    const facts = Buffer.alloc(26)
    facts.writeUInt16LE(20, 0)
    facts.writeUInt16LE(namesInUtf8, 2)
    facts.writeUInt16LE(deflated, 4)
    facts.writeUInt16LE(firstOfJanuary1980, 8)
    facts.writeUInt32LE(crc32(bytes), 10)
    facts.writeUInt32LE(packed.length, 14)
    facts.writeUInt32LE(bytes.length, 18)
    facts.writeUInt16LE(path.length, 22)
    const place = Buffer.alloc(14)
    place.writeUInt32LE(offset, 10)
    entries.push(Buffer.from('PK\x03\x04'), facts, path, packed)
    directory.push(Buffer.from('PK\x01\x02\x14\x00'), facts, place, path)
    // The 4 is the signature's length. The sum must match what went into `entries`, as the next
    // directory entry points there.
    offset += 4 + facts.length + path.length + packed.length
  }
  const listed = Buffer.concat(directory)
  const end = Buffer.alloc(22)
  end.write('PK\x05\x06')
  end.writeUInt16LE(Object.keys(files).length, 8)
  end.writeUInt16LE(Object.keys(files).length, 10)
  end.writeUInt32LE(listed.length, 12)
  end.writeUInt32LE(offset, 16)
  return Buffer.concat([...entries, listed, end])
}

const namesInUtf8 = 0x0800
const deflated = 8
const firstOfJanuary1980 = 0x21
