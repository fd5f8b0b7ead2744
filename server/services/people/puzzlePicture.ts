import { randomInt } from 'node:crypto'
import { deflateSync } from 'node:zlib'

/** Sizes in CSS pixels. The pictures have twice the resolution. */
export const puzzle = { width: 330, height: 155, size: 46 }
const scale = 2

type Colour = [number, number, number]
const palettes: { sky: [Colour, Colour], sun: Colour, hills: Colour[] }[] = [
  {
    sky: [
      [255, 214, 186],
      [255, 241, 230],
    ],
    sun: [247, 90, 69],
    hills: [
      [241, 160, 130],
      [205, 112, 110],
      [128, 76, 104],
      [72, 52, 84],
    ],
  },
  {
    sky: [
      [178, 214, 240],
      [238, 247, 252],
    ],
    sun: [255, 246, 214],
    hills: [
      [150, 194, 204],
      [98, 156, 164],
      [58, 112, 124],
      [34, 72, 88],
    ],
  },
  {
    sky: [
      [206, 198, 240],
      [250, 236, 244],
    ],
    sun: [255, 222, 170],
    hills: [
      [186, 168, 220],
      [140, 124, 190],
      [94, 86, 152],
      [56, 54, 108],
    ],
  },
]

const blend = ([r, g, b]: Colour, other: Colour, share: number): Colour =>
  [r + (other[0] - r) * share, g + (other[1] - g) * share, b + (other[2] - b) * share]

/** A random landscape, so that bots can't collect the pictures with their solutions. */
function landscape() {
  const { sky, sun, hills } = palettes[randomInt(palettes.length)]
  const sunX = randomInt(60, puzzle.width - 60)
  const sunY = randomInt(28, 62)
  const waves = hills.map((_, hill) =>
    [1, 2, 3].map(step => ({
      length: (150 - hill * 18) / step,
      phase: Math.random() * 7,
      height: (11 + hill * 2) / step,
    })),
  )
  // The height of each hill at every column.
  const crests = waves.map((parts, hill) => Array.from({ length: puzzle.width * scale }, (_, x) => {
    const heights = parts.map(({ length, phase, height }) => Math.sin((x / scale / length) * 3 + phase) * height)
    return 60 + hill * 25 + heights.reduce((sum, height) => sum + height, 0)
  }))
  return (x: number, y: number): Colour => {
    const hill = crests.findLastIndex(crest => y > crest[x * scale])
    if (hill >= 0)
      return blend(hills[hill], sky[1], Math.max(0, 0.35 - (y - crests[hill][x * scale]) / 90))
    const glow = Math.hypot(x - sunX, y - sunY)
    return glow < 17 ? sun : blend(blend(sky[0], sky[1], y / 110), sun, Math.max(0, 0.4 - glow / 150))
  }
}

/** The distance of a point from the edge of the piece, a rounded square with a knob and a notch. Negative outside. */
function depth(x: number, y: number) {
  const body = { left: 0, top: 8, size: 37 }
  const edge = Math.min(x - body.left, y - body.top, body.left + body.size - x, body.top + body.size - y)
  const knob = 8.5 - Math.hypot(x - body.size, y - body.top - body.size / 2)
  const notch = Math.hypot(x - body.size / 2, y - body.top) - 8.5
  return Math.min(Math.max(edge, knob), notch)
}

/** The checksum of a PNG chunk. */
function crc(bytes: Buffer) {
  let sum = ~0
  for (const byte of bytes) {
    sum ^= byte
    for (let bit = 0; bit < 8; bit++)
      sum = sum & 1 ? (sum >>> 1) ^ 0xEDB88320 : sum >>> 1
  }
  return ~sum >>> 0
}

function png(width: number, height: number, pixel: (x: number, y: number) => [...Colour, number]) {
  const rows = Buffer.alloc(height * scale * (width * scale * 4 + 1))
  for (let y = 0; y < height * scale; y++) {
    for (let x = 0; x < width * scale; x++)
      rows.set(pixel(x / scale, y / scale), y * (width * scale * 4 + 1) + 1 + x * 4)
  }
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data])
    const length = Buffer.alloc(4)
    const sum = Buffer.alloc(4)
    length.writeUInt32BE(data.length)
    sum.writeUInt32BE(crc(body))
    return Buffer.concat([length, body, sum])
  }
  const head = Buffer.alloc(13)
  head.writeUInt32BE(width * scale, 0)
  head.writeUInt32BE(height * scale, 4)
  head.set([8, 6, 0, 0, 0], 8)
  const file = Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), chunk('IHDR', head), chunk('IDAT', deflateSync(rows)), chunk('IEND', Buffer.alloc(0))])
  return `data:image/png;base64,${file.toString('base64')}`
}

/** The picture with the gap, and the missing piece. */
export function drawPuzzle(left: number, top: number) {
  const colour = landscape()
  return {
    picture: png(puzzle.width, puzzle.height, (x, y) => {
      const inside = depth(x - left, y - top)
      const plain = colour(x, y)
      if (inside <= 0)
        return [...plain, 255]
      return [...blend(plain, inside < 1.2 ? [255, 255, 255] : [30, 30, 40], inside < 1.2 ? 0.75 : 0.5), 255]
    }),
    piece: png(puzzle.size, puzzle.size, (x, y) => {
      const inside = depth(x, y)
      return [
        ...(inside < 1.2 ? blend(colour(x + left, y + top), [255, 255, 255], 0.8) : colour(x + left, y + top)),
        inside > 0 ? 255 : 0,
      ]
    }),
  }
}
