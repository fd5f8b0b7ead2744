import { schools } from '@domain/tables/schools'
import { lazy } from '../../lazy'
import { wordsIn } from '../writing/wordLists'

/** The house's own texts: what stands in them is ordinary language. Those with the names of employers are left out. */
const texts = import.meta.glob<string>(
  ['../**/*.{md,tsv}', '!../**/{exam-sets,workspaces}.md', '@domain/resumes/cases/*.json'],
  { query: '?raw', import: 'default', eager: true },
)

const runsOf = (text: string) => text.match(/[\u3400-\u9FFF]+/g) ?? []
const pairsOf = (text: string) =>
  runsOf(text).flatMap(run => Array.from({ length: run.length - 1 }, (_, place) => run.slice(place, place + 2)))

const ordinaryLanguage = lazy(() => {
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

/** Honours, papers, ranks and pay: ordinary words, and yet nobody is told of them without proof. */
const distinctions = /奖(?!金)|冠军|证书|(?:护士|[店组班队部厨校园站])长|主管|经理|总监|工资|薪|收入|待遇/g

/** Where somebody is said to have been. */
const stays = /(?:在|于|加入|进入|来自)([\u3400-\u9FFF]{2,12}?)[中里上]?(?:期间|实习|工作|任职|就职|担任|负责)/g

/** Companies, schools and the like, which show by how their names end. */
function institutionsIn(text: string, facts: string) {
  const language = ordinaryLanguage()
  const isNamed = (name: string) => facts.includes(name) || language.text.includes(name)
  return runsOf(text).flatMap((run) => {
    const parts = wordsIn(run)
    return parts.flatMap((word, place) => {
      const whole = word + (parts[place + 1] ?? '')
      if (institutions.test(word) && word.length > 3 && !isNamed(word))
        return [word]
      return institutions.test(parts[place + 1] ?? '') && !joining.has(word) && !isNamed(whole) ? [whole] : []
    })
  })
}

/** What looks like a name, as its signs stand together neither in the facts nor in ordinary language. */
function namesIn(text: string, facts: string) {
  const language = ordinaryLanguage()
  const known = new Set(pairsOf(facts))

  return runsOf(text).flatMap((run) => {
    const parts = wordsIn(run)
    let end = 0
    return parts.flatMap((word, place) => {
      const start = end
      end += word.length
      const next = parts[place + 1] ?? ''
      // The end of a name that the facts hold stands beside anything.
      const isSettled = start > 0 && known.has(run.slice(start - 1, start + 1))
      if (word.length > 1 || !next || isSettled || joining.has(word) || joining.has(next))
        return []
      const isName = next.length === 1 || (next.length === 2 && surnames.includes(word))
      const pair = run.slice(start, start + 2)
      return isName && !known.has(pair) && !language.pairs.has(pair) ? [word + next] : []
    })
  })
}

/** Schools, employers, tools and distinctions that surely don't stand in the facts. */
export function namedBeyond(text: string, facts: string) {
  const named = [
    ...(text.match(/[a-z][\w+#.-]*/gi) ?? []),
    ...(text.match(employers) ?? []),
    ...(text.match(distinctions) ?? []),
    ...schools.map(({ name }) => name).filter(name => text.includes(name)),
  ]
  return [...institutionsIn(text, facts), ...named.filter(name => !facts.toLowerCase().includes(name.toLowerCase()))]
}

/**
 * What a text claims beyond its facts. Numbers, words in letters, schools and well-known employers must stand in the
 * facts. Other names show by being no ordinary language, which is whatever the house's own texts say. An ordinary word
 * is rather taken for a name than an invented name for a word.
 */
export function unfounded(text: string, facts: string) {
  const numbers = new Set([
    ...numbersIn(facts),
    ...(facts.match(/[一二两三四五六七八九十百千]+/g) ?? []).map(numeral => String(valueOf(numeral))),
  ])
  const places = [...text.matchAll(stays)].map(([, place]) => place)
  return [...new Set([
    ...namesIn(text, facts),
    ...places.filter(place => !facts.includes(place) && !ordinaryLanguage().text.includes(place)),
    ...numbersIn(text).filter(number => !numbers.has(number)),
    ...namedBeyond(text, facts),
  ])]
}
