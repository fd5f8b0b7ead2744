import { escapeHtml, plainLines } from '@domain/richText'

declare module '../making' {
  interface Works { polishing: { facts: { html: string }, text: string } }
}

type Rule = [RegExp, string]

/** What takes room and says nothing, and what says it the long way. */
const inChinese: Rule[] = [
  [/^在?[此这该]?(?:段|次)?(?:实习|工作|项目|活动|任职|在校)(?:期间|过程中|中)[，,]\s*/, ''],
  [/^(?:我|本人|自己)们?(?:[在还也]|主要|曾经?)?/, ''],
  [/^(?:主要|曾经?|同时|并且|此外|另外|然后|接着|最后|还|也)[，,]?/, ''],
  [/(?:非常|十分|特别地?|很好地|圆满地?|认真地?|努力地?|积极地?|顺利地?|成功地?)/g, ''],
  [/对([^，,]{2,24}?)进行了?(分析|整理|调研|优化|统计|总结|测试|维护|推广|改进|检查)/g, '$2$1'],
  [/进行了?([\u4E00-\u9FFF]{2,6})工作/g, '$1'],
  [/^(负责|参与|完成|协助|组织|策划|撰写|设计|整理|分析|制作|开发|搭建|维护|联系|收集)了/, '$1'],
  [/我们/g, '团队'],
  [/^做了?/, '完成'],
  [/^帮助?忙?/, '协助'],
]
const inEnglish: Rule[] = [
  [/^(?:I|we) (?:have |had |also |mainly )?/i, ''],
  [/^was (?:mainly )?responsible for /i, 'Handled '],
  [/^(?:responsible for|in charge of) /i, 'Handled '],
  [/\b(?:very|really|successfully|actively) /gi, ''],
  [/^helped to /i, 'Helped '],
]

/** Beginnings of nouns that need a verb before them. */
const bareNouns = /^(?:日常|每[天周月]|部门|公司|客户|产品|数据|活动|项目|文案|会议|资料)/

const isChinese = (text: string) => /[\u4E00-\u9FFF]/.test(text)

function better(line: string) {
  const rules = isChinese(line) ? inChinese : inEnglish
  // A rule may uncover what another one takes.
  const once = (text: string) => rules.reduce((result, [search, by]) => result.replace(search, by), text).trim()
  const short = once(once(line)).replace(/[，,。.；;、\s]+$/, '')
  if (!isChinese(short))
    return short.charAt(0).toUpperCase() + short.slice(1)
  return bareNouns.test(short) && !/提升|增加|下降|达到|增长|获得|减少/.test(short) ? `负责${short}` : short
}

/** Points of their own: a sentence that tells of two things becomes two. */
const points = (html: string) => plainLines(html)
  .split(/[\n。；;]|(?<=[a-z]{2})\.\s+/)
  .flatMap(line => line.length > 45 ? line.split(/[，,](?=同时|并且|此外|另外|然后|接着|最后)/) : line)
  .map(line => line.replace(/^[\s\d.、)）(（·•\-—]+(?=\D)/, '').trim())
  .filter(line => line.length > 1)

export const listOf = (lines: string[]) => `<ul>${lines.map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>`

/** The points of a text, each beginning with what was done. The first one without a number says where one would help. */
export function polished(html: string) {
  const lines = points(html).map(better).filter(Boolean)
  const bare = lines.findIndex(line => !/[\d一二三四五六七八九十百千万两]/.test(line))
  const hint = lines.some(isChinese) ? '【补充：人数、数量或提升幅度】' : ' [add a number: people, amount or growth]'
  return lines.map((line, index) => index === bare ? line + (isChinese(line) ? '，' : '') + hint : line)
}

export const polish = ({ html }: { html: string }) => listOf(polished(html))
