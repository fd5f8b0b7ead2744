import type { ReportContent } from '@domain/career/report'
import type { ReportCover } from '@domain/career/reportCovers'
import type { Slide } from '@domain/career/slides'
import type { CareerPlan } from '@domain/records'
import type PptxGenJS from 'pptxgenjs'
import type { WrittenReport } from './writer'
import { slideCovers } from '@domain/career/reportCovers'
import { inFirstPerson, nextSteps, slidesOf } from '@domain/career/slides'
import { degreeOptions } from '@domain/career/subjects'
import Pptx from 'pptxgenjs'
import { addColumnChart, addRadarChart, createFile, darkText, font, greyText } from './charts'

// Sizes of a wide slide, in inches.
const slideWidth = 13.33
const slideHeight = 7.5
const left = 0.8
const contentWidth = slideWidth - 2 * left
const top = 1.75

/** The width of a text, in Chinese characters. */
const widthOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter.charCodeAt(0) < 256 ? 0.62 : 1), 0)

/** The largest font size with which a text fits into a box, but at least 18. */
function sizeFor(text: string, w: number, h: number, largest = 28) {
  const width = widthOf(text)
  for (let size = largest; size > 18; size--) {
    const perLine = Math.floor(w * 72 / size) - 1
    const lines = text.split('\n').reduce((sum, line) => sum + Math.max(1, Math.ceil([...line].length / perLine)), 0)
    if (Math.max(lines, Math.ceil(width / perLine)) * size * 1.35 <= h * 72)
      return size
  }
  return 18
}

type Place = Record<'x' | 'y' | 'w' | 'h', number>

interface SlideData { slide: PptxGenJS.Slide, cover: ReportCover, content: ReportContent, advice: WrittenReport['advice'] }

const addText = (slide: PptxGenJS.Slide, text: string, { x, y, w, h }: Place, more: PptxGenJS.TextPropsOptions = {}) =>
  slide.addText(text, { x, y, w, h, margin: 0, fontFace: font, fontSize: sizeFor(text, w, h), color: darkText, valign: 'top', ...more })

const addBox = (slide: PptxGenJS.Slide, { x, y, w, h }: Place, colour: string) =>
  slide.addShape('rect', { x, y, w, h, fill: { color: colour }, line: { color: colour, width: 0 } })

function drawCover({ slide, cover: { form, dark, accent, paper } }: SlideData, { title, lines }: Slide) {
  slide.background = { color: form === 'full' ? dark : paper }
  const start = form === 'band' ? 3.2 : 1.3
  if (form === 'band')
    addBox(slide, { x: 0, y: 0, w: 2.2, h: slideHeight }, dark)
  if (form === 'top') {
    addBox(slide, { x: 0, y: 0, w: slideWidth, h: 1.9 }, dark)
    addBox(slide, { x: 0, y: 1.9, w: slideWidth, h: 0.1 }, accent)
  }
  if (form === 'frame')
    slide.addShape('rect', { x: 0.35, y: 0.35, w: slideWidth - 0.7, h: slideHeight - 0.7, line: { color: dark, width: 6 } })
  const colour = form === 'full' ? 'FFFFFF' : darkText
  addText(slide, title, { x: start, y: 2.5, w: slideWidth - start - 0.9, h: 1.2 }, { fontSize: 48, bold: true, color: colour, valign: 'middle' })
  addText(slide, lines[0], { x: start, y: 3.8, w: slideWidth - start - 0.9, h: 0.7 }, { fontSize: 30, color: colour })
  addText(
    slide,
    lines.slice(1).join('\n'),
    { x: start, y: 5.3, w: slideWidth - start - 0.9, h: 1.2 },
    { fontSize: 20, color: form === 'full' ? accent : greyText },
  )
}

function drawGoal({ slide, cover: { dark, accent }, content: { talk } }: SlideData, { lines }: Slide) {
  const y = 2.3
  const w = 3.45
  lines.forEach((name, index) => {
    const x = left + index * (w + 0.69)
    addBox(slide, { x, y, w, h: 1.1 }, dark)
    addText(
      slide,
      name,
      { x: x + 0.1, y, w: w - 0.2, h: 1.1 },
      { fontSize: sizeFor(name, w - 0.4, 0.9, 28), bold: true, color: 'FFFFFF', align: 'center', valign: 'middle' },
    )
    addText(slide, inFirstPerson(talk.intros[index] ?? ''), { x, y: y + 1.3, w, h: 2.1 }, { fontSize: 18, color: greyText })
    if (index)
      slide.addShape('rightArrow', { x: x - 0.57, y: y + 0.37, w: 0.45, h: 0.36, fill: { color: accent } })
  })
}

const addTextBeside = (data: SlideData, lines: string[]) => {
  const place = { x: 8.3, y: top + 0.3, w: slideWidth - left - 8.3, h: 4.8 }
  data.slide.addText(
    lines.map((text, index) => ({ text, options: { bold: index === 0, breakLine: true, paraSpaceAfter: 12 } })),
    {
      ...place,
      margin: 0,
      fontFace: font,
      fontSize: sizeFor(lines.join('\n'), place.w, 4, 24),
      color: darkText,
      valign: 'top',
    },
  )
}

function drawInterests(data: SlideData, { lines }: Slide) {
  const { all } = data.content.interests
  addRadarChart(
    data.slide,
    {
      labels: all.map(({ name, score }) => `${name.replace('型', '')} ${score}`),
      values: all.map(({ score }) => score),
      colour: data.cover.dark,
      size: 18,
    },
    { x: left, y: 1.5, w: 7, h: 5.6 },
  )
  addTextBeside(data, lines)
}

function drawScores(data: SlideData, { lines }: Slide) {
  const { axes } = data.content
  addRadarChart(
    data.slide,
    { labels: axes.map(({ name }) => name), values: axes.map(({ score }) => score), colour: data.cover.dark, size: 16 },
    { x: left, y: 1.5, w: 7.2, h: 5.6 },
  )
  addTextBeside(data, lines)
}

function drawDay({ slide, cover: { dark, accent }, content: { talk } }: SlideData, { lines }: Slide) {
  const isParted = lines.length > 1
  if (isParted)
    addBox(slide, { x: left, y: 2.65, w: contentWidth, h: 0.08 }, accent)
  const w = contentWidth / lines.length
  lines.forEach((text, index) => {
    const x = left + index * w
    if (isParted)
      slide.addShape('ellipse', { x, y: 2.5, w: 0.38, h: 0.38, fill: { color: dark } })
    addText(
      slide,
      text,
      { x, y: isParted ? 3.2 : 2, w: w - 0.35, h: 2.2 },
      { fontSize: sizeFor(text, w - 0.35, 2.1, isParted ? 26 : 34) },
    )
  })
  if (talk.bad)
    addText(slide, `不讨人喜欢的部分：${inFirstPerson(talk.bad)}`, { x: left, y: 5.7, w: contentWidth, h: 1.1 }, { fontSize: 20, color: greyText, valign: 'bottom' })
}

function drawResults({ slide, cover: { accent } }: SlideData, { lines }: Slide) {
  lines.forEach((text, index) => {
    const y = 2 + index * 1.7
    addBox(slide, { x: left, y, w: 0.08, h: 1.4 }, accent)
    addText(slide, text, { x: left + 0.4, y, w: contentWidth - 0.4, h: 1.4 }, { valign: 'middle' })
  })
}

function drawTests({ slide, cover: { dark }, content: { tests } }: SlideData, { lines }: Slide) {
  addColumnChart(
    slide,
    {
      labels: tests.map(({ name }) => name.split('·')[0]),
      values: tests.map(({ right }) => right),
      colour: dark,
      size: 18,
    },
    { x: left, y: 1.7, w: 5.2, h: 4.7 },
    10,
  )
  addText(slide, '每份十题，答对几题', { x: left, y: 6.5, w: 5.2, h: 0.4 }, { fontSize: 18, color: greyText, align: 'center' })
  const text = lines.join('\n')
  addText(
    slide,
    text,
    { x: 6.8, y: 2.1, w: slideWidth - left - 6.8, h: 4.4 },
    { fontSize: sizeFor(text, slideWidth - left - 6.8, 4.2, 26) },
  )
}

function drawPay({ slide, cover: { dark, accent }, content }: SlideData, { lines: [remark] }: Slide) {
  const { pay } = content.talk
  const most = Math.ceil(Math.max(...pay.map(({ to }) => to)) * 1.1)
  const start = 3.4
  const at = (amount: number) => start + amount / most * (slideWidth - left - start - 1.7)
  pay.forEach(({ name, from, to, isOwn }, index) => {
    const y = 2.2 + index * 1.2
    addText(slide, name, { x: left, y, w: 2.4, h: 0.7 }, { fontSize: 22, bold: isOwn, valign: 'middle' })
    addBox(slide, { x: at(from), y, w: at(to) - at(from), h: 0.7 }, isOwn ? dark : accent)
    addText(slide, `${from}-${to}K`, { x: slideWidth - left - 1.5, y, w: 1.5, h: 0.7 }, { fontSize: 20, bold: isOwn, align: 'right', valign: 'middle' })
  })
  addText(slide, remark, { x: left, y: 6.5, w: contentWidth, h: 0.4 }, { fontSize: 18, color: greyText })
}

function drawSteps({ slide, cover: { dark, accent }, content, advice }: SlideData) {
  const steps = nextSteps(content, advice)
  const w = (contentWidth - 0.5 * (steps.length - 1)) / steps.length
  addBox(slide, { x: left, y: 2.15, w: contentWidth, h: 0.08 }, accent)
  steps.forEach(({ title, items }, index) => {
    const x = left + index * (w + 0.5)
    slide.addShape('ellipse', { x, y: 2, w: 0.38, h: 0.38, fill: { color: dark } })
    addText(slide, title, { x, y: 2.55, w, h: 0.5 }, { fontSize: 26, bold: true, color: dark })
    const both = items.slice(0, 2).join('\n')
    const text = inFirstPerson(widthOf(both) < 90 ? both : items[0])
    addText(slide, text, { x, y: 3.3, w, h: 3.6 }, { fontSize: sizeFor(text, w, 3.4, 22), paraSpaceAfter: 10 })
  })
}

const drawSlide: Record<Slide['key'], (data: SlideData, slide: Slide) => void> = {
  cover: drawCover,
  goal: drawGoal,
  interests: drawInterests,
  scores: drawScores,
  day: drawDay,
  done: drawResults,
  tests: drawTests,
  pay: drawPay,
  steps: drawSteps,
}

/** Creates slides for a talk about the report. The speaker's notes have the texts of the report. */
export async function writeSlides(plan: CareerPlan, { content, advice }: WrittenReport, coverId: number) {
  const cover = slideCovers.find(({ id }) => id === coverId) ?? slideCovers[0]
  const deck = new Pptx()
  deck.layout = 'LAYOUT_WIDE'
  deck.title = '职业规划'
  deck.author = plan.userName
  deck.subject = ''
  deck.company = ''
  deck.theme = { headFontFace: font, bodyFontFace: font }
  deck.defineSlideMaster({
    title: 'page',
    background: { color: cover.paper },
    objects: [
      { rect: { x: 0, y: 0, w: 0.22, h: slideHeight, fill: { color: cover.dark } } },
      {
        placeholder: {
          options: {
            name: 'title',
            type: 'title',
            x: left,
            y: 0.5,
            w: contentWidth,
            h: 0.95,
            margin: 0,
            fontFace: font,
            fontSize: 34,
            bold: true,
            color: darkText,
            align: 'left',
            valign: 'middle',
          },
          text: '',
        },
      },
    ],
  })
  const about = [plan.schoolName, degreeOptions.find(({ id }) => id === plan.eduBackground)?.name, plan.gradeName].filter(Boolean).join(' · ')
  for (const page of slidesOf(plan.userName, content, advice, about)) {
    const slide = page.key === 'cover' ? deck.addSlide() : deck.addSlide({ masterName: 'page' })
    if (page.key !== 'cover')
      slide.addText(page.title, { placeholder: 'title' })
    drawSlide[page.key]({ slide, cover, content, advice }, page)
    if (page.notes)
      slide.addNotes(page.notes)
  }
  return createFile(deck)
}
