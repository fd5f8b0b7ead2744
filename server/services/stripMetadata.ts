import { crc32 } from 'node:zlib'
import { maxPictureChunks } from '../limits'

/** The orientation of a picture according to its Exif data, from 1 to 8. */
function orientationOf(exif: Buffer) {
  const isIntel = exif.toString('latin1', 0, 2) === 'II'
  const readNumber = (offset: number, length: number) =>
    offset + length > exif.length ? 0 : isIntel ? exif.readUIntLE(offset, length) : exif.readUIntBE(offset, length)
  const first = readNumber(4, 4) + 2
  // The file may claim more entries than it has.
  const end = Math.min(first + readNumber(first - 2, 2) * 12, exif.length)
  for (let offset = first; offset < end; offset += 12) {
    // Browsers only respect an orientation that is a single 16-bit number.
    if (readNumber(offset, 2) === 0x0112 && readNumber(offset + 2, 2) === 3 && readNumber(offset + 4, 4) === 1)
      return readNumber(offset + 8, 2)
  }
  return 1
}

/** Overwrites all Exif data but the orientation. */
function keepOrientationOnly(exif: Buffer) {
  const orientation = orientationOf(exif).toString(16).padStart(4, '0')
  exif.fill(0)
  exif.write(`4d4d002a0000000800010112000300000001${orientation}`, 'hex')
}

const isSegmentMarker = (byte: number) => byte >= 0xC0 && byte < 0xFF && !(byte >= 0xD0 && byte < 0xD8)

/** The start of the next JPEG segment. Before it there is image data, or padding that some cameras write. */
function nextSegment(bytes: Buffer, offset: number) {
  while (offset < bytes.length && !(bytes[offset] === 0xFF && isSegmentMarker(bytes[offset + 1])))
    offset++
  return offset
}

const empty = Buffer.alloc(0)

/** For each format, yields the chunks with the image, its colours and its orientation. Other chunks become empty. */
const formats: Record<string, (bytes: Buffer) => Iterable<Buffer>> = {
  '.png': function* (bytes) {
    yield bytes.subarray(0, 8)
    for (let offset = 8, name = ''; offset < bytes.length && name !== 'IEND';) {
      const part = bytes.subarray(offset, offset + 12 + bytes.readUInt32BE(offset))
      name = part.toString('latin1', 4, 8)
      if (name === 'eXIf') {
        keepOrientationOnly(part.subarray(8, -4))
        part.writeUInt32BE(crc32(part.subarray(4, -4)), part.length - 4)
      }
      yield /^(?:[A-Z]|tRNS|gAMA|cHRM|sRGB|iCCP|cICP|mDCV|cLLI|sBIT|bKGD|pHYs|acTL|fcTL|fdAT|eXIf)/.test(name) ? part : empty
      offset += part.length
    }
  },
  // Metadata is overwritten, not removed, because the file's header contains the length of the file.
  '.webp': function* (bytes) {
    yield bytes.subarray(0, 12)
    for (let offset = 12; offset < bytes.length;) {
      const name = bytes.toString('latin1', offset, offset + 4)
      const content = bytes.subarray(offset + 8, offset + 8 + bytes.readUInt32LE(offset + 4))
      if (name === 'EXIF')
        keepOrientationOnly(content)
      else if (!/^(?:VP8|ICCP|ALPH|AN)/.test(name))
        content.fill(0)
      const end = offset + 8 + content.length + content.length % 2
      yield bytes.subarray(offset, end)
      offset = end
    }
  },
  '.jpg': function* (bytes) {
    yield bytes.subarray(0, 2)
    let offset = nextSegment(bytes, 2)
    while (bytes.readUInt16BE(offset) !== 0xFFDA) {
      const part = bytes.subarray(offset, offset + 2 + bytes.readUInt16BE(offset + 2))
      const start = part.toString('latin1', 0, 16)
      if (/^\xFF\xE1..Exif/s.test(start))
        keepOrientationOnly(part.subarray(10))
      yield /^\xFF(?:[\xC0-\xDF]|\xE0..JFIF|\xE1..Exif|\xE2..ICC_PROFILE|\xEE..Adobe)/s.test(start) ? part : empty
      offset = nextSegment(bytes, offset + part.length)
    }
    // Some phones append another picture or a video. Segments are skipped one by one, as their content may look like
    // the end of the image.
    let end = offset
    while (end < bytes.length && bytes[end + 1] !== 0xD9)
      end = nextSegment(bytes, end + 2 + bytes.readUInt16BE(end + 2))
    yield bytes.subarray(offset, end + 2)
  },
}
formats['.jpeg'] = formats['.jpg']

/** Removes metadata from a picture, such as the place, time and camera. An unreadable file stays as it is. */
export function stripMetadata(bytes: Buffer, type: string) {
  // Copies each chunk at once, as millions of them would fill the memory.
  const image = Buffer.alloc(bytes.length)
  let length = 0
  let parts = 0
  try {
    for (const part of formats[type](bytes)) {
      if (++parts > maxPictureChunks)
        return bytes
      length += part.copy(image, length)
    }
    return image.subarray(0, length)
  }
  catch {
    return bytes
  }
}
