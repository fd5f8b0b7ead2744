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

/** Pieces on one height, from left to right, from the top to the bottom. */
export function rowsOf(pieces: Piece[]): Piece[][] {
  const rows: Piece[][] = []
  for (const piece of [...pieces].sort((a, b) => b.y - a.y)) {
    const row = rows.at(-1)
    if (row && Math.abs(row[0].y - piece.y) < Math.min(row[0].size, piece.size) * 0.5)
      row.push(piece)
    else
      rows.push([piece])
  }
  return rows.map(row => row.sort((a, b) => a.x - b.x))
}

/** What belongs together in a row. `apart` is wider than between words, in sizes of the letters. */
export function runsOf(row: Piece[], apart = 1.6): Piece[][] {
  const runs: Piece[][] = []
  for (const piece of row) {
    const last = runs.at(-1)
    if (last && piece.x - last.at(-1)!.end <= Math.min(piece.size, last.at(-1)!.size) * apart)
      last.push(piece)
    else
      runs.push([piece])
  }
  return runs
}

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
