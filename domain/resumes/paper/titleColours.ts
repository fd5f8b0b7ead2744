import type { ResumeStyle } from '../../records'

/** The colours for section titles. Resumes store the position of a colour in its list, starting at 1. */
export const titleColours = {
  fontColor: ['#000000', '#8E8E8E', '#2864B7', '#2A65C0', '#146292', '#0B808A', '#078A75', '#3EB372', '#F3DE4C', '#CF8425', '#C4453D', '#FFFFFF'],
  titleBackgroundFontColor: [
    '#FFFFFF',
    '#8E8E8E',
    '#2864B7',
    '#2A65C0',
    '#146292',
    '#0B808A',
    '#078A75',
    '#3EB372',
    '#F3DE4C',
    '#CF8425',
    '#C4453D',
    '#000000',
  ],
  titleLineColor: ['#000000', '#8E8E8E', '#2864B7', '#5691EB', '#52B2EC', '#30C2CE', '#0DCEB0', '#3EB372', '#839E7E', '#F3DE4C', '#EFAD5A', '#EE625A'],
} as const

type TitleStyle = Pick<ResumeStyle, 'bigTitle' | keyof typeof titleColours>

/** The colours of section titles: `line` is for the underline, the background or the block. */
export function titleColoursOf(style: TitleStyle) {
  const colour = (field: keyof typeof titleColours) => titleColours[field][style[field] - 1] ?? titleColours[field][0]
  return {
    text: colour(style.bigTitle === 1 ? 'titleBackgroundFontColor' : 'fontColor'),
    line: colour('titleLineColor'),
  }
}
