/*
 * Checks that abbreviations and unusual brackets bring the intended school into the first five
 * results, not necessarily to the top.
 */
import { expect, it } from 'vitest'
import { findSchools } from './schools'

it.each([
  ['北大', '北京大学'],
  ['哈工大', '哈尔滨工业大学'],
  ['电子科大', '电子科技大学'],
  ['中科大', '中国科学技术大学'],
  ['华师', '华中师范大学'],
  ['上财', '上海财经大学'],
  ['川大', '四川大学'],
  ['北京理工', '北京理工大学'],
  ['中国地质大学(武汉)', '中国地质大学（武汉）'],
  ['地大武汉', '中国地质大学（武汉）'],
])('%s means %s', (text, name) => {
  expect(findSchools(text).slice(0, 5).map(school => school.name)).toContain(name)
})
