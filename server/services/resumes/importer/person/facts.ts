import type { PersonField } from '../words/labels'
import type { PersonFact } from './recognize'
import { splitOutsideBrackets } from '../../../../utils/splitOutsideBrackets'
import { contactsIn } from '../words/contacts'
import { topicOf } from '../words/headings'
import { personFieldFor, personLabelAndValue } from '../words/labels'
import { isChinese, looksLike } from '../words/looksLike'
import { cityOfPlace } from '../words/places'
import { addressAt, townAndMore } from './addresses'
import { isSurnameFirst } from './names'
import { recognize } from './recognize'
import { valueReaders } from './values'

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

/** The end of a value. "南京大学 商学院" is a single value. */
const valueEnd = /[\s,，;；]+(?![\u4E00-\u9FFF]{1,12}(?:学院|系)(?!\S))/g

/** The value of a field, and what else follows its label. */
function valuesOf(field: PersonField, text: string) {
  // Facts in brackets: "李华（女，28岁）", "大专（旅游英语）". But "阿杰（陈志杰）" has two names.
  const [, value, note] = /^([^（(]+)[（(]([^（()）]+)[）)]$/.exec(text) ?? []
  if (value && (field === 'educationBackground' || ((field === 'name' || field === 'schoolName') && readFacts(note).every(({ field }) => field))))
    return [value, note]
  // Names in two scripts and remarks on a school stay whole: "穆罕默德（Muhammad Al-Hassan）", "江南大学（985，211）".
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
const foreignPhone = new RegExp([
  '\\+\\d{1,3}[ -]?(?:\\(\\d+\\) ?|\\d{1,3}[ -])?\\d{3,}(?:[ -]\\d{3,}){0,2}',
  '\\(\\+?\\d{2,4}\\) ?\\d{3,4}[ -]?\\d{4,7}',
  '(?<!\\S)(?:\\d{3} \\d{3}[ -]\\d{4}|0\\d{4} \\d{6})',
].map(form => `${form}(?![\\w-]|[.@]\\w)`).join('|'), 'g')
/** Replaces the spaces within a phone number, as other spaces separate facts. */
const phoneSpace = '\u2060'

/** A text about the person that fits no field. */
const textOnly = (text: string): PersonFact => ({ value: text, text })

/**
 * Reads a text in one of the forms in which people write facts about themselves. Returns undefined if it has another
 * form.
 */
type ReadForm = (text: string) => PersonFact[] | undefined

/** "现居地：浦东新区张杨路 88 号 男": a label, its value, and other facts that follow. */
const labelledFact: ReadForm = (text) => {
  const [label = '', content = ''] = personLabelAndValue(text) ?? []
  const field = personFieldFor(label)
  if (!field)
    return
  // As a wanted city, 乡村 and 中关村 are no addresses.
  const isAddress = places.includes(field) && (field !== 'targetCityName' || /\d ?[号弄栋幢楼室]/.test(content))
  const [main, ...others] = (isAddress && townAndMore(content)) || valuesOf(field, content)
  const read = valueReaders[field]
  const value = read ? read(main) ?? '' : main
  // 离异 has no field, and doesn't belong in a resume.
  const knownField = value !== '' ? field : field === 'marriage' ? 'none' : undefined
  const fact = { field: knownField, value, text: `${label}：${main}` }
  return [...main ? [fact] : [], ...others.filter(Boolean).flatMap(readFacts)]
}

/** "28岁 莲前西路 88 号": an address without a label, maybe after other facts. */
const address: ReadForm = (text) => {
  const start = addressAt(text)
  return start < 0
    ? undefined
    : [text.slice(0, start).trim(), `地址：${text.slice(start)}`].filter(Boolean).flatMap(readFacts)
}

/** "求职信息：保育员" and "个人情况：乔大海，59岁": facts after the title of a section. */
const factsAfterTitle: ReadForm = (text) => {
  const [title = '', content = ''] = personLabelAndValue(text) ?? []
  if (content && topicOf(title) === 'wish' && !/[，,]/.test(content))
    return [{ field: 'expectJob', value: content, text }]
  return content && topicOf(title) === 'basic' ? readFacts(content) : undefined
}

/** "1990年 初中毕业" and "2015年7月毕业于江南大学会计学专业". */
const graduation: ReadForm = (text) => {
  const [, when, school, major] = /^(\d{4}年(?:\d{1,2}月)?) ?([\u4E00-\u9FFF]{2,3}毕业)$/.exec(text)
    ?? /^(\d{4}年(?:\d{1,2}月)?)?毕业于(.+?(?:大学|学院|学校|中学))(.*)$/.exec(text) ?? []
  return school
    ? [when && `${when}毕业`, school, major].flatMap(fact => fact ? readFacts(fact) : [])
    : undefined
}

/** "28岁" and "会计": a single fact without a label. */
const singleFact: ReadForm = (text) => {
  const fact = recognize(text)
  return fact && [fact]
}

/** "Zhao, Xinyi", "Sun Moyan, PhD" and "Jane Miller, BSN, RN": a name with a comma. */
const nameWithComma: ReadForm = (text) => {
  const hasDegree = /^[A-Z][\w.'-]+ [A-Z][^,]{0,60},? (?:Ph\.?D|RN|CPA|PMP|[BM][A-Z]{1,2}[A-Zc])\b[A-Zc., ]*$/
  return isSurnameFirst(text) || hasDegree.test(text) ? [textOnly(text)] : undefined
}

/** "纪晓岚（女，28岁）" and "古丽·买买提（女，可出差）": a name with facts in brackets. */
const nameWithFacts: ReadForm = (text) => {
  const [, name = '', note = ''] = /^([\p{Script=Han}·]{2,20})[（(]([^（()）]+)[）)]$/u.exec(text) ?? []
  return (looksLike.person(name) || name.includes('·')) && readFacts(note).some(({ field }) => field)
    ? [textOnly(name), ...readFacts(note)]
    : undefined
}

/** "M: 13916000104 E: li@qq.com": phone and email address with short labels. */
const shortContacts: ReadForm = (text) => {
  const { phone, email, rest } = contactsIn(text)
  return phone && email && /^[a-z]{0,2}$/i.test(rest)
    ? [{ field: 'phone', value: phone, text: phone }, { field: 'email', value: email, text: email }]
    : undefined
}

/** "本人性格开朗。28岁。": several sentences, of which at least one is a fact. */
const sentences: ReadForm = (text) => {
  const all = text.split(/。\s*/).filter(Boolean)
  const facts = all.length > 1 ? all.flatMap(readFacts) : []
  return facts.some(({ field }) => field) ? facts : undefined
}

/** What separates facts in Chinese: "男，32岁，本科", "高峰 男 1986.8出生". The slash in "8000元/月" doesn't. */
const chineseSeparators = /[,，、;；]|\/(?!(?<=[\dk千万元]\/)[年月天](?![\u4E00-\u9FFF]))| (?![a-z])|(?<![a-z]) /gi
/** In English, spaces only separate numbers and addresses. "Wei Chen, Shanghai" has two facts. */
const englishSeparators = /[,，、/;；]| (?=\S{0,40}(?:[\d@]|[a-z]\.[a-z]{2}))|(?<=[\d@]\S{0,40}) /g

/** Splits a text at everything that can separate facts. Returns nothing if it has a label or is too long for a list. */
function piecesOf(text: string) {
  if (personLabelAndValue(text)?.[0] || text.length > 200)
    return []
  const separators = isChinese(text) ? chineseSeparators : englishSeparators
  return splitOutsideBrackets(text.replace(foreignPhone, number => number.replaceAll(' ', phoneSpace)), separators)
    .map(piece => piece.replaceAll(phoneSpace, ' '))
    .filter(Boolean)
}

/** "男，32岁，本科": a list of facts. Any other text stays whole, without a field. */
function listedFacts(text: string): PersonFact[] {
  const pieces = piecesOf(text)
  const isList = pieces.length > 1
    && pieces.every(piece => piece.length <= (isChinese(piece) && !piece.includes('@') ? 20 : 40))
  const facts = isList ? pieces.map(recognize) : []
  const isKnown = (piece: string, index: number) => facts[index] || looksLike.person(piece)
  // Uncertain facts alone make no list: "想找 服务员 或者 收银员" isn't split.
  const isGuessed = (fact?: PersonFact) => !!fact && uncertainFields.includes(fact.field!)
  // "应届硕士毕业生，做过两段品牌实习，能写文案也能看数据" is a sentence.
  const isShort = (piece: string) => piece.length < 8 || !isChinese(piece)
  const isSure = pieces.filter(isKnown).length * 2 > pieces.length
    || (facts.some(fact => fact && !isGuessed(fact))
      && pieces.every((piece, index) => isShort(piece) || isKnown(piece, index)))
  if (isSure) {
    return pieces
      // The label in "电话/微信 13731900417" isn't a fact.
      .filter(piece => !/^(?:电话|手机|微信)$/.test(piece))
      .flatMap(piece => personLabelAndValue(piece) ? readFacts(piece) : recognize(piece) ?? textOnly(piece))
  }
  // Only the first part is a fact, and the rest is one text: "月嫂，有10年经验，带过60多个宝宝".
  const texts = isGuessed(facts[0])
    ? [pieces[0], text.slice(pieces[0].length).replace(/^[,，、/;； ]+/, '')]
    : [text]
  return texts.map(piece => recognize(piece) ?? textOnly(piece))
}

/** The most certain forms come first. */
const forms: ReadForm[] = [
  labelledFact,
  address,
  factsAfterTitle,
  graduation,
  singleFact,
  nameWithComma,
  nameWithFacts,
  shortContacts,
  sentences,
]

/** Reads a text about a person, such as "姓名：李华" or "男，32岁". Unknown text is returned as a fact without a field. */
export function readFacts(text: string): PersonFact[] {
  for (const read of forms) {
    const facts = read(text)
    if (facts)
      return facts
  }
  return listedFacts(text)
}
