import type { Line } from '../document/line'
import type { PersonField } from '../words/labels'
import type { PersonFact } from './fields'
import { splitOutsideBrackets } from '../../../../utils/splitOutsideBrackets'
import { topicOf } from '../words/headings'
import { labelAndValue, personFieldFor, personLabelAndValue, splitAtLabels } from '../words/labels'
import { isChinese, looksLike } from '../words/looksLike'
import { cityIn, cityOfPlace } from '../words/places'
import { addressAt, townAndMore } from './addresses'
import { contactsIn, mobile, readers, recognize } from './fields'
import { inOneScript, isDocumentTitle, isSurnameFirst } from './names'

/** Fields whose values contain no spaces: what follows a space is another fact. */
const singleWordFields: PersonField[] = [
  'name',
  'gender',
  'birthday',
  'email',
  'wechat',
  'qq',
  'ethnic',
  'height',
  'weight',
  'marriage',
  'politicalStatus',
  'nowCityName',
  'targetCityName',
  'hometown',
  'educationBackground',
  'schoolName',
  'age',
]

const places: PersonField[] = ['nowCityName', 'targetCityName', 'hometown']

/** Fields that words within a sentence are easily mistaken for. */
const uncertainFields: PersonField[] = ['expectJob', 'specialtyName', 'expectIndustry']

/** The end of a value. "南京大学 商学院" is a single one. */
const valueEnd = /[\s,，;；]+(?![\u4E00-\u9FFF]{1,12}(?:学院|系)(?!\S))/g

/** The value of a field, and what else follows its label. */
function valuesOf(field: PersonField, text: string) {
  // Facts in brackets: "李华（女，28岁）", "大专（旅游英语）". But "阿杰（陈志杰）" has two names.
  const [, value, note] = /^([^（(]+)[（(]([^（()）]+)[）)]$/.exec(text) ?? []
  if (value && (field === 'educationBackground' || ((field === 'name' || field === 'schoolName') && factsIn(note).every(({ field }) => field))))
    return [value, note]
  // Names in two scripts, and remarks on a school: "穆罕默德（Muhammad Al-Hassan）", "江南大学（985，211）".
  if (note && (field === 'name' || field === 'schoolName'))
    return field === 'name' && /[,，]/.test(note) ? [value, note] : [text]
  const isSpread = /^\p{Script=Han}(?: \p{Script=Han})+$/u.test(text)
  // Another field follows: "财务主管 期望月薪8000".
  const beforeField = () => [...text.matchAll(/ (?=[\u4E00-\u9FFF]{2})/g)].find(({ index }) => personLabelAndValue(text.slice(index + 1)))
  const isOne = singleWordFields.includes(field) && isChinese(text) && !isSpread && !(field === 'name' && /^[a-z]/i.test(text))
  // A place in two words: "湖南 长沙".
  const isPlace = ([rest]: string[]) => places.includes(field) && cityOfPlace(rest) !== undefined
  const end = field === 'phone'
    ? /(?<![\s,，;；])[\s,，;；]+(?=[\u4E00-\u9FFF]{2}|[\w.]+@|\d{2}岁)/.exec(text)
    : isOne
      ? [...text.matchAll(valueEnd)].find(({ 0: sign, index }) => !isPlace(text.slice(index + sign.length).split(/[\s,，;；]/)))
      : beforeField()
  return end ? [text.slice(0, end.index), text.slice(end.index + end[0].length)].filter(Boolean) : [text]
}

/** Phone numbers abroad: "+852 9123 4567", "+1 (617) 555-0182", "617 555 0182". No date or address may follow. */
const abroad = new RegExp([
  '\\+\\d{1,3}[ -]?(?:\\(\\d+\\) ?|\\d{1,3}[ -])?\\d{3,}(?:[ -]\\d{3,}){0,2}',
  '\\(\\+?\\d{2,4}\\) ?\\d{3,4}[ -]?\\d{4,7}',
  '(?<!\\S)(?:\\d{3} \\d{3}[ -]\\d{4}|0\\d{4} \\d{6})',
].map(form => `${form}(?![\\w-]|[.@]\\w)`).join('|'), 'g')
/** Replaces the spaces within a phone number, as other spaces separate facts. */
const phoneSpace = '\u2060'

function factsIn(text: string): PersonFact[] {
  const [label = '', content = ''] = personLabelAndValue(text) ?? []
  const field = personFieldFor(label)
  if (field) {
    // As a wanted city, 乡村 and 中关村 are no addresses.
    const isAddress = places.includes(field) && (field !== 'targetCityName' || /\d ?[号弄栋幢楼室]/.test(content))
    const [main, ...others] = (isAddress && townAndMore(content)) || valuesOf(field, content)
    const read = readers[field]
    const value = read ? read(main) ?? '' : main
    // 离异 has no field, and doesn't belong in a resume.
    const knownField = value !== '' ? field : field === 'marriage' ? 'none' : undefined
    const fact = { field: knownField, value, text: `${label}：${main}` }
    return [...main ? [fact] : [], ...others.filter(Boolean).flatMap(factsIn)]
  }
  const address = addressAt(text)
  if (address >= 0)
    return [text.slice(0, address).trim(), `地址：${text.slice(address)}`].filter(Boolean).flatMap(factsIn)
  // The wanted job: "求职信息：保育员".
  if (content && topicOf(label) === 'wish' && !/[，,]/.test(content))
    return [{ field: 'expectJob', value: content, text }]
  // Facts after a general label: "个人情况：乔大海，59岁".
  if (content && topicOf(label) === 'basic')
    return factsIn(content)
  // Graduations: "1990年 初中毕业", "2015年7月毕业于江南大学会计学专业".
  const [, when, school, major] = /^(\d{4}年(?:\d{1,2}月)?) ?([\u4E00-\u9FFF]{2,3}毕业)$/.exec(text)
    ?? /^(\d{4}年(?:\d{1,2}月)?)?毕业于(.+?(?:大学|学院|学校|中学))(.*)$/.exec(text) ?? []
  if (school)
    return [when && `${when}毕业`, school, major].flatMap(fact => fact ? factsIn(fact) : [])
  const recognized = recognize(text)
  if (recognized)
    return [recognized]
  // "Sun Moyan, PhD" and "Jane Miller, BSN, RN" are names.
  if (isSurnameFirst(text) || /^[A-Z][\w.'-]+ [A-Z][^,]{0,60},? (?:Ph\.?D|RN|CPA|PMP|[BM][A-Z]{1,2}[A-Zc])\b[A-Zc., ]*$/.test(text))
    return [{ value: text, text }]
  // Facts in brackets after a name: "纪晓岚（女，28岁）", "古丽·买买提（女，可出差）".
  const [, person = '', note = ''] = /^([\p{Script=Han}·]{2,20})[（(]([^（()）]+)[）)]$/u.exec(text) ?? []
  if ((looksLike.person(person) || person.includes('·')) && factsIn(note).some(({ field }) => field))
    return [{ value: person, text: person }, ...factsIn(note)]
  // Contacts with short labels: "M: 13916000104 E: li@qq.com".
  const { phone, email, rest } = contactsIn(text)
  if (phone && email && /^[a-z]{0,2}$/i.test(rest))
    return [{ field: 'phone', value: phone, text: phone }, { field: 'email', value: email, text: email }]
  const sentences = text.split(/。\s*/).filter(Boolean)
  const facts = sentences.length > 1 ? sentences.flatMap(factsIn) : []
  if (facts.some(({ field }) => field))
    return facts
  // Chinese facts are also separated by spaces: "男，32岁，本科", "高峰 男 1986.8出生". "Wei Chen, Shanghai" has two facts.
  const signs = isChinese(text) ? /[,，、/;；]| (?![a-z])|(?<![a-z]) /gi : /[,，、/;；]| (?=\S{0,40}(?:[\d@]|[a-z]\.[a-z]{2}))|(?<=[\d@]\S{0,40}) /g
  const pieces = label || text.length > 200
    ? []
    : splitOutsideBrackets(text.replace(abroad, number => number.replaceAll(' ', phoneSpace)), signs)
        .map(piece => piece.replaceAll(phoneSpace, ' '))
        .filter(Boolean)
  const isList = pieces.length > 1 && pieces.every(piece => piece.length <= (isChinese(piece) && !piece.includes('@') ? 20 : 40))
  const results = isList ? pieces.map(recognize) : []
  const isKnown = (piece: string, index: number) => results[index] || looksLike.person(piece)
  // "想找 服务员 或者 收银员" isn't split.
  const isGuessed = (fact?: PersonFact) => !!fact && uncertainFields.includes(fact.field!)
  // "应届硕士毕业生，做过两段品牌实习，能写文案也能看数据" is a sentence.
  const isShort = (piece: string) => piece.length < 8 || !isChinese(piece)
  const isSure = pieces.filter(isKnown).length * 2 > pieces.length
    || (results.some(fact => fact && !isGuessed(fact))
      && pieces.every((piece, index) => isShort(piece) || isKnown(piece, index)))
  // Only the first part is a fact: "月嫂，有10年经验，带过60多个宝宝".
  const firstApart = !isSure && isGuessed(results[0]) ? [pieces[0], text.slice(pieces[0].length).replace(/^[,，、/;； ]+/, '')] : [text]
  // The label in "电话/微信 13731900417" isn't a fact.
  const texts = isSure ? pieces.filter(piece => !/^(?:电话|手机|微信)$/.test(piece)) : firstApart
  return texts.flatMap(piece =>
    isSure && personLabelAndValue(piece) ? factsIn(piece) : recognize(piece) ?? { value: piece, text: piece })
}

/** Replaces the dot within a name, as other dots separate facts. */
const nameDot = '\u2027'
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
  `[^]*?(?:${mobile.source}(?:[（(][^（()）]*[）)])?|(?=${backToPerson}))`,
].join(''), 'g')

/** The facts about a person, in order. A label may be in the cell before its value. */
export function personFacts(lines: Line[]): PersonFact[] {
  const others: PersonFact[] = []
  const texts = lines
    .map(({ cells }) => cells.join('\n').replace(relative, (text) => {
      others.push({ field: 'none', value: '', text })
      return '\n'
    }))
    .join('\n')
    // Vertical names.
    .replace(/^\p{Script=Han}(?:\n(?![男女])\p{Script=Han}){1,3}$/gmu, name => looksLike.person(name) ? name.replaceAll('\n', '') : name)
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
    // Labels in brackets: "【姓名】秦奋【电话】13900000001".
    .replace(/(?<!^)【(?=[^【】]{2,6}】)/gm, '\n【')
    // A label with a slash: "Name / Surname: Jane Doe".
    .replace(/^(\w+) \/ (?=\w+[:：])/gm, (labels, first: string) => personFieldFor(first) ? `${first}/` : labels)
    // Several wanted jobs: "求职意向：列车乘务 / 安检".
    .replace(/(?<=(?:求职|应聘|期望|意向)[\u4E00-\u9FFF]{0,4}[:：][^|｜\n]{1,30}) \/ /g, '、')
    // Wanted cities after the job: "求职意向：数据分析师 | 上海 / 深圳". Alone, "北京 | 朝阳" is an address.
    .replace(/(?<=(?:求职|应聘|期望|意向)[\u4E00-\u9FFF]{0,4}[:：][^\n]{1,40}[|｜] ?)[\u4E00-\u9FFF]+(?: ?[/、] ?[\u4E00-\u9FFF]+)+/g, (towns) => {
      const all = towns.split(/ ?[/、] ?/)
      return all.every(town => cityIn(town) === town) ? `期望城市：${all.join('、')}` : towns
    })
    .split(/[\n|｜•·\p{Co}\p{So}]|\s{2,}| [-–—/] /u)
    .map(text => text.replaceAll(nameDot, '·'))
    .flatMap(splitAtLabels)
    .map(text => text.replace(/^(?:.{0,3}[您你]|大家)好[，,！!。\s]*/, ''))
    // Icons and signs around a fact.
    .map(text => text.replace(/^[^\p{L}\p{N}+(（【〖《“"]+|(?<![。*{\s])[。*{\s]+$|(?<=\p{Script=Han})\.$/gu, '').replace(/^【([^【】]+)】$/, '$1').trim())
    .map(text => text.replace(/^(?!.*[:：]).+|(?<=^姓名[:：]).+/, inOneScript))
    .filter(Boolean)
    .slice(0, 500)
  const isLabel = (text = '') => !!personFieldFor(text) && !/\d{5}|^[照相]片/.test(text) && !labelAndValue(text)?.[1]
  const facts = texts.flatMap((text, index) => {
    if (isLabel(texts[index - 1]) && !isLabel(text) && !labelAndValue(text)?.[1])
      return factsIn(`${texts[index - 1].replace(/[:：]\s*$/, '')}：${text}`)
    return isLabel(text) ? [] : factsIn(text)
  })
  return [...facts, ...others]
}
