/*
 * Runs lesson texts through `createStory` and compares the scenes, captions and tables that come
 * out. The first test looks only at how lines are divided, the second at the words and times that
 * `captions` writes, and the third at which table each scene carries.
 */
import { expect, it } from 'vitest'
import { captions, createStory } from './story'

/**
 * Leaves out the title scene, which `createStory` puts first, and an empty head, so that the
 * expected lists stay short.
 */
const scenesOf = (text: string) =>
  createStory('一课', text)
    .scenes
    .slice(1)
    .map(({ kind, head, sentences }) => [kind, ...(head ? [head] : []), ...sentences.map(({ text }) => text)])

// A full stop inside quotes doesn't end a sentence. The first text becomes two sentences, so it
// stays `say`; the second is a single sentence ending in a long quotation, so it becomes `talk`.
it.each([
  ['老师说：“先动。再想。”他就走了。', [['say', '老师说：“先动。再想。”', '他就走了。']]],
  ['有人进门先说：“老师，别人都知道自己要干什么，就我不知道。”', [['talk', '有人进门先说：', '老师，别人都知道自己要干什么，就我不知道。']]],
  ['Dear Ms. Weber, thank you. 谢谢。', [['say', 'Dear Ms. Weber, thank you.', '谢谢。']]],
  ['三句：\n- 半天：去店里帮忙。\n- =SUM(A:A) 加起来。\n## 练一练\n写一句。', [['say', '三句：'], ['step', '半天', '去店里帮忙。'], ['step', '=SUM(A:A)', '加起来。'], ['task', '写一句。']]],
  [
    '写成 SELECT a FROM b WHERE c = 1 AND d = 2，就行。\nSELECT name, SUM(qty) AS total FROM orders GROUP BY name ORDER BY total DESC;',
    [
      ['say', '写成 SELECT a FROM b WHERE c = 1 AND d = 2，就行。'],
      ['code', 'SELECT name, SUM(qty) AS total FROM orders GROUP BY name ORDER BY total DESC;'],
    ],
  ],
])('%s is divided into scenes', (text, scenes) => {
  expect(scenesOf(text)).toEqual(scenes)
})

it('captions have every word of a lesson once, in order and without gaps', () => {
  const text = '另一个学生做了一天婴儿用品的客服，事情不难，晚上却一想到明天就叹气，第二天又去了，第三天没有去。\n- 半天：去亲戚的店里帮忙，给学姐的活动当签到员。两件都行。'
  const story = createStory('小步试错', text)
  const cues = captions(story).split('\n\n').slice(1).map(cue => cue.trim().split('\n'))
  // The list marker is never spoken, but "半天：" is: the caption gets it back from the scene's head.
  expect(cues.map(([, words]) => words).join('')).toBe(`小步试错${text.replace('\n- ', '')}`)
  const times = cues.flatMap(([time]) => time.split(' --> '))
  // The times have fixed widths, so sorting them as strings sorts them by time.
  expect([...times].sort()).toEqual(times)
  expect(times[0]).toBe('00:00:00.000')
  expect(story.seconds).toBeGreaterThan(18)
})

it('a table is shown until the next one, an empty row or the exercise', () => {
  // Both entries count 2 steps although table rows stand between them, because rows are removed
  // before the list is collected. The second header starts a new table, as an entry came before
  // it.
  const { scenes } = createStory('一课', '先看。\n| 品名 | 金额\n| 面包 | 60\n- 面包：六十。\n| 品名 | 金额\n| 面包 | *75\n- 涨价：七十五。\n|\n看完了。\n| 牛奶 | 24\n还有牛奶。\n## 练一练\n自己算。')
  expect(scenes.slice(1).map(({ sheet, steps, step }) => [sheet?.at(-1)!.join(' '), steps?.length, step])).toEqual([
    [undefined, undefined, undefined],
    ['面包 60', 2, 0],
    ['面包 *75', 2, 1],
    [undefined, undefined, undefined],
    ['牛奶 24', undefined, undefined],
    [undefined, undefined, undefined],
  ])
})
