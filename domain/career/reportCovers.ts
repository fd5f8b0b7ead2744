/** A cover for exported reports. */
export interface ReportCover {
  id: number
  name: string
  /** Colours as RRGGBB: `dark` for the coloured area, `paper` for the rest of the cover. */
  dark: string
  accent: string
  paper: string
  /** The coloured area: a band on the left, the top of the page, the whole page, or a frame. */
  form: 'band' | 'top' | 'full' | 'frame'
}

const cover = (
  id: number,
  name: string,
  form: ReportCover['form'],
  dark: string,
  accent: string,
  paper = 'FFFFFF',
): ReportCover => ({ id, name, form, dark, accent, paper })

export const wordCovers = [
  cover(1, '砖红', 'band', 'A83224', 'F2B8AC'),
  cover(3, '深海', 'top', '17466B', '9CC7E6'),
  cover(5, '松绿', 'full', '1D5A49', 'A9D8C4'),
  cover(6, '墨框', 'frame', '2B3038', 'C9CED6'),
  cover(9, '青柠', 'band', '4C6620', 'CBE09B', 'FBFCF6'),
  cover(12, '暮紫', 'top', '503C78', 'CBBDEB'),
]
export const slideCovers = [
  cover(1, '砖红', 'band', 'A83224', 'F2B8AC'),
  cover(2, '深海', 'full', '17466B', '9CC7E6'),
  cover(3, '松绿', 'top', '1D5A49', 'A9D8C4'),
  cover(4, '墨框', 'frame', '2B3038', 'C9CED6'),
  cover(5, '暮紫', 'full', '503C78', 'CBBDEB'),
  cover(6, '青柠', 'band', '4C6620', 'CBE09B', 'FBFCF6'),
]

export const coverTitle = (userName: string) => userName ? `${userName}的职业规划` : '我的职业规划'
