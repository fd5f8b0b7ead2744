import { expect, it } from 'vitest'
import { pointsOf } from './points'
import told from './told.tsv?raw'

it('what people tell becomes points that say neither more nor less', () => {
  const wrong = told
    .trim()
    .split('\n')
    .slice(1)
    .flatMap((line) => {
      const [text, job, points] = line.split('\t')
      const found = pointsOf(text, job).join('｜') || '-'
      return found === points ? [] : [`${text} → ${found}`]
    })
  expect(wrong).toEqual([])
})

it('a text without stops comes to its end', () => {
  for (const words of ['在家用刀给人帮忙', '跟着老师学着帮忙'])
    expect(pointsOf(words.repeat(25), '厨师').join('')).toContain('帮忙')
})
