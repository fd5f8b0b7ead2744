import { maxPictureChunks } from '../limits'

/** Reads width and height from the beginning of a file. */
const sizes: Record<string, (bytes: Buffer) => number[]> = {
  '.png': bytes => [bytes.readUInt32BE(16), bytes.readUInt32BE(20)],
  '.gif': bytes => [bytes.readUInt16LE(6), bytes.readUInt16LE(8)],
  '.webp': (bytes) => {
    const kind = bytes.toString('latin1', 12, 16)
    if (kind === 'VP8X')
      return [bytes.readUIntLE(24, 3) + 1, bytes.readUIntLE(27, 3) + 1]
    if (kind === 'VP8L')
      return [(bytes.readUInt32LE(21) & 0x3FFF) + 1, (bytes.readUInt32LE(21) >>> 14 & 0x3FFF) + 1]
    return [bytes.readUInt16LE(26) & 0x3FFF, bytes.readUInt16LE(28) & 0x3FFF]
  },
  '.jpg': (bytes) => {
    // Skips from segment to segment until the one that contains the picture's size.
    for (let offset = 2, parts = 0; parts < maxPictureChunks; offset += 2 + bytes.readUInt16BE(offset + 2), parts++) {
      if (/^ffc[0-35-79abd-f]$/.test(bytes.toString('hex', offset, offset + 2)))
        return [bytes.readUInt16BE(offset + 5), bytes.readUInt16BE(offset + 7)]
    }
    return [Infinity, Infinity]
  },
}
sizes['.jpeg'] = sizes['.jpg']

/** The number of pixels of a picture; undefined if the file doesn't tell. */
export function pixelCount(bytes: Buffer, type: string) {
  try {
    const [width, height] = sizes[type](bytes)
    return width * height
  }
  catch {
    return undefined
  }
}
