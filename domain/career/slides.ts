import type { ReportAdvice, ReportContent } from './report'
import { isFlat } from '../personality/scoring'
import { coverTitle } from './reportCovers'

/** The texts of a slide; `notes` are for the speaker. The export adds charts. */
export interface Slide {
  key: 'cover' | 'goal' | 'interests' | 'scores' | 'day' | 'done' | 'tests' | 'pay' | 'steps'
  title: string
  lines: string[]
  notes: string
}

/** Turns 你 into 我: the report addresses the user, but the slides are the user's own talk. */
export const inFirstPerson = (text: string) => text.replace(/你们/g, '大家').replace(/你/g, '我')

/** The user's next steps: first the advice from the report, then the stages of the career. */
export const nextSteps = ({ stages }: ReportContent, advice: ReportAdvice[]) =>
  [{ title: '先做', items: advice.map(({ text }) => text) }, ...stages].filter(({ items }) => items.length)

/** The slides with which users present their career plan. Slides without any facts are left out. */
export function slidesOf(userName: string, content: ReportContent, advice: ReportAdvice[], about = ''): Slide[] {
  const { job, major, industry, date, axes, interests, tests, parts, talk } = content
  const [first, second] = interests.all
  const isBalanced = isFlat(Object.fromEntries(interests.all.map(({ name, score }) => [name, score])))
  const [highest] = axes.filter(({ key }) => key !== 'cvSc').sort((a, b) => b.score - a.score)
  const steps = nextSteps(content, advice)
  const slide = (key: Slide['key'], title: string, lines: string[] = [], notes = ''): Slide => ({ key, title, lines, notes })

  return [
    slide('cover', coverTitle(userName), [job, about, date.replace(/^(\d+)-0?(\d+)-.*/, '$1年$2月')].filter(Boolean)),
    slide(
      'goal',
      `我的目标：${job}`,
      [major, industry, job],
      parts.map(({ title, text, items }) => [`${title}：${text}`, ...items].join('\n')).join('\n\n'),
    ),
    slide(
      'interests',
      isBalanced ? '我的兴趣比较均衡' : `我的兴趣：${first.name}和${second.name}`,
      [inFirstPerson(axes.find(({ key }) => key === 'careePerSc')!.counted)],
    ),
    slide(
      'scores',
      `得分最高的是${highest.name}`,
      [`${highest.name}${highest.score}分`, inFirstPerson(highest.counted)],
      axes.map(({ name, score, counted }) => `${name}${score}：${counted}`).join('\n'),
    ),
    ...talk.day ? [slide('day', `${job}平常的一天`, inFirstPerson(talk.day).split(/[；。]/).filter(Boolean), talk.bad)] : [],
    ...talk.done.length ? [slide('done', '我做过的事', talk.done.map(({ text }) => text))] : [],
    slide('tests', `三份测验，答对${tests.reduce((sum, { right }) => sum + right, 0)}题`, tests.map(({ name, right }) => `${name}，答对${right}题`)),
    ...talk.pay.length ? [slide('pay', '起步时能挣多少', ['税前月薪的粗略估计，以招聘信息为准'])] : [],
    slide('steps', '接下来', steps.map(({ title }) => title), steps.map(({ title, items }) => `${title}：${items.join('')}`).join('\n')),
  ]
}
