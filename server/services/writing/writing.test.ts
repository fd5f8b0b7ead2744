import { expect, it } from 'vitest'
import { ghostwrite } from './ghostwriter'
import { polish } from './polish'

it.each([
  ['我主要负责了公众号的日常运营工作。在此期间，对120篇推文进行了分析', ['负责公众号的日常运营工作', '分析120篇推文']],
  ['<ul><li>日常客户接待</li><li>成功地使活动参与人数提升了30%</li></ul>', ['负责日常客户接待', '使活动参与人数提升了30%']],
  ['<p>做了一个小程序，帮同学抢座位</p>', ['完成一个小程序，帮同学抢座位']],
  ['<p>I was responsible for the weekly newsletter. I helped to sort 300 letters.</p>', ['Handled the weekly newsletter', 'Helped sort 300 letters']],
  ['<p>a < b & c</p>', ['A &lt; b &amp; c']],
])('%s', (html, lines) => {
  const polished = polish({ html })
  for (const line of lines)
    expect(polished).toContain(line)
})

it('a draft says what the user said, and marks what only the user knows', () => {
  const facts = { name: '校园二手书', role: '负责人', jobName: '新媒体运营', workYear: '在校生', keywords: ['定价', 'Excel'], told: '' }
  const draft = ghostwrite(facts)
  expect(draft).toMatch(/担任负责人，参与“校园二手书”.+负责定价.+Excel/)
  expect(draft.replace(/【[^】]+】/g, '')).not.toMatch(/[\d{}]/)
  expect(ghostwrite({ ...facts, name: '', keywords: [], told: '我卖掉了900本书' })).toBe('<ul><li>卖掉了900本书</li></ul>')
})
