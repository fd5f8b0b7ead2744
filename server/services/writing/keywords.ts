import type { Group } from './drafts'
import type { Teller } from './told/phrases'
import { common, holds, rowsFor } from './drafts'
import { phraseAt } from './told/phrases'
import { questionOf, rows, lists as spoken } from './told/spoken'
import { lists } from './wording'
import { oneOf } from './wordLists'

/** A keyword that says what was done: 写论文, 接口优化. */
interface Phrase {
  text: string
  thing: string
  asks?: string
}

/** Whatever comes before them is what they are done to. */
const clear = '优化 重构 整理 维护 撰写 编写 盘点 清洗 核对 录入 统计 收集 审核 校对 剪辑 采购 控制 研发 跟进 登记 归档 修复 更新 升级 改造 搭建 筛选 管理'
const others = '分析 测试 访谈 设计 调研 策划 运营 评估 开发 制作 检查 培训'
const compound = new RegExp(`^(.{2,6})(${`${clear} ${others}`.replaceAll(' ', '|')})$`)
/** 财务分析 isn't done to the finances. */
const fields = /^(?:自动化?|性能|压力|单元|回归|安全|健康|财务|行政|人事|教学|护理|职业|心理|专业|后端|前端|平面|视觉|交互|远程|日常)$/
const things = new Set(rows.map(({ spoken }) => spoken.slice(1)))

function phraseOf(keyword: string, teller: Teller): Phrase | undefined {
  const known = phraseAt(keyword, teller)
  if (known && !known.rest)
    return known.deed
  const [, thing, verb] = compound.exec(keyword) ?? []
  if (!verb)
    return
  return !fields.test(thing) && (clear.includes(verb) || things.has(thing))
    ? { text: verb + thing, thing }
    : { text: `做${keyword}`, thing: keyword }
}

/** A keyword such as 控制成本 is about 成本. */
const ownVerb = /^(?:[写做查改画拉定管教修]|控制|处理|负责|整理|完成|减少|降低)(?=.{2})/
const endsInVerb = new RegExp(`(?:${oneOf([...lists['@verb'], ...spoken['@deeds']])}|用|照|起草|或.|一次|的|把|在|为)$`)

const lower = (text: string) => text.toLowerCase()

/** What the sentence needn't ask any more: 写论文 says what was written. */
const answered = (end: string) => end.replace(/^【[什哪谁][^】]*】/, '')

/** A sentence with the keyword in it, or nothing where it would say something else: 开发票 isn't 贴发票. */
function fitted({ sentence, said, called }: ReturnType<typeof rowsFor>[number], keyword: string, phrase?: Phrase) {
  const [start, end] = sentence.split('{word}')
  if (end === undefined)
    return sentence
  const clause = start.replace(/^.*，|【[^【】]*】/g, '')
  const isObject = endsInVerb.test(clause)
  const isAbout = said === 'A-Z' || lower(keyword).endsWith(lower(said))
  if (!phrase) {
    const bare = keyword.replace(ownVerb, '')
    const name = isAbout ? called ?? (holds(bare, said) ? bare : keyword) : keyword
    if (isObject)
      return isAbout ? start + name + end : undefined
    // 客户沟通 says with whom.
    const open = isAbout && keyword !== said ? start.replace(/【谁】$/, '') : start
    return open + name + (keyword.length > said.length + 1 ? answered(end) : end)
  }
  // 跑银行 is nothing that is done with a bank.
  if (!isObject)
    return holds(phrase.thing, said) && keyword !== said ? undefined : start + phrase.text + answered(end)
  const verbs = phrase.text.replace(phrase.thing, '') + keyword.replace(phrase.thing, '')
  return [...verbs].some(sign => clause.includes(sign)) ? start + (called ?? phrase.thing) + end : undefined
}

/** What a draft says and asks about a keyword: as in its trade, else as the deed itself asks, else as anywhere. */
export function sentenceFor(keyword: string, trade: Group | undefined, teller: Teller) {
  const phrase = phraseOf(keyword, teller)
  const fitting = (group: Group) =>
    rowsFor(keyword, group).map(row => fitted(row, keyword, phrase)).find(Boolean)?.replace(/([\u4E00-\u9FFF]{2,12})\1/, '$1')
  const { each, question } = questionOf(phrase?.asks)
  const own = phrase && `${phrase.text}，${each}【${question || '多少次或多久'}】，结果【怎样】`
  return (trade && fitting(trade))
    ?? (question ? own : fitting(common) ?? own)
    ?? `${keyword}：【具体做了什么】，因为【什么需要】，结果【怎样】`
}

/** The same without a question. */
export const plainly = (keyword: string, teller: Teller) =>
  phraseOf(keyword, teller)?.text ?? (/^[\w+#. ]+$/.test(keyword) ? `使用${keyword}` : keyword)

/** In English, keywords of one kind share a sentence. */
export function englishSentences(keywords: string[], trade?: Group) {
  const said = new Map<string, string[]>()
  for (const keyword of keywords) {
    const [row] = trade ? rowsFor(keyword, trade) : []
    const sentence = row?.sentence ?? '{word}: [what exactly you did], with [what result]'
    said.set(sentence, [...(said.get(sentence) ?? []), row?.called ?? keyword])
  }
  return [...said].map(([sentence, words]) => sentence.replace('{word}', [...new Set(words)].join(' and ')))
}
