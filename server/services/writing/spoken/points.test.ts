import { expect, it } from 'vitest'
import words from '../../professions/words.tsv?raw'
import examples from './examples.tsv?raw'
import { pointsOf } from './points'
import { rows } from './table'

it('turns what users say about their work into a list, without adding or losing anything', () => {
  const wrong = examples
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

it('keeps texts that already have their written form', () => {
  const changed = rows.map(({ becomes }) => `每天${becomes}3次`).filter(text => pointsOf(text, '').join() !== text)
  expect(changed).toEqual([])
})

it('a text without punctuation doesn\'t take forever', () => {
  for (const words of ['在家用刀给人帮忙', '跟着老师学着帮忙', '打电话约面试帮忙'])
    expect(pointsOf(words.repeat(25), '厨师').join('')).toContain('帮忙')
})

it('keeps the names of workplaces whole', () => {
  const names = words.split('\n').map(line => line.split('\t')[0]).filter(word => /.(?:[店厂馆]|公司)$/.test(word) && !/^[开进]/.test(word))
  expect(names.length).toBeGreaterThan(60)
  const torn = [...names, '淘宝店', '母婴店', '童装店', '汽修厂'].flatMap(name => [
    [`在${name}当客服`, `在${name}`],
    [`在${name}卖童装`, `在${name}`],
    [`给${name}送货`, name],
  ]).filter(([text, name]) => !pointsOf(text, '').join('').includes(name))
  expect(torn).toEqual([])
})
