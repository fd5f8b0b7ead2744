import type { Line } from '../document/line'
import type { PersonFact } from './recognize'
import { mobilePattern } from '../words/contacts'
import { labelAndValue, personFieldFor, splitAtLabels } from '../words/labels'
import { looksLike } from '../words/looksLike'
import { cityIn } from '../words/places'
import { readFacts } from './facts'
import { inOneScript, isDocumentTitle } from './names'
import { recognize } from './recognize'

/** Replaces the dot within a name, as other dots separate facts. */
const nameDot = '\u2027'
/** A name with a dot in it, or two facts: 古丽·买买提, 李华·产品经理. */
const dotted = /(?<![\p{L}\p{N}·•・])\p{Script=Han}{2,8}(?:[·•・]\p{Script=Han}{2,8})+(?![\p{L}\p{N}·•・])/gu
/** Keeps "古丽·买买提" together. In "李华·产品经理" and "上海·未婚", the dot separates two facts. */
function joinDottedName(text: string) {
  const parts = text.split(/[·•・]/)
  // A city with its district: "上海·浦东".
  if (parts.length === 2 && looksLike.city(parts[0]) && /^..区?$/.test(parts[1]) && [undefined, 'nowCityName'].includes(recognize(parts[1])?.field))
    return parts.join('')
  return parts.some(part => recognize(part) || personFieldFor(part)) ? text : parts.join(nameDot)
}

/** Where a text about a relative returns to the person: "配偶：李强，本人电话：13900000001". */
const backToPerson = [
  '[\\s，,](?:本人|我|(?!工作单位|单位|职|年龄|(?:联系)?(?:电话|手机).{0,3}1)[\\u4E00-\\u9FFF]{2,6}[:：])',
  '(?<!电话|手机)\\n(?!.*[:：])',
  '[|；;·]|$',
].join('|')
/** A relative, up to their phone number: "父亲：李建国 电话：13900000003". */
const relative = new RegExp([
  '(?<![^\\s，,；;（(])(?:父亲|母亲|父母|爸爸|妈妈|配偶|丈夫|妻子|爱人|老[公婆]|儿子|女儿|家属|监护人|紧急联系人)',
  '(?=[\\s（(]|[^\\s）)]{0,4}[:：]|(?:联系|电话|手机)*\\s?1\\d\\d)',
  `[^]*?(?:${mobilePattern.source}(?:[（(][^（()）]*[）)])?|(?=${backToPerson}))`,
].join(''), 'g')

/** Joins names and addresses that are broken into lines, or that have a dot in them. */
const withWholeNames = (text: string) => text
  // Vertical names, with a character in each line.
  .replace(/^\p{Script=Han}(?:\n(?![男女])\p{Script=Han}){1,3}$/gmu, name => looksLike.person(name) ? name.replaceAll('\n', '') : name)
  // "Jane" above "Miller", but not "Resume" above "Jane", or "Boston" above "Nurse".
  .replace(/^(\p{Lu}[\p{L}'-]+)\n(\p{Lu}[\p{L}'-]+)(?=\n)/u, (lines, first: string, last: string) =>
    [first, last].some(text =>
      isDocumentTitle(text) || looksLike.role(text) || (looksLike.city(text) && !looksLike.surname(last)))
      ? lines
      : `${first} ${last}`)
  // A dot with spaces: "姓名：阿依古丽 · 买买提江". But "姓名：张伟 · 性格开朗" has two facts.
  .replace(/(?<=姓名[:：] ?\p{Script=Han}{4,8}) [·•] (?=\p{Script=Han})/gu, '·')
  // A full stop as a dot: "古丽．买买提". Further down, as in "吃苦耐劳.工作认真", it isn't one.
  .replace(/(?<=(?:^|简历\n|姓名[:：] ?)\p{Script=Han}{2,8})\.(?=\p{Script=Han}+(?:\s|$))/gu, '·')
  .replace(dotted, joinDottedName)
  // A web address that continues in the next line.
  .replace(/(?<=linkedin\.com\/in\/[\w-]{0,80}-)\n/g, '')

/** The label of the wanted job: 求职意向： or 应聘岗位：. */
const wantedJobLabel = '(?:求职|应聘|期望|意向)[\\u4E00-\\u9FFF]{0,4}[:：]'
const severalJobs = new RegExp(`(?<=${wantedJobLabel}[^|｜\\n]{1,30}) / `, 'g')
const citiesAfterJob = new RegExp(`(?<=${wantedJobLabel}[^\\n]{1,40}[|｜] ?)[\\u4E00-\\u9FFF]+(?: ?[/、] ?[\\u4E00-\\u9FFF]+)+`, 'g')

/** Changes labels and lists so that the separators within them don't cut them. */
const withUsualLabels = (text: string) => text
  // Labels in brackets: "【姓名】秦奋【电话】13900000001".
  .replace(/(?<!^)【(?=[^【】]{2,6}】)/gm, '\n【')
  // A label with a slash: "Name / Surname: Jane Doe".
  .replace(/^(\w+) \/ (?=\w+[:：])/gm, (labels, first: string) => personFieldFor(first) ? `${first}/` : labels)
  // Slashes between wanted jobs become 、: "求职意向：列车乘务 / 安检".
  .replace(severalJobs, '、')
  // Cities after a wanted job get the label 期望城市: "求职意向：数据分析师 | 上海 / 深圳". Alone, "北京 | 朝阳" is an address.
  .replace(citiesAfterJob, (towns) => {
    const all = towns.split(/ ?[/、] ?/)
    return all.every(town => cityIn(town) === town) ? `期望城市：${all.join('、')}` : towns
  })

/** What separates facts: lines, bars, dots, icons, wide spaces, and dashes or slashes between spaces. */
const separators = /[\n|｜•·\p{Co}\p{So}]|\s{2,}| [-–—/] /u

/** Removes a greeting, and icons and signs around a fact: "您好！我叫王芳", "★ 男", "【会计】". */
const trimmed = (text: string) => text
  .replace(/^(?:.{0,3}[您你]|大家)好[，,！!。\s]*/, '')
  .replace(/^[^\p{L}\p{N}+(（【〖《“"]+|(?<![。*{\s])[。*{\s]+$|(?<=\p{Script=Han})\.$/gu, '')
  .replace(/^【([^【】]+)】$/, '$1')
  .trim()
  .replace(/^(?!.*[:：]).+|(?<=^姓名[:：]).+/, inOneScript)

/** Whether a text is only a label, whose value is in the next cell or line. */
const isLabel = (text = '') => !!personFieldFor(text) && !/\d{5}|^[照相]片/.test(text) && !labelAndValue(text)?.[1]

/**
 * The facts about a person in these lines, in order. What is said about relatives follows with the field `none`,
 * because their phone number is needed if there is no other.
 */
export function personFacts(lines: Line[]): PersonFact[] {
  const aboutRelatives: PersonFact[] = []
  const text = lines
    .map(({ cells }) => cells.join('\n').replace(relative, (text) => {
      aboutRelatives.push({ field: 'none', value: '', text })
      return '\n'
    }))
    .join('\n')
  const texts = withUsualLabels(withWholeNames(text))
    .split(separators)
    .map(text => text.replaceAll(nameDot, '·'))
    .flatMap(splitAtLabels)
    .map(trimmed)
    .filter(Boolean)
    .slice(0, 500)
  const facts = texts.flatMap((text, index) => {
    if (isLabel(texts[index - 1]) && !isLabel(text) && !labelAndValue(text)?.[1])
      return readFacts(`${texts[index - 1].replace(/[:：]\s*$/, '')}：${text}`)
    return isLabel(text) ? [] : readFacts(text)
  })
  return [...facts, ...aboutRelatives]
}
