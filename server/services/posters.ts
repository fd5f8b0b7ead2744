import type { ShownEvaluation, TutorInfo } from '@domain/records'
import { qrCode } from '@domain/qrCode'
import QRCode from 'qrcode'

/** A QR code as a PNG. */
export const qrCodePicture = (address: string) => QRCode.toBuffer(address, { width: 480, margin: 1, errorCorrectionLevel: 'M' })

/** A QR code as an SVG path, `size` wide. */
export function qrCodePath(address: string, x: number, y: number, size: number) {
  const { dots, size: count } = qrCode(address)
  return `<path transform="translate(${x} ${y}) scale(${size / count})" d="${dots}"/>`
}

/**
 * The font size at which a text fits into a width, `size` at most. Lower-case letters are little more than half as wide
 * as Chinese characters.
 */
export const fittingSize = (text: string, size: number, width: number) =>
  Math.min(size, Math.floor(width / (text.length - 0.4 * (text.match(/[a-z\s]/g)?.length ?? 0))))

/**
 * Splits a text into lines. No line begins with a punctuation mark such as a comma or a closing bracket, or ends with
 * an opening bracket or quotation mark.
 */
const linesOf = (text: string, length: number) =>
  text.replace(/\s+/g, ' ').match(new RegExp(`.{1,${length - 1}}[^“‘（《][，。！？；：、”’）》]{0,2}|.+`, 'gu')) ?? []

const escaped = (text: string) => text.replace(/[&<>"]/g, char => `&#${char.charCodeAt(0)};`)

/** The colours of the background gradient, the accent colour, and the slogan on tutors' posters. */
const styles = [
  { from: '#FF9A7B', to: '#F75A45', accent: '#F75A45', words: ['求职路上', '有人与你同行'] },
  { from: '#6FB4FF', to: '#3F6BF5', accent: '#3F6BF5', words: ['简历改一改', '机会多几倍'] },
  { from: '#A58BFF', to: '#6A4FE0', accent: '#6A4FE0', words: ['面试前', '先和我练一遍'] },
  { from: '#4FCB9B', to: '#1B8F62', accent: '#1B8F62', words: ['方向不清楚？', '我们聊一聊'] },
  { from: '#3A4152', to: '#1F2430', accent: '#C79A4B', words: ['少走弯路', '早点上岸'] },
]

export interface Poster {
  /** Two lines of text at the top of the poster. */
  words: readonly string[]
  /** A round picture, or else `mark`, a short text in its place. */
  picture?: string
  mark?: string
  title: string
  text: string
  /** The address in the QR code, and the text below the code. */
  address: string
  caption: string
}

/** The numbers of the styles. */
export const posterStyles = { red: 1, blue: 2, violet: 3, green: 4, dark: 5 } as const

/** An SVG poster in one of five styles, with a QR code. */
export function poster({ words, picture, mark = '', title, text, address, caption }: Poster, style: number) {
  const { from, to, accent } = styles[(style - 1) % styles.length] ?? styles[0]
  // A text that would be too small on one line is split into two lines.
  const lines = fittingSize(text, 14, 310) < 10 ? linesOf(text, Math.ceil(text.length / 2) + 1) : [text]
  const extraHeight = 10 * (lines.length - 1)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="375" height="600" viewBox="0 0 375 600" style="display:block">
<defs><linearGradient id="ground" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient><clipPath id="round"><circle cx="187.5" cy="262" r="56"/></clipPath></defs>
<rect width="375" height="600" fill="url(#ground)"/><circle cx="330" cy="50" r="120" fill="#fff" opacity=".1"/><circle cx="30" cy="560" r="110" fill="#fff" opacity=".08"/>
${words.map((line, index) => `<text x="32" y="${84 + 44 * index}" font-size="${line.length > 9 ? 22 : 32}" font-weight="700" fill="#fff">${escaped(line)}</text>`).join('')}
<rect x="24" y="206" width="327" height="360" rx="20" fill="#fff"/><circle cx="187.500" cy="262" r="61" fill="#fff"/>
${picture ? `<image href="${escaped(picture)}" x="131.500" y="206" width="112" height="112" preserveAspectRatio="xMidYMid slice" clip-path="url(#round)"/>` : `<circle cx="187.500" cy="262" r="54" fill="${accent}" opacity=".12"/><text x="187.500" y="273" font-size="${fittingSize(mark, 30, 120)}" font-weight="700" text-anchor="middle" fill="${accent}">${escaped(mark)}</text>`}
<text x="187.500" y="352" font-size="${fittingSize(title, 24, 300)}" font-weight="700" text-anchor="middle" fill="#1F2329">${escaped(title)}</text>
${lines.map((line, index) => `<text x="187.500" y="${378 + 17 * index - extraHeight / 2}" font-size="${fittingSize(lines[0], 14, 310)}" text-anchor="middle" fill="#5A6069">${escaped(line)}</text>`).join('')}
${qrCodePath(address, 133, 398 + extraHeight, 109)}
<text x="187.500" y="${538 + extraHeight}" font-size="13" text-anchor="middle" fill="${accent}">${escaped(caption)}</text></svg>`
}

/** A tutor's poster, with a QR code for their page. */
export function tutorPoster({ tutorNameEn, job, photo }: TutorInfo, posterType: number, address: string) {
  const { words } = styles[(posterType - 1) % styles.length] ?? styles[0]
  // Sample pictures are part of the app, all others were uploaded.
  const picture = photo && (photo.includes('/') ? `/images/${photo}` : `/file/images/${photo}`)
  const [mark] = tutorNameEn
  return poster({ words, picture, mark, title: tutorNameEn, text: job, address, caption: '扫码查看我的服务主页' }, posterType)
}

/** A poster with a buyer's review of a tutor. */
export function evaluationPoster(
  { userName, userScore, userEvaluation, goodsName }: ShownEvaluation,
  { tutorNameEn, job }: TutorInfo,
  address: string,
) {
  const { from, to, accent } = styles[0]
  const lines = linesOf(userEvaluation, 17).slice(0, 13)
  const jobLines = linesOf(job, 13)
  const buyer = `${userName} · ${goodsName}`
  const height = 26 * lines.length
  const nameAt = height + 240 - 4 * jobLines.length
  return `<svg xmlns="http://www.w3.org/2000/svg" width="375" height="${height + 356}" viewBox="0 0 375 ${height + 356}" style="display:block">
<defs><linearGradient id="ground" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
<rect width="375" height="100%" fill="url(#ground)"/><circle cx="330" cy="50" r="120" fill="#fff" opacity=".1"/>
<text x="32" y="66" font-size="28" font-weight="700" fill="#fff">学员这样说</text>
<rect x="24" y="92" width="327" height="${height + 240}" rx="20" fill="#fff"/>
${[0, 1, 2, 3, 4].map(star => `<path transform="translate(${48 + 24 * star} 114)" fill="${star < userScore ? accent : '#DFE3E8'}" d="M10 0l3.100 6.300 6.900 1-5 4.900 1.200 6.900L10 15.800l-6.200 3.300L5 12.200 0 7.300l6.900-1z"/>`).join('')}
${lines.map((line, index) => `<text x="48" y="${166 + 26 * index}" font-size="16" fill="#1F2329">${escaped(line)}</text>`).join('')}
<text x="48" y="${height + 164}" font-size="${fittingSize(buyer, 13, 279)}" fill="#6C727C">${escaped(buyer)}</text>
<line x1="48" x2="327" y1="${height + 186}" y2="${height + 186}" stroke="#EEF0F2"/>
<text x="48" y="${nameAt}" font-size="${fittingSize(tutorNameEn, 20, 176)}" font-weight="700" fill="#1F2329">${escaped(tutorNameEn)}</text>
${jobLines.map((line, index) => `<text x="48" y="${nameAt + 22 + 16 * index}" font-size="12" fill="#5A6069">${escaped(line)}</text>`).join('')}
<text x="48" y="${nameAt + 28 + 16 * jobLines.length}" font-size="12" fill="${accent}">扫码查看服务主页</text>
${qrCodePath(address, 232, height + 206, 95)}</svg>`
}
