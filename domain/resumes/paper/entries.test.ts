/*
 * Checks the text that ends up on paper. Sample data goes through `resumeTree`, and the result is
 * flattened to plain strings, so that spacing, punctuation and placeholders of several templates
 * can be compared in both languages. The later tests cover links for phone numbers and the
 * conversion of HTML to paragraphs.
 */
import type { SectionEntry } from '../../records'
import type { Paragraph } from './richText'
import { expect, it } from 'vitest'
import { asResume, samples } from '../samples'
import { paragraphsOf } from './richText'
import { resumeTree } from './tree'

/**
 * The last skill of the first group is empty and must vanish without leaving a comma. The second
 * group has no name and gets a placeholder; the third has no skills and must not appear.
 */
const skills: object[] = [
  { customName: '技能', skillorcertInfoEntityList: [{ name: 'X', describe: 'Y' }, { name: 'Z', describe: '' }, { name: '', describe: '' }] },
  { customName: '', skillorcertInfoEntityList: [{ name: 'X', describe: null }] },
  { customName: '空', skillorcertInfoEntityList: [] },
]
const certs = [{ cert: 'P', certDes: 'Q', gmtGet: '2021-06' }, { cert: 'R', gmtGet: '' }]

/** The entries of both sections as lines of text, with "|" between the cells. */
function linesOf(styleId: number, lang: 0 | 1, style: object = {}) {
  const { resume, basic } = asResume(
    {
      ...samples[0],
      lang,
      sort: [
        { resumeModule: 'skillOrCert', customModuleName: '', delFlag: 1 },
        { resumeModule: 'cert', customModuleName: '', delFlag: 1 },
      ],
      info: { skillOrCert: skills as SectionEntry[], cert: certs },
    },
    { styleId, ...style },
  )
  const textOf = ({ runs }: Pick<Paragraph, 'runs'>) => runs.map(run => run.text).join('')
  // Templates with a date column keep dates outside the lines, so they are put in front here:
  // template 8 gives "2021.06|P" and the description.
  return resumeTree(resume, basic)!.sections.map(({ entries }) => entries.flatMap(({ dates, lines, text }) => [
    ...lines.map(line => line.cells.map(textOf).join('|')),
    ...text.map(paragraph => (dates ? `${textOf({ runs: dates })}|` : '') + textOf(paragraph)),
  ]))
}

// In template 3, a Chinese skill starts with a space of its own, also after the comma. The English
// comma already ends in a non-breaking space, so only the first English skill gets one in front.
it.each([
  [3, 0, ['技能： X (Y)， Z', '自定义名称： X'], ['P|2021年06月', 'R|获得时间']],
  [3, 1, ['技能: X\u00A0(Y),\u00A0Z', 'Custom Name: X'], ['P|Jun. 2021', 'R|Time']],
  [9, 0, ['·技能:', 'X(Y)，Z', '·自定义名称:', 'X'], ['·2021.06:P\u2002Q', '·获得时间:R']],
  [9, 1, ['·技能:', 'X\u00A0(Y),\u00A0Z', '·Name:', 'X'], ['·2021.06:P\u2002Q', '·Time:R']],
  [8, 0, ['技能:X(Y)，Z', '名称:X'], ['2021.06|P\u2002Q', '获得时间|R']],
  [13, 0, ['技能：X(Y)，Z', '自定义名称：X'], ['P|2021年06月', 'R|获得时间']],
  [13, 1, ['技能:X\u00A0(Y),\u00A0Z', 'Custom Name:X'], ['P|Jun. 2021', 'R|Time']],
  [1, 0, ['技能： X (Y)， Z', '自定义名称： X'], ['P|Q|2021年06月', 'R|获得时间']],
] as const)('skills and certificates of template %i in language %i', (styleId, lang, groups, certificates) => {
  expect(linesOf(styleId, lang)).toEqual([groups, certificates])
})

it('template 1 shows a certificate and its description as one text', () => {
  // With `titleAlign` 2 the description joins the name in one cell, in full-width brackets for
  // Chinese, so two cells remain instead of three.
  expect(linesOf(1, 0, { titleAlign: 2 })[1][0]).toBe('P（Q）|2021年06月')
})

// A field may hold several numbers, but the link dials only the first, without separators. A
// leading plus sign stays, and a masked number gets no link.
it.each([
  ['13800000000', 'tel:13800000000'],
  ['13800000000/13900000000', 'tel:13800000000'],
  ['138 0000 0000 139 0000 0000', 'tel:13800000000'],
  ['0571-88888888 13800000000', 'tel:057188888888'],
  ['+1 (202) 555-0199', 'tel:+12025550199'],
  ['138.0000.0000', 'tel:13800000000'],
  ['138****0000', undefined],
])('the phone number %s links to %s', (phone, link) => {
  const { resume, basic } = asResume(samples[0])
  expect(resumeTree(resume, { ...basic, phone })!.header.contacts[0]).toMatchObject({ link })
})

it('converts HTML from different sources to paragraphs', () => {
  // Blank paragraphs at the start and end are dropped, while one between texts stays as an empty
  // paragraph. `data-list` decides the mark even inside an `ol`, and both `ql-indent-1` and a
  // nested list indent by 20.
  expect(paragraphsOf('<p><br></p><p>a<br>b</p><p><br></p><ol><li data-list="bullet">c</li><li data-list="ordered" class="ql-indent-1">d</li></ol><ul><li>e<ul><li>f</li></ul></li></ul><p> </p>')).toEqual([
    { runs: [{ text: 'a' }] },
    { runs: [{ text: 'b' }] },
    { runs: [] },
    { runs: [{ text: 'c' }], indent: 0, mark: '•' },
    { runs: [{ text: 'd' }], indent: 20, mark: '1.' },
    { runs: [{ text: 'e' }], indent: 0, mark: '•' },
    { runs: [{ text: 'f' }], indent: 20, mark: '•' },
  ])
  // Content pasted from Word keeps its alignment and bold text but loses comments, styles and font
  // sizes. Escaped tags stay visible as text, and a `javascript:` link leaves just its label.
  expect(paragraphsOf('<!--[if gte mso 9]><xml><w:View>x</w:View></xml><![endif]--><style>p { color: red }</style><p class="MsoNormal" style="text-align:center;font-size:40pt"><b>a &lt;b&gt;</b><o:p></o:p></p><script>alert(1)</script><img src=x onerror=alert(1)><a href="javascript:alert(1)">c</a>')).toEqual([
    { runs: [{ text: 'a <b>', strong: true }], align: 'center' },
    { runs: [{ text: 'c' }] },
  ])
  // The private-use character that stands in for a bullet becomes "•". A link ends before Chinese
  // punctuation, so "。或" remains plain text between the two links.
  expect(paragraphsOf('<p>\uF0B7 见https://a.cn/b-c。或li@a.cn</p>')).toEqual([
    { runs: [{ text: '• 见' }, { text: 'https://a.cn/b-c', link: 'https://a.cn/b-c' }, { text: '。或' }, { text: 'li@a.cn', link: 'mailto:li@a.cn' }] },
  ])
})
