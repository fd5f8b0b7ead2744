import type { MockAnswer, MockReport } from '../records'
import { plainText } from '../richText'

/** The price of a mock interview, in AI points. */
export const mockPrice = 10
export const questionsPerMock = 5
/** How many seconds the user has to think about a question, and to answer it. */
export const thinkingTime = 30
export const answeringTime = 180
/** How many characters a user can type on a phone in `answeringTime`. */
const typedLength = 120
/**
 * A spoken answer of fewer seconds, or a typed one of fewer characters, is short: the app asks whether the user is
 * done.
 */
export const shortAnswer = 20
/** The sort orders of the list of companies. */
export const companyOrders = ['综合排序', '题目最多', '面试最多'] as const
/** AI points for users who invite a friend, when the friend finishes a first mock interview. */
export const helpReward = 20

/** How the score is calculated, for users. */
export const scoreExplanation = `每题100分：语音回答看时长（和参考回答念出来一样长，或满90秒，得60分）和停顿（越少越好，最多40分，说得太短的按比例减少）；打字回答看篇幅（和参考回答一样长，或满120字，得60分，英文一个词算两个字）和用到的参考思路里的关键词（满3个得40分）。总分是${questionsPerMock}题的平均，没有回答或几乎没有录到声音的题记0分。内容好不好，请对照参考思路自己判断。`

/** Returns points in proportion to `value`. A value of `full` or more gets all `points`. */
const scoreFor = (value: number, full: number, points: number) =>
  Math.round(Math.min(Math.max(value, 0) / full, 1) * points)

/** The keywords of the suggested answer. */
function keywordsOf(suggest: string) {
  const words = [...new Intl.Segmenter('zh', { granularity: 'word' }).segment(plainText(suggest).toLowerCase())]
  return new Set(words.map(({ segment }) => segment).filter(word => /^(?:[\u4E00-\u9FA5]{2,}|[a-z]{5,})$/.test(word)))
}
/** The length of a text in characters. An English word counts as two. */
const lengthOf = (text: string) => text.replace(/[a-z']+/gi, '两字').replace(/\s/g, '').length

/** The length of the sample answer in a suggestion, or 0 if it has none. */
const sampleLength = (suggest: string) =>
  lengthOf(plainText(/(?:参考回答|回答示例)[^<]*<\/strong><\/p>(.*?)(?:<p><strong>|$)/s.exec(suggest)?.[1]))
/** How many characters a user speaks in a second. */
const readingSpeed = 5

/** The beginning of the advice on a short answer, which is enough for a question about facts. */
const shortAnswerHint = '问的是事实，说清楚就够了；问的是经历，'

function assessAnswer(
  answer: MockAnswer | undefined,
  suggest: string,
): { length: number, flow: number, notes: string[] } {
  if (!answer || !(answer.voiceUrl || answer.text))
    return { length: 0, flow: 0, notes: ['这道题没有回答。'] }
  if (!answer.voiceUrl) {
    const text = answer.text.toLowerCase()
    const keywords = [...keywordsOf(suggest)]
    const used = keywords.filter(word => text.includes(word)).length
    const length = lengthOf(text)
    const full = Math.min(sampleLength(suggest) || typedLength, typedLength)
    return {
      length: scoreFor(length, full, 60),
      flow: scoreFor(used, 3, 40),
      notes: [
        length < full / 2 ? `写得短，篇幅分就少。${shortAnswerHint}再补一个具体的例子。` : '篇幅合适。',
        ...keywords.length ? [used < 2 ? '和参考思路里的词重合不多，对照一下有没有漏掉什么。' : '用到了参考思路里的词，讲没讲到点上，再对照一下。'] : [],
      ],
    }
  }
  const { answerTime, pauseTime, responseTime } = answer
  const silent = answerTime ? pauseTime / answerTime : 1
  // In an answer of a few seconds, a single word can take less than a tenth of the time.
  if (answerTime < 5 ? silent === 1 : silent > 0.9)
    return { length: 0, flow: 0, notes: ['几乎没有录到声音。检查一下麦克风，也可以打字回答。'] }
  const full = sampleLength(suggest) / readingSpeed || 90
  const least = Math.min(full, 30)
  return {
    length: scoreFor(answerTime, full, 60),
    flow: scoreFor((1 - silent * 2) * Math.min(answerTime / least, 1), 1, 40),
    notes: [
      answerTime < full / 2
        ? `只说了${answerTime}秒，时长分就少。${shortAnswerHint}先说结论，再讲一件具体的事。`
        : answerTime > 150
          ? `说了${answerTime}秒，偏长。试着在两分钟内收尾。`
          : `说了${answerTime}秒，长度合适。`,
      ...answerTime < least ? [] : [silent > 0.3 ? '停顿较多。开口前在心里排好三点，会顺很多。' : '说得连贯。'],
      ...responseTime <= 5 ? ['想得很快。真实面试里，停几秒再开口也没关系。'] : [],
    ],
  }
}

/** The report rates length, pauses and keywords only, not what an answer says. */
export function mockReport(questions: { answer?: MockAnswer, suggest: string }[]): MockReport & { score: number } {
  const marks = questions.map(({ answer, suggest }) => assessAnswer(answer, suggest))
  const average = (values: number[]) =>
    Math.round(values.reduce((sum, value) => sum + value, 0) / Math.max(values.length, 1))
  // `flow` rates the pauses of spoken answers, and the keywords of typed ones.
  const flows = [{ name: '流畅', isSpoken: true }, { name: '要点', isSpoken: false }].flatMap(({ name, isSpoken }) => {
    const group = marks.filter((_, index) => questions[index].answer && !!questions[index].answer.voiceUrl === isSpoken)
    return group.length ? { name, score: average(group.map(({ flow }) => flow / 0.4)) } : []
  })
  return {
    score: average(marks.map(({ length, flow }) => length + flow)),
    parts: [
      { name: '充分', score: average(marks.map(({ length }) => length / 0.6)) },
      ...flows,
      { name: '完整', score: average(marks.map(({ length }) => length ? 100 : 0)) },
    ],
    questions: marks.map(({ length, flow, notes }) => ({ score: length + flow, notes })),
  }
}

/** Closing sentences for scores from 0 to 9, from 10 to 19 and so on; the last ones are for 100. */
export const closingSentences = [
  ['万事开头难，下次每题多讲一句。', '今天是起点，明天再来一场。'],
  ['每题讲一件具体的事，分数就会往上走。', '把想好的话说出口，就是进步。'],
  ['试试先说结论，再举一个例子。', '写下三个关键词再开口。'],
  ['已经开了头，再说得具体一点。', '给每段经历配一个数字。'],
  ['差一点就过半，再练一场。', '回头看看自己的回答，会有发现。'],
  ['过半了，接下来练最弱的那一题。', '开头和结尾都准备一句话。'],
  ['基础不错，换一家公司再试试。', '换一种问法，再答一遍。'],
  ['整体不错，可以去真的面试了。', '挑分数最低的那一题，再答一遍。'],
  ['很棒，记得把状态带到现场。', '可以帮朋友当一回面试官了。'],
  ['接近满分，现在去投下一份简历吧。', '准备得很充分，只剩去面试了。'],
  ['满分！现在去投下一份简历吧。', '每一项都到了顶，去面试吧。'],
]

/** Slogans by the user's place in the monthly ranking. The first ones are for places below the ninth. */
export const slogans = [
  ['我也上榜了', '敢开口就赢了一半', '练习使我不慌', '一场一场往上走', '下次说得更好'],
  ['本月第一就是我', '面试官请坐好', '不服来练', '今晚加鸡腿'],
  ['离第一只差一场', '榜首请小心', '越练越敢说', '下个月见'],
  ['前三在此', '领奖台有我', '还能再往上', '铜牌也闪光'],
  ['离领奖台一步', '前三请让让', '再练一场就够', '第四不甘心'],
  ['稳稳前五', '击个掌吧', '五道题难不倒我', '状态正好'],
  ['六六大顺', '越说越顺', '面试官点头了', '继续往上爬'],
  ['第七也得意', '每天进步一点', '不卡壳了', '前五等着我'],
  ['发挥稳定', '第八也精彩', '张口就来', '前十有我'],
  ['前十留名', '守住这个位置', '越战越勇', '明天再来一场'],
]

export const rankingKinds = [{ id: 1, name: '最高分' }, { id: 2, name: '累计得分' }, { id: 3, name: '练习时长' }] as const
