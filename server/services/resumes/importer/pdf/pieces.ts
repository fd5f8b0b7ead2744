/** A text on a page of a PDF. */
export interface Piece {
  text: string
  x: number
  end: number
  y: number
  size: number
  font?: string
}

/** What is drawn on a page, as boxes. A line is a narrow one. */
export interface Box { left: number, right: number, bottom: number, top: number }

/** Pieces one after the other, parted where one doesn't belong to those before it. */
function parted(pieces: Piece[], belongs: (piece: Piece, before: Piece[]) => boolean) {
  const groups: Piece[][] = []
  for (const piece of pieces) {
    const last = groups.at(-1)
    if (last && belongs(piece, last))
      last.push(piece)
    else
      groups.push([piece])
  }
  return groups
}

/** Pieces on one height, from left to right, from the top to the bottom. */
export function rowsOf(pieces: Piece[]) {
  const isBeside = ({ y, size }: Piece, [first]: Piece[]) => Math.abs(first.y - y) < Math.min(first.size, size) * 0.5
  return parted(pieces.toSorted((a, b) => b.y - a.y), isBeside).map(row => row.sort((a, b) => a.x - b.x))
}

/** What belongs together in a row. `apart` is wider than between words, in sizes of the letters. */
export const runsOf = (row: Piece[], apart = 1.6) =>
  parted(row, ({ x, size }, before) => x - before.at(-1)!.end <= Math.min(size, before.at(-1)!.size) * apart)

const chinese = '[\\u3000-\\u9FFF\\uFF00-\\uFFEF]'
export const chineseEnd = new RegExp(`${chinese}$`)
export const chineseStart = new RegExp(`^${chinese}`)

function written(run: Piece[]) {
  return run.map((piece, index) => {
    const before = run[index - 1]
    // Letters that aren't both Latin ones stand a little apart by themselves.
    const least = before && !before.text.endsWith('/') && (chineseEnd.test(before.text) || chineseStart.test(piece.text)) ? 0.21 : 0.15
    return before && piece.x - before.end > piece.size * least ? ` ${piece.text}` : piece.text
  }).join('')
}

/** The texts that stand apart in a row. */
export const textOf = (row: Piece[]) => runsOf(row).map(run => written(run))
