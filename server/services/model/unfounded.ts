import { schools } from '@domain/tables/schools'
import { once } from '../../once'

/** The house's own texts: what stands in them is ordinary language. Those with the names of employers are left out. */
const texts = import.meta.glob<string>(
  ['../**/*.{md,tsv}', '!../**/{exam-sets,workspaces}.md', '@domain/resumes/cases/*.json'],
  { query: '?raw', import: 'default', eager: true },
)

const runsOf = (text: string) => text.match(/[\u3400-\u9FFF]+/g) ?? []
const pairsOf = (text: string) =>
  runsOf(text).flatMap(run => Array.from({ length: run.length - 1 }, (_, place) => run.slice(place, place + 2)))

const ordinaryLanguage = once(() => {
  const text = Object.values(texts).join('\n')
  return { text, pairs: new Set(pairsOf(text)) }
})

const digits = '零一二三四五六七八九'
const steps: Record<string, number> = { 十: 10, 百: 100, 千: 1000 }
/** "三十五" is 35. */
export function valueOf(numeral: string) {
  let sum = 0
  let digit = 0
  for (const sign of numeral.replace(/两/g, '二')) {
    if (steps[sign]) {
      sum += (digit || 1) * steps[sign]
      digit = 0
    }
    else {
      digit = digits.indexOf(sign)
    }
  }
  return sum + digit
}

/** What is counted: "三个要点" is a way of speaking, "三年" a claim. */
const counted
  = /(?<![一二两三四五六七八九十百千])([一二两三四五六七八九十百千]+)([多余几])?(?=个?(?:月|季度|学期|小时)|[人名位年周天次倍成万亿元场家篇项份件台套届级]|分钟)/g
/** Tens and hundreds are one whatever is counted: "三百碗". */
const hundreds = /(?<![一二两三四五六七八九十百千])([一二两三四五六七八九][十百千][一二两三四五六七八九十百千]*)([多余几])?/g
const inDigits = (said: string, numeral: string, more = '') => numeral === '一' ? said : valueOf(numeral) + more
/** Every number of a text as digits, with the sign behind it that makes it another one. */
export function numbersIn(text: string) {
  const written = text
    .replace(/百分之([一二两三四五六七八九十百]+)/g, (_, numeral) => `${valueOf(numeral)}%`)
    .replace(counted, inDigits)
    .replace(hundreds, inDigits)
  return (written.match(/\d[\d,]*(?:\.\d+)?\s*[%％倍成万亿]?/g) ?? []).map(number =>
    number
      .replace(/[,\s]/g, '')
      .replace('％', '%')
      .replace(/^0+(?=\d)/, ''),
  )
}

/** Surnames that are hardly anything else. */
const surnames
  = '王李张刘陈杨赵吴徐孙胡朱郭罗梁宋郑谢韩唐冯董萧程曹袁邓许傅沈彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏钟汪姜姚谭廖邹熊陆郝崔康邱秦侯邵孟雷尹黎乔贺赖龚'
/** Single signs that stand beside anything. */
const joining = new Set(
  '的了在和与及或是有为以从到对把被将于并而也都就又还很更最不没能会可要让给用按向由跟等个一二三两几每各该本这那其我你他她它们自己后前中上下里外内时过着地得做写说看想去来出',
)
const institutions
  = /(?:公司|集团|银行|证券|医院|大学|学院|中学|小学|科技|传媒|事务所|工作室|研究院|研究所|出版社|电视台|基金会|酒店|书局|报社|律所)$/
/** The house's texts know them as makers of tools. */
const employers
  = /腾讯|阿里|蚂蚁集团|字节跳动|抖音|华为|百度|京东|美团|小米|网易|拼多多|滴滴|快手|谷歌|微软|苹果公司|亚马逊|特斯拉|比亚迪|宝洁|联合利华|德勤|普华永道|安永|毕马威|麦肯锡/g

/** Where somebody is said to have been. */
const places = /(?:在|于|加入|进入|来自)([\u3400-\u9FFF]{2,12}?)[中里上]?(?:期间|实习|工作|任职|就职|担任|负责)/g

const words = new Intl.Segmenter('zh', { granularity: 'word' })

/**
 * What a text claims beyond its facts: numbers, and names of people, employers, schools and tools. Names show by being
 * no ordinary language: their signs don't stand together anywhere else. Rather an ordinary word too many than one
 * invented name.
 */
export function unfounded(text: string, facts: string) {
  const language = ordinaryLanguage()
  const known = new Set(pairsOf(facts))
  const numbers = new Set([
    ...numbersIn(facts),
    ...(facts.match(/[一二两三四五六七八九十百千]+/g) ?? []).map(numeral => String(valueOf(numeral))),
  ])
  const lowerFacts = facts.toLowerCase()
  const isKnown = (pair: string) => known.has(pair) || language.pairs.has(pair)
  const isNamed = (name: string) => facts.includes(name) || language.text.includes(name)

  const names = runsOf(text).flatMap((run) => {
    const parts = [...words.segment(run)]
    return parts.flatMap(({ segment, index }, place) => {
      const next = parts[place + 1]?.segment ?? ''
      const phrase = segment + next
      if (institutions.test(segment) && segment.length > 3 && !isNamed(segment))
        return [segment]
      if (institutions.test(next) && !joining.has(segment) && !isNamed(phrase))
        return [phrase]
      // The end of a name that the facts hold stands beside anything.
      const isSettled = index > 0 && known.has(run.slice(index - 1, index + 1))
      if (segment.length > 1 || !next || isSettled || joining.has(segment) || joining.has(next))
        return []
      const isName = next.length === 1 || (next.length === 2 && surnames.includes(segment))
      return isName && !isKnown(run.slice(index, index + 2)) ? [phrase] : []
    })
  })
  const others = [
    ...[...text.matchAll(places)].map(([, place]) => place).filter(place => !isNamed(place)),
    ...numbersIn(text).filter(number => !numbers.has(number)),
    ...(text.match(/[a-z][\w+#.-]*/gi) ?? []).filter(word => !lowerFacts.includes(word.toLowerCase())),
    ...(text.match(employers) ?? []).filter(name => !facts.includes(name)),
    ...schools.map(({ name }) => name).filter(name => text.includes(name) && !facts.includes(name)),
  ]
  return [...new Set([...names, ...others])]
}

/** What a resume is believed for. Its owner has said it, or it isn't so. */
const standings
  = /证书|资格证|持证|职称|学位|本科|硕士|博士|党员|奖学金|[特一二三]等奖|称号|获奖|[获荣]评|荣获|评为|优秀(?:员工|实习生|学生|干部|个人|毕业生)|经理|主管|总监|主任|[店护班组部会社队]士?长|独立上岗/g

/** The same for what stands in a resume. */
export const unproven = (text: string, facts: string) =>
  [...unfounded(text, facts), ...(text.match(standings) ?? []).filter(standing => !facts.includes(standing))]
