import type { ReportAdvice, ReportContent } from './report'
import { many } from './report'
import { coverTitle } from './reportCovers'

/** What a slide says. The file draws its charts beside it; `notes` are for the speaker alone. */
export interface Slide {
  key: 'cover' | 'goal' | 'interests' | 'scores' | 'day' | 'done' | 'skills' | 'tests' | 'pay' | 'steps' | 'worry' | 'first'
  title: string
  lines: string[]
  notes: string
}

/** A report speaks to its owner, a talk is the owner's own. */
export const asI = (text: string) => text.replace(/你们/g, '大家').replace(/你/g, '我')

const plain = (interest: string) => interest.replace(/型$/, '')
const short = (text: string) => text.split(/[。；]/)[0]

/** The slides of a talk about one's own plan, as far as there are facts for them. */
export function slidesOf(
  userName: string,
  { job, date, axes, interests, demands, stages, tests, parts, talk }: ReportContent,
  advice: ReportAdvice[],
  about = '',
): Slide[] {
  const [first, second] = interests.all
  const isFlat = first.score - interests.all.at(-1)!.score < 15
  const [highest] = [...axes].sort((a, b) => b.score - a.score)
  // What can't be raised yet, such as the practice of a pupil, is no lack.
  const lowest = axes.find(({ name }) => name === advice[0]?.name)
  const skills = demands.filter(({ kind }) => kind === 'skill')
  const used = skills.filter(({ state }) => state === 'shown').length
  const wrongs = tests.reduce((sum, { right }) => sum + 10 - right, 0)
  const lesson = tests.find(({ right }) => right < 10)
  const [now] = stages
  /** When an exam takes place is nothing to do. */
  const act = advice[0]?.text.split('。').find(said => said && !/前后|才能考|官方公告|官方公布/.test(said))
  const verdict = parts[0]?.text ?? ''
  const slide = (key: Slide['key'], title: string, lines: string[], notes: string): Slide => ({ key, title, lines: lines.filter(Boolean), notes })

  return [
    slide('cover', coverTitle(userName), [job, about, date.replace(/^(\d+)-0?(\d+)-.*/, '$1年$2月')], verdict),
    slide('goal', `我的目标：${job}`, [talk.reason && `“${talk.reason}”`], verdict),
    slide('interests', isFlat ? '我的兴趣比较均衡' : `我的兴趣：${plain(first.name)}和${plain(second.name)}`, [
      `${job}最用得上${interests.wanted.map(({ name }) => plain(name)).join('、')}`,
      ...interests.wanted.slice(0, 2).map(({ name, rank }) => `${plain(name)}在我的兴趣里排第${rank}`),
      `职业性格${axes[2].score}分`,
    ], interests.text),
    slide(
      'scores',
      `准备最足的是${highest.name}${lowest ? `，先要补的是${lowest.name}` : ''}`,
      [highest, lowest].flatMap(axis => axis ? [`${axis.name}${axis.score}分`, asI(axis.counted)] : []),
      axes.map(({ name, score, counted }) => `${name}${score}：${counted}`).join('\n'),
    ),
    ...talk.day ? [slide('day', `${job}平常的一天`, talk.day.split(/[；。]/).map(part => part.trim()).filter(Boolean), talk.bad)] : [],
    talk.done.length || talk.change
      ? slide('done', '我做成过这些事', [...talk.done.map(({ text }) => text), talk.change?.text ?? ''], parts.find(({ title }) => title === '合适的地方')?.text ?? '')
      : slide('done', '我先从这些事做起', now.items, now.items.join('\n')),
    slide(
      'skills',
      used === skills.length
        ? '常用的技能，简历里都有'
        : `${many(skills.length)}样常用技能，${used ? `简历里有${many(used)}样` : '接下来一样样补'}`,
      skills.map(({ name }) => name),
      skills.map(({ name, line, next }) => `${name}：${line || next}`).join('\n'),
    ),
    slide(
      'tests',
      wrongs ? `我原来想错了${many(wrongs)}件事` : '我了解过这一行',
      [lesson?.question ?? '', lesson ? asI(lesson.text) : ''],
      tests.map(({ name, right }) => `${name}答对${right}题`).join('\n'),
    ),
    ...talk.pay.length ? [slide('pay', '起步时能挣多少', ['税前月薪的粗略估计，以招聘信息为准'], parts.find(({ title }) => title === '收入')?.text ?? '')] : [],
    slide(
      'steps',
      stages.length > 1 ? '接下来三步' : `${now.title}的打算`,
      stages.map(({ title, until }) => `${title}，到${until}`),
      stages.map(({ title, items }) => `${title}：${items.join('')}`).join('\n'),
    ),
    // A job that nobody has written about has no known drawback, and who stays in theirs may need no way around it.
    ...(talk.ways.length && (talk.worry || talk.bad)
      ? [
          slide(
            'worry',
            talk.worry ? '我担心的事，和我的办法' : `${job}的难处，和我的办法`,
            [asI(talk.worry || short(talk.bad)), ...talk.ways.slice(0, 3).map(asI)],
            parts.find(({ title }) => title === '不合的地方')?.text ?? '',
          ),
        ]
      : []),
    slide('first', '这个星期，先做一件事', [asI(act ?? short(now.items[0] ?? ''))], advice[0]?.text ?? ''),
  ]
}
