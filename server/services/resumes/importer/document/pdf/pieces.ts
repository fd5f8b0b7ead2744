/** A text on a page of a PDF. */
export interface Piece {
  text: string
  x: number
  end: number
  y: number
  size: number
  font?: string
}

/** A box or a line that is drawn on a page. A line is a narrow box. */
export interface Box { left: number, right: number, bottom: number, top: number }

/** Groups consecutive pieces that belong together. */
function grouped(pieces: Piece[], belongs: (piece: Piece, before: Piece[]) => boolean) {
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

/** The rows of a page from top to bottom, each from left to right. */
export function rowsOf(pieces: Piece[]) {
  const isBeside = ({ y, size }: Piece, [first]: Piece[]) => Math.abs(first.y - y) < Math.min(first.size, size) * 0.5
  return grouped(pieces.toSorted((a, b) => b.y - a.y), isBeside).map(row => row.sort((a, b) => a.x - b.x))
}

const chinese = '[\\u3000-\\u9FFF\\uFF00-\\uFFEF]'
export const chineseEnd = new RegExp(`${chinese}$`)
export const chineseStart = new RegExp(`^${chinese}`)

/** The groups of a row. `apart` is the largest gap within a group, relative to the font size. */
export const runsOf = (row: Piece[], apart = 1.6) =>
  grouped(row, ({ x, size, text }, before) => {
    const last = before.at(-1)!
    const [smaller, larger] = [size, last.size].sort((a, b) => a - b)
    // A name in large letters and the job title beside it are two groups. Latin words may contain small capitals.
    const isApart = chineseEnd.test(last.text) && chineseStart.test(text) && larger >= smaller * 1.35
    return !isApart && x - last.end <= smaller * apart
  })

function textOfRun(run: Piece[]) {
  return run.map((piece, index) => {
    const before = run[index - 1]
    // Next to Chinese characters, a small gap isn't a space yet.
    const least = before && !before.text.endsWith('/') && (chineseEnd.test(before.text) || chineseStart.test(piece.text)) ? 0.21 : 0.15
    return before && piece.x - before.end > piece.size * least ? ` ${piece.text}` : piece.text
  }).join('')
}

/** The texts of a row, split at wide gaps. */
export const textsOf = (row: Piece[]) => runsOf(row).map(run => textOfRun(run))
