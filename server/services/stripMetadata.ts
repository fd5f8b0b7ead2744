import { crc32 } from 'node:zlib'
import { mostPictureParts } from '../limits'

/** The number by which Exif says which side of a picture is up. */
function sideUp(exif: Buffer) {
  const isIntel = exif.toString('latin1', 0, 2) === 'II'
  const read = (at: number, length: number) =>
    at + length > exif.length ? 0 : isIntel ? exif.readUIntLE(at, length) : exif.readUIntBE(at, length)
  const first = read(4, 4) + 2
  // It may announce more entries than it has.
  const end = Math.min(first + read(first - 2, 2) * 12, exif.length)
  for (let at = first; at < end; at += 12) {
    // Browsers heed it only as one short number.
    if (read(at, 2) === 0x0112 && read(at + 2, 2) === 3 && read(at + 4, 4) === 1)
      return read(at + 8, 2)
  }
  return 1
}

/** Leaves nothing else in it. */
function clear(exif: Buffer) {
  const side = sideUp(exif).toString(16).padStart(4, '0')
  exif.fill(0)
  exif.write(`4d4d002a0000000800010112000300000001${side}`, 'hex')
}

const beginsPart = (byte: number) => byte >= 0xC0 && byte < 0xFF && !(byte >= 0xD0 && byte < 0xD8)

/** Where the next part of a JPEG begins: before it lies the image, or what some cameras leave between them. */
function nextPart(bytes: Buffer, at: number) {
  while (at < bytes.length && !(bytes[at] === 0xFF && beginsPart(bytes[at + 1])))
    at++
  return at
}

const nothing = Buffer.alloc(0)

/**
 * Of each format the parts that make up the image and its colours, and tell which side is up. In place of each other
 * one comes nothing.
 */
const formats: Record<string, (bytes: Buffer) => Iterable<Buffer>> = {
  '.png': function* (bytes) {
    yield bytes.subarray(0, 8)
    for (let at = 8, name = ''; at < bytes.length && name !== 'IEND';) {
      const part = bytes.subarray(at, at + 12 + bytes.readUInt32BE(at))
      name = part.toString('latin1', 4, 8)
      if (name === 'eXIf') {
        clear(part.subarray(8, -4))
        part.writeUInt32BE(crc32(part.subarray(4, -4)), part.length - 4)
      }
      yield /^(?:[A-Z]|tRNS|gAMA|cHRM|sRGB|iCCP|cICP|mDCV|cLLI|sBIT|bKGD|pHYs|acTL|fcTL|fdAT|eXIf)/.test(name) ? part : nothing
      at += part.length
    }
  },
  // The file names its length, and that stays.
  '.webp': function* (bytes) {
    yield bytes.subarray(0, 12)
    for (let at = 12; at < bytes.length;) {
      const name = bytes.toString('latin1', at, at + 4)
      const content = bytes.subarray(at + 8, at + 8 + bytes.readUInt32LE(at + 4))
      if (name === 'EXIF')
        clear(content)
      else if (!/^(?:VP8|ICCP|ALPH|AN)/.test(name))
        content.fill(0)
      const end = at + 8 + content.length + content.length % 2
      yield bytes.subarray(at, end)
      at = end
    }
  },
  '.jpg': function* (bytes) {
    yield bytes.subarray(0, 2)
    let at = nextPart(bytes, 2)
    while (bytes.readUInt16BE(at) !== 0xFFDA) {
      const part = bytes.subarray(at, at + 2 + bytes.readUInt16BE(at + 2))
      const start = part.toString('latin1', 0, 16)
      if (/^\xFF\xE1..Exif/s.test(start))
        clear(part.subarray(10))
      yield /^\xFF(?:[\xC0-\xDF]|\xE0..JFIF|\xE1..Exif|\xE2..ICC_PROFILE|\xEE..Adobe)/s.test(start) ? part : nothing
      at = nextPart(bytes, at + part.length)
    }
    // Some phones put another picture behind the image, or a film. Parts within the image may hold what ends it.
    let end = at
    while (end < bytes.length && bytes[end + 1] !== 0xD9)
      end = nextPart(bytes, end + 2 + bytes.readUInt16BE(end + 2))
    yield bytes.subarray(at, end + 2)
  },
}
formats['.jpeg'] = formats['.jpg']

/**
 * A picture without what else its file tells: where, when and with what it was taken, and by whom. One that can't be
 * read stays as it is.
 */
export function stripMetadata(bytes: Buffer, type: string) {
  // Millions of parts would fill the memory if they were collected first.
  const image = Buffer.alloc(bytes.length)
  let length = 0
  let parts = 0
  try {
    for (const part of formats[type](bytes)) {
      if (++parts > mostPictureParts)
        return bytes
      length += part.copy(image, length)
    }
    return image.subarray(0, length)
  }
  catch {
    return bytes
  }
}
