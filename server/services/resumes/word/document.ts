/*
 * Turns a resume tree and the measured layout of its pages into an editable Word file.
 * `createWordFile` first tightens the spacing of a one-page resume, and the styles, head and
 * sections all build on that adjusted tree. Positions come from the layout in px and are converted
 * to Word's units here. Backgrounds and pictures float at fixed places on the page, apart from the
 * flow of the text.
 */
import type { ResumeTree } from '@domain/resumes/paper/tree'
import type { ILevelsOptions } from 'docx'
import type { Box, PageLayout } from './pageLayout'
import { readable } from '@domain/resumes/paper/colours'
import { fontOf } from '@domain/resumes/paper/fonts'
import { leadingOf } from '@domain/resumes/paper/style'
import {
  AlignmentType,
  Document,
  Header,
  HorizontalPositionRelativeFrom,
  ImageRun,
  LevelFormat,
  LineRuleType,
  Packer,
  Paragraph,
  TextWrappingType,
  VerticalPositionRelativeFrom,
} from 'docx'
import { headOf, textStyle } from './head'
import { sectionsOf } from './sections'
import { titleForm } from './titles'
import { colour, halfPoints, language, twips, withoutControlCharacters } from './units'

// A4, in twips and in px.
const paper = { width: 11906, height: 16838 }
const page: Box = { x: 0, y: 0, width: 794, height: 1123 }

/**
 * Each level hangs its marker 230 twips left of its text: level 0 has the marker at 0 and text at
 * 230, level 2 has them at 460 and 690.
 */
const levels = (form: (level: number) => Pick<ILevelsOptions, 'format' | 'text'>, color: string): ILevelsOptions[] =>
  [0, 1, 2, 3, 4, 5].map(level => ({
    level,
    ...form(level),
    alignment: AlignmentType.LEFT,
    style: { run: { color }, paragraph: { indent: { left: 230 * (level + 1), hanging: 230 } } },
  }))

/** A picture at its place on the page. Each needs an id of its own. */
function picture(id: number, data: Buffer, { x, y, width, height }: Box, behindDocument = false) {
  // Word positions drawings in EMU, 9525 to a px at 96 dpi, and takes whole numbers only.
  const offset = (px: number) => Math.round(px * 9525)
  return new ImageRun({
    type: 'png',
    data,
    transformation: { width, height },
    altText: { id: String(id), name: `图片${id}` },
    floating: {
      behindDocument,
      horizontalPosition: { relative: HorizontalPositionRelativeFrom.PAGE, offset: offset(x) },
      verticalPosition: { relative: VerticalPositionRelativeFrom.PAGE, offset: offset(y) },
      wrap: { type: TextWrappingType.NONE },
    },
  })
}

/**
 * Word breaks some lines differently, and its fonts may be higher. A resume of one page gets tighter lines, so that it
 * still fits.
 */
function fitOnePage(tree: ResumeTree, { isOnePage, body }: PageLayout, margin: number): ResumeTree {
  const { fontSize, lineHeight, moduleMargins } = tree.style
  // Space from the top of the body to the bottom margin, less two lines in reserve, over the
  // body's height plus 5%. With a margin of 57, `body.y` 150, font size 14 and height 900, that is
  // 888 / 945, or about 0.94. The cap of 1 keeps short resumes from being stretched.
  const scale = Math.min(1, (page.height - margin - body.y - 2 * fontSize) / (body.height * 1.05))
  return isOnePage
    ? { ...tree, style: { ...tree.style, lineHeight: lineHeight * scale, moduleMargins: moduleMargins * scale } }
    : tree
}

/** The styles that all others build on. Some programs can't read files without a default paragraph style. */
const baseStyles = [
  '<w:styles xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main">',
  '<w:style w:type="paragraph" w:default="1" w:styleId="Normal"><w:name w:val="Normal"/><w:qFormat/></w:style>',
  '<w:style w:type="character" w:default="1" w:styleId="DefaultParagraphFont"><w:name w:val="Default Paragraph Font"/></w:style>',
  '<w:style w:type="paragraph" w:styleId="Subtitle"><w:name w:val="Subtitle"/><w:basedOn w:val="Normal"/></w:style>',
  '</w:styles>',
].join('')

/**
 * Expects the tree from `fitOnePage`, as line and section spacing are read from its style. On a
 * single page the line height is exact, so that a taller font can't push text onto a second page;
 * longer resumes let lines grow. `title.paragraph` is spread last, so a `spacing` in it would
 * replace the whole object above it.
 */
function stylesOf({ style, lang }: ResumeTree, title: ReturnType<typeof titleForm>, { labels, isOnePage }: PageLayout) {
  return {
    default: {
      document: {
        run: {
          font: fontOf(style.fontFamily, lang).word,
          size: halfPoints(style.fontSize),
          color: colour(style.mainFontColor),
          language,
        },
        paragraph: {
          spacing: {
            line: twips(style.fontSize * leadingOf(style, lang)),
            lineRule: isOnePage ? LineRuleType.EXACT : LineRuleType.AT_LEAST,
          },
        },
      },
      title: { run: labels.name && textStyle(labels.name) },
      heading1: {
        run: {
          size: halfPoints(style.fontSize * 1.25),
          bold: true,
          color: title.colour,
          characterSpacing: twips(style.titleLetterSpacing),
        },
        paragraph: {
          keepNext: true,
          spacing: {
            before: twips(style.moduleMargins),
            after: 30,
            line: twips(style.fontSize * 1.9),
            lineRule: LineRuleType.AT_LEAST,
          },
          ...title.paragraph,
        },
      },
      heading2: {
        run: { size: halfPoints(style.fontSize) },
        paragraph: { keepNext: true, spacing: { before: twips(style.moduleMargins * 0.45), after: 0 } },
      },
    },
  }
}

/**
 * `%1.` shows the counter of the first level, `%3.` that of the third, so each level prints only
 * its own number.
 */
const numberingIn = (accent: string) => ({
  config: [
    { reference: 'dots', levels: levels(() => ({ format: LevelFormat.BULLET, text: '•' }), accent) },
    { reference: 'numbers', levels: levels(level => ({ format: LevelFormat.DECIMAL, text: `%${level + 1}.` }), accent) },
  ],
})

/** Names the font to use where the resume's own isn't installed. */
function fontTable({ style, lang }: ResumeTree) {
  const { word, wordFallback } = fontOf(style.fontFamily, lang)
  // Without a fallback the table stays valid but empty.
  const font = wordFallback ? `<w:font w:name="${word}"><w:altName w:val="${wordFallback}"/></w:font>` : ''
  const data = `<w:fonts xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main">${font}</w:fonts>`
  return { path: 'word/fontTable.xml', data }
}

/**
 * The background of the pages. The first page has its own, with photo and badge. All other pages share one in their
 * header.
 */
function background({ papers, pictures }: PageLayout) {
  const [first, next] = papers ?? []
  // `titlePage` in `createWordFile` makes Word use the empty `first` header on page one; otherwise
  // the background of later pages would show there too. Ids are fixed by role: 1 for the header, 2
  // for the first background, 3 and up for the pictures. The paragraph that anchors the first
  // page's pictures is just 20 twips (1 pt) high, so it hardly moves the text.
  return {
    headers: {
      first: new Header({ children: [] }),
      default: new Header({ children: next ? [new Paragraph({ children: [picture(1, next, page, true)] })] : [] }),
    },
    first: new Paragraph({
      spacing: { line: 20, lineRule: LineRuleType.EXACT },
      children: [
        ...(first ? [picture(2, first, page, true)] : []),
        ...pictures.map(({ bytes, ...box }, index) => picture(3 + index, bytes, box)),
      ],
    }),
  }
}

/** A resume as a Word document that its owner can edit: headings, lists and tab stops on the template's background. */
export async function createWordFile(resume: ResumeTree, layout: PageLayout): Promise<Buffer> {
  const { body } = layout
  // Page margins are in mm on a sheet 210 mm wide: 10 mm gives about 38 px.
  const margin = resume.style.pageMargins * page.width / 210
  const tree = fitOnePage(resume, layout, margin)
  const name = withoutControlCharacters(tree.header.name)
  const head = headOf(tree, layout, margin)
  const { headers, first } = background(layout)
  // The right margin is what the body leaves of the paper, and 0 if the body reaches beyond the
  // edge, as it must not be negative.
  const margins = {
    top: twips(margin),
    bottom: twips(margin),
    left: twips(body.x),
    right: Math.max(0, paper.width - twips(body.x + body.width)),
    header: 0,
    footer: 0,
  }
  // `first` has to lead the children so that its pictures are anchored on page one. The sections
  // get the gap between head and body as their distance, or 0 where the head reaches below the top
  // of the body. `fontTable` is handed to the packer as a finished part of the archive.
  return Packer.toBuffer(new Document({
    title: name,
    creator: name,
    lastModifiedBy: name,
    styles: stylesOf(tree, titleForm(tree), layout),
    externalStyles: baseStyles,
    numbering: numberingIn(colour(readable(tree.style.themeColor))),
    sections: [{
      properties: { titlePage: true, page: { size: paper, margin: margins } },
      headers,
      children: [first, ...head.paragraphs, ...sectionsOf(tree, body.width, Math.max(0, body.y - head.bottom))],
    }],
  }), undefined, [fontTable(tree)])
}
