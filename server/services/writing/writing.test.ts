import type { EntryFacts } from './ghostwriter'
import { plainLines } from '@domain/richText'
import { expect, it } from 'vitest'
import { ghostwrite } from './ghostwriter'
import { polish } from './polish'
import { reworded } from './wording'
import cases from './wording.tsv?raw'

it('better words never damage a sentence', () => {
  const wrong = cases
    .trim()
    .split('\n')
    .slice(1)
    .flatMap((line) => {
      const [text, best] = line.split('\t')
      const found = reworded(text)
      return found === (best === '=' ? text : best) ? [] : [`${text} → ${found}`]
    })
  expect(wrong).toEqual([])
})

it.each([
  [
    '<ul><li>日常客户接待</li><li>成功地使活动参与人数提升了30%</li></ul>',
    '<ul><li>负责日常客户接待</li><li>使活动参与人数提升了30%</li></ul>',
  ],
  [
    '<p>1. <strong>我主要负责</strong>冷菜。大家的积极性也高了</p>',
    '<p>1. <strong>负责</strong>冷菜。大家的积极性也高了</p>',
  ],
  [
    '<p>I was responsible for the weekly newsletter. I helped to sort 300 letters.</p>',
    '<p>Handled the weekly newsletter. Helped sort 300 letters.</p>',
  ],
  ['<p>a &lt; b &amp; c</p>', '<p>a &lt; b &amp; c</p>'],
])('%s keeps its form', (html, better) => {
  expect(polish({ html })).toBe(better)
})

const nothing: EntryFacts = {
  section: 'practice',
  name: '',
  role: '',
  category: '',
  jobName: '',
  workYear: '',
  keywords: [],
  told: '',
  inEnglish: false,
}

it.each<[string, Partial<EntryFacts>, RegExp]>([
  [
    'a nurse',
    { name: '市一院', role: '实习护士', workYear: '在校生', keywords: ['静脉穿刺', '写病历'] },
    /^在市一院做实习护士.+\n在【什么科室】做静脉穿刺.+\n写病历/,
  ],
  [
    'a cook',
    { jobName: '厨师', workYear: '3-5年', keywords: ['控制成本'], told: '我主要负责冷菜，每天出餐200多份' },
    /\n负责冷菜，每天出餐200多份\n发现成本多在/,
  ],
  [
    'a pupil',
    { section: 'schoolyard', name: '校园歌手大赛', role: '主持人', keywords: ['画海报'] },
    /“校园歌手大赛”任主持人.+\n画海报：/,
  ],
  [
    'somebody abroad',
    { name: 'City Hospital', role: 'Nurse', keywords: ['wound care', 'Excel'], inEnglish: true },
    /^Nurse at City Hospital.+\nChanged dressings.+\nExcel:/,
  ],
])('a draft for %s says what they said, and asks for what only they know', (_, facts, expected) => {
  const draft = plainLines(ghostwrite({ ...nothing, ...facts }))
  expect(draft).toMatch(expected)
  expect(draft).not.toMatch(/[{}]|undefined/)
})
