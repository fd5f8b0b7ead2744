import { schools } from '@domain/tables/schools'
import { lazy } from '../../utils/lazy'
import { wordsIn } from '../writing/wordLists'

/**
 * The texts that come with the app. Whatever occurs in them counts as ordinary language. Texts with names of employers
 * are left out.
 */
const ownTexts = import.meta.glob<string>(
  ['../**/*.{md,tsv}', '!../**/{exam-sets,workspaces}.md', '@domain/resumes/cases/*.json'],
  { query: '?raw', import: 'default', eager: true },
)

const runsOf = (text: string) => text.match(/[\u3400-\u9FFF]+/g) ?? []
const pairsOf = (text: string) =>
  runsOf(text).flatMap(run => Array.from({ length: run.length - 1 }, (_, place) => run.slice(place, place + 2)))

const ordinaryLanguage = lazy(() => {
  const text = Object.values(ownTexts).join('\n')
  return { text, pairs: new Set(pairsOf(text)) }
})

const digits = '零一二三四五六七八九'
const multipliers: Record<string, number> = { 十: 10, 百: 100, 千: 1000 }
/** Converts a Chinese numeral: "三十五" is 35. */
export function valueOf(numeral: string) {
  let sum = 0
  let digit = 0
  for (const sign of numeral.replace(/两/g, '二')) {
    if (multipliers[sign]) {
      sum += (digit || 1) * multipliers[sign]
      digit = 0
    }
    else {
      digit = digits.indexOf(sign)
    }
  }
  return sum + digit
}

/** Numerals before a unit: "三年" is a claim, "三个要点" only a phrase. */
const countedNumerals
  = /(?<![一二两三四五六七八九十百千])([一二两三四五六七八九十百千]+)([多余几])?(?=个?(?:月|季度|学期|小时)|[人名位年周天次倍成万亿元场家篇项份件台套届级]|分钟)/g
/** Numerals from ten are claims whatever follows: "三百碗". */
const largeNumerals = /(?<![一二两三四五六七八九十百千])([一二两三四五六七八九][十百千][一二两三四五六七八九十百千]*)([多余几])?/g
const toDigits = (match: string, numeral: string, more = '') => numeral === '一' ? match : valueOf(numeral) + more
/** All numbers of a text in digits, with a sign that changes their value, such as % or 万. */
export function numbersIn(text: string) {
  const withDigits = text
    .replace(/百分之([一二两三四五六七八九十百]+)/g, (_, numeral) => `${valueOf(numeral)}%`)
    .replace(countedNumerals, toDigits)
    .replace(largeNumerals, toDigits)
  return (withDigits.match(/\d[\d,]*(?:\.\d+)?\s*[%％倍成万亿]?/g) ?? []).map(number =>
    number
      .replace(/[,\s]/g, '')
      .replace('％', '%')
      .replace(/^0+(?=\d)/, ''),
  )
}

/** Characters that are hardly ever used except as surnames. */
const surnames
  = '王李张刘陈杨赵吴徐孙胡朱郭罗梁宋郑谢韩唐冯董萧程曹袁邓许傅沈彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏钟汪姜姚谭廖邹熊陆郝崔康邱秦侯邵孟雷尹黎乔贺赖龚'
/** Characters that can stand next to any other, and so don't indicate a name. */
const commonCharacters = new Set(
  '的了在和与及或是有为以从到对把被将于并而也都就又还很更最不没能会可要让给用按向由跟等个一二三两几每各该本这那其我你他她它们自己后前中上下里外内时过着地得做写说看想去来出',
)
const institutions
  = /(?:公司|集团|银行|证券|医院|大学|学院|中学|小学|科技|传媒|事务所|工作室|研究院|研究所|出版社|电视台|基金会|酒店|书局|报社|律所)$/
/** Employers that our texts mention as makers of tools. A generated text may only name them if the facts do. */
const employers
  = /腾讯|阿里|蚂蚁集团|字节跳动|抖音|华为|百度|京东|美团|小米|网易|拼多多|滴滴|快手|谷歌|微软|苹果公司|亚马逊|特斯拉|比亚迪|宝洁|联合利华|德勤|普华永道|安永|毕马威|麦肯锡/g

/** Awards, certificates, positions and pay. These are ordinary words, but must be supported by the facts. */
const distinctions = /奖(?!金)|冠军|证书|(?:护士|[店组班队部厨校园站])长|主管|经理|总监|工资|薪|收入|待遇/g

/** Names of employers and schools, such as 星河互动 in 在星河互动实习. */
const workplaces = /(?:在|于|加入|进入|来自)([\u3400-\u9FFF]{2,12}?)[中里上]?(?:期间|实习|工作|任职|就职|担任|负责)/g

/** Unknown companies, schools and similar institutions, recognized by the end of their names. */
function institutionsIn(text: string, facts: string) {
  const language = ordinaryLanguage()
  const isNamed = (name: string) => facts.includes(name) || language.text.includes(name)
  return runsOf(text).flatMap((run) => {
    const parts = wordsIn(run)
    return parts.flatMap((word, place) => {
      const whole = word + (parts[place + 1] ?? '')
      if (institutions.test(word) && word.length > 3 && !isNamed(word))
        return [word]
      return institutions.test(parts[place + 1] ?? '') && !commonCharacters.has(word) && !isNamed(whole) ? [whole] : []
    })
  })
}

/** Likely names: neighbouring characters that occur together neither in the facts nor in ordinary language. */
function unknownNamesIn(text: string, facts: string) {
  const language = ordinaryLanguage()
  const known = new Set(pairsOf(facts))

  return runsOf(text).flatMap((run) => {
    const parts = wordsIn(run)
    let position = 0
    return parts.flatMap((word, place) => {
      const start = position
      position += word.length
      const next = parts[place + 1] ?? ''
      // The character ends a name from the facts, so it doesn't begin a new one.
      const endsKnownName = start > 0 && known.has(run.slice(start - 1, start + 1))
      if (word.length > 1 || !next || endsKnownName || commonCharacters.has(word) || commonCharacters.has(next))
        return []
      const isName = next.length === 1 || (next.length === 2 && surnames.includes(word))
      const pair = run.slice(start, start + 2)
      return isName && !known.has(pair) && !language.pairs.has(pair) ? [word + next] : []
    })
  })
}

/** Schools, employers, tools and distinctions that the facts definitely don't contain. */
export function unfoundedNames(text: string, facts: string) {
  const named = [
    ...(text.match(/[a-z][\w+#.-]*/gi) ?? []),
    ...(text.match(employers) ?? []),
    ...(text.match(distinctions) ?? []),
    ...schools.map(({ name }) => name).filter(name => text.includes(name)),
  ]
  return [...institutionsIn(text, facts), ...named.filter(name => !facts.toLowerCase().includes(name.toLowerCase()))]
}

/**
 * The claims of a text that its facts don't support. Numbers, Latin words, schools and well-known employers must occur
 * in the facts. Other names are recognized as not being ordinary language. When in doubt, a word counts as a name.
 */
export function unfoundedClaims(text: string, facts: string) {
  const numbers = new Set([
    ...numbersIn(facts),
    ...(facts.match(/[一二两三四五六七八九十百千]+/g) ?? []).map(numeral => String(valueOf(numeral))),
  ])
  const places = [...text.matchAll(workplaces)].map(([, place]) => place)
  return [...new Set([
    ...unknownNamesIn(text, facts),
    ...places.filter(place => !facts.includes(place) && !ordinaryLanguage().text.includes(place)),
    ...numbersIn(text).filter(number => !numbers.has(number)),
    ...unfoundedNames(text, facts),
  ])]
}
