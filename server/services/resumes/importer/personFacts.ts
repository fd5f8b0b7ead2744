import type { PersonField } from './labels'
import type { Line } from './line'
import type { PersonFact } from './personFields'
import { addressAt, townAndMore } from './addresses'
import { cutAt } from './facts'
import { topicOf } from './headings'
import { beforeLabels, fieldNamed, fieldTold, labelled } from './labels'
import { isChinese, looks } from './looks'
import { inOneScript, isSurnameFirst, isTitle } from './names'
import { clearly, contactsIn, mobile, readers } from './personFields'
import { cityIn, homeIn } from './places'

/** Fields whose values have no blank in them: what follows one is another fact. */
const single: PersonField[] = [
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

/** What a single word may seem to tell in the midst of a sentence */
const guessed: PersonField[] = ['expectJob', 'specialtyName', 'expectIndustry']

/** "南京大学 商学院" is one value. */
const valueEnd = /[\s,，;；]+(?![\u4E00-\u9FFF]{1,12}(?:学院|系)(?!\S))/g

/** The value of a field, and what else stands behind its label. */
function valuesOf(field: PersonField, text: string) {
  // "李华（女，28岁）" and "大专（旅游英语）", but "阿杰（陈志杰）" has two names.
  const [, value, note] = /^([^（(]+)[（(]([^（()）]+)[）)]$/.exec(text) ?? []
  if (value && (field === 'educationBackground' || ((field === 'name' || field === 'schoolName') && factsIn(note).every(({ field }) => field))))
    return [value, note]
  // "穆罕默德（Muhammad Al-Hassan）" and "江南大学（985，211）"
  if (note && (field === 'name' || field === 'schoolName'))
    return field === 'name' && /[,，]/.test(note) ? [value, note] : [text]
  const isSpread = /^\p{Script=Han}(?: \p{Script=Han})+$/u.test(text)
  // "财务主管 期望月薪8000"
  const beforeField = () => [...text.matchAll(/ (?=[\u4E00-\u9FFF]{2})/g)].find(({ index }) => fieldTold(text.slice(index + 1)))
  const isOne = single.includes(field) && isChinese(text) && !isSpread && !(field === 'name' && /^[a-z]/i.test(text))
  // "湖南 长沙"
  const isPlace = ([rest]: string[]) => places.includes(field) && homeIn(rest) !== undefined
  const end = field === 'phone'
    ? /(?<![\s,，;；])[\s,，;；]+(?=[\u4E00-\u9FFF]{2}|[\w.]+@|\d{2}岁)/.exec(text)
    : isOne
      ? [...text.matchAll(valueEnd)].find(({ 0: sign, index }) => !isPlace(text.slice(index + sign.length).split(/[\s,，;；]/)))
      : beforeField()
  return end ? [text.slice(0, end.index), text.slice(end.index + end[0].length)].filter(Boolean) : [text]
}

/** "+852 9123 4567", "+1 (617) 555-0182" and "617 555 0182", but no date or mail address behind one */
const abroad = new RegExp([
  '\\+\\d{1,3}[ -]?(?:\\(\\d+\\) ?|\\d{1,3}[ -])?\\d{3,}(?:[ -]\\d{3,}){0,2}',
  '\\(\\+?\\d{2,4}\\) ?\\d{3,4}[ -]?\\d{4,7}',
  '(?<!\\S)(?:\\d{3} \\d{3}[ -]\\d{4}|0\\d{4} \\d{6})',
].map(form => `${form}(?![\\w-]|[.@]\\w)`).join('|'), 'g')
/** Stands for a blank within a number, where others part facts. */
const blank = '\u2060'

function factsIn(text: string): PersonFact[] {
  const [label = '', written = ''] = fieldTold(text) ?? []
  const field = fieldNamed(label)
  if (field) {
    // Whoever wishes for 乡村 or 中关村 lives in no house there.
    const isAddress = places.includes(field) && (field !== 'targetCityName' || /\d ?[号弄栋幢楼室]/.test(written))
    const [own, ...others] = (isAddress && townAndMore(written)) || valuesOf(field, written)
    const read = readers[field]
    const value = read ? read(own) ?? '' : own
    // 离异 is nobody's business, and no field takes it.
    const known = value !== '' ? field : field === 'marriage' ? 'none' : undefined
    const fact = { field: known, value, text: `${label}：${own}` }
    return [...own ? [fact] : [], ...others.filter(Boolean).flatMap(factsIn)]
  }
  const address = addressAt(text)
  if (address >= 0)
    return [text.slice(0, address).trim(), `地址：${text.slice(address)}`].filter(Boolean).flatMap(factsIn)
  // "求职信息：保育员"
  if (written && topicOf(label) === 'wish' && !/[，,]/.test(written))
    return [{ field: 'expectJob', value: written, text }]
  // "个人情况：乔大海，59岁"
  if (written && topicOf(label) === 'basic')
    return factsIn(written)
  // "1990年 初中毕业" and "2015年7月毕业于江南大学会计学专业"
  const [, when, school, major] = /^(\d{4}年(?:\d{1,2}月)?) ?([\u4E00-\u9FFF]{2,3}毕业)$/.exec(text)
    ?? /^(\d{4}年(?:\d{1,2}月)?)?毕业于(.+?(?:大学|学院|学校|中学))(.*)$/.exec(text) ?? []
  if (school)
    return [when && `${when}毕业`, school, major].flatMap(fact => fact ? factsIn(fact) : [])
  const known = clearly(text)
  if (known)
    return [known]
  // "Sun Moyan, PhD" and "Jane Miller, BSN, RN" are names.
  if (isSurnameFirst(text) || /^[A-Z][\w.'-]+ [A-Z][^,]{0,60},? (?:Ph\.?D|RN|CPA|PMP|[BM][A-Z]{1,2}[A-Zc])\b[A-Zc., ]*$/.test(text))
    return [{ value: text, text }]
  // "纪晓岚（女，28岁）" and "古丽·买买提（女，可出差）"
  const [, person = '', note = ''] = /^([\p{Script=Han}·]{2,20})[（(]([^（()）]+)[）)]$/u.exec(text) ?? []
  if ((looks.person(person) || person.includes('·')) && factsIn(note).some(({ field }) => field))
    return [{ value: person, text: person }, ...factsIn(note)]
  // "M: 13916000104 E: li@qq.com"
  const { phone, email, rest } = contactsIn(text)
  if (phone && email && /^[a-z]{0,2}$/i.test(rest))
    return [{ field: 'phone', value: phone, text: phone }, { field: 'email', value: email, text: email }]
  const sentences = text.split(/。\s*/).filter(Boolean)
  const told = sentences.length > 1 ? sentences.flatMap(factsIn) : []
  if (told.some(({ field }) => field))
    return told
  // "男，32岁，本科" and "高峰 男 1986.8出生", but "Wei Chen, Shanghai" has two facts.
  const signs = isChinese(text) ? /[,，、/;；]| (?![a-z])|(?<![a-z]) /gi : /[,，、/;；]| (?=\S{0,40}(?:[\d@]|[a-z]\.[a-z]{2}))|(?<=[\d@]\S{0,40}) /g
  const pieces = label || text.length > 200
    ? []
    : cutAt(text.replace(abroad, number => number.replaceAll(' ', blank)), signs).map(piece => piece.replaceAll(blank, ' ')).filter(Boolean)
  const isList = pieces.length > 1 && pieces.every(piece => piece.length <= (isChinese(piece) && !piece.includes('@') ? 20 : 40))
  const found = isList ? pieces.map(clearly) : []
  const isKnown = (piece: string, index: number) => found[index] || looks.person(piece)
  // "想找 服务员 或者 收银员" stays as it is.
  const isGuessed = (fact?: PersonFact) => !!fact && guessed.includes(fact.field!)
  // "应届硕士毕业生，做过两段品牌实习，能写文案也能看数据" is a sentence.
  const isShort = (piece: string) => piece.length < 8 || !isChinese(piece)
  const isSure = pieces.filter(isKnown).length * 2 > pieces.length
    || (found.some(fact => fact && !isGuessed(fact))
      && pieces.every((piece, index) => isShort(piece) || isKnown(piece, index)))
  // "月嫂，有10年经验，带过60多个宝宝"
  const begun = !isSure && isGuessed(found[0]) ? [pieces[0], text.slice(pieces[0].length).replace(/^[,，、/;； ]+/, '')] : [text]
  // "电话/微信 13731900417" has a label that tells nothing.
  const texts = isSure ? pieces.filter(piece => !/^(?:电话|手机|微信)$/.test(piece)) : begun
  return texts.flatMap(piece =>
    isSure && fieldTold(piece) ? factsIn(piece) : clearly(piece) ?? { value: piece, text: piece })
}

/** Stands for the dot within a name, where others part facts. */
const dot = '\u2027'
const dotted = /(?<![\p{L}\p{N}·•・])\p{Script=Han}{2,8}(?:[·•・]\p{Script=Han}{2,8})+(?![\p{L}\p{N}·•・])/gu
/** "古丽·买买提" is one name, "李华·产品经理" and "上海·未婚" are two facts. */
function withDots(text: string) {
  const parts = text.split(/[·•・]/)
  // "上海·浦东"
  if (parts.length === 2 && looks.city(parts[0]) && /^..区?$/.test(parts[1]) && [undefined, 'nowCityName'].includes(clearly(parts[1])?.field))
    return parts.join('')
  return parts.some(part => clearly(part) || fieldNamed(part)) ? text : parts.join(dot)
}

/** Where a line tells of its owner again, as "配偶：李强，本人电话：13900000001" */
const ownAgain = [
  '[\\s，,](?:本人|我|(?!工作单位|单位|职|年龄|(?:联系)?(?:电话|手机).{0,3}1)[\\u4E00-\\u9FFF]{2,6}[:：])',
  '(?<!电话|手机)\\n(?!.*[:：])',
  '[|；;·]|$',
].join('|')
/** Who is close to them, up to the number: "父亲：李建国 电话：13900000003" */
const relative = new RegExp([
  '(?<![^\\s，,；;（(])(?:父亲|母亲|父母|爸爸|妈妈|配偶|丈夫|妻子|爱人|老[公婆]|儿子|女儿|家属|监护人|紧急联系人)',
  '(?=[\\s（(]|[^\\s）)]{0,4}[:：]|(?:联系|电话|手机)*\\s?1\\d\\d)',
  `[^]*?(?:${mobile.source}(?:[（(][^（()）]*[）)])?|(?=${ownAgain}))`,
].join(''), 'g')

/** What the lines tell, one by one. A label may stand in a cell before its value. */
export function personFacts(lines: Line[]): PersonFact[] {
  const others: PersonFact[] = []
  const texts = lines
    .map(({ cells }) => cells.join('\n').replace(relative, (text) => {
      others.push({ field: 'none', value: '', text })
      return '\n'
    }))
    .join('\n')
    // A name may be written downwards.
    .replace(/^\p{Script=Han}(?:\n(?![男女])\p{Script=Han}){1,3}$/gmu, name => looks.person(name) ? name.replaceAll('\n', '') : name)
    .replace(/^(\p{Lu}[\p{L}'-]+)\n(\p{Lu}[\p{L}'-]+)(?=\n)/u, (lines, first: string, last: string) =>
      [first, last].some(text => isTitle(text) || looks.role(text) || (looks.city(text) && !looks.surname(last))) ? lines : `${first} ${last}`)
    // "姓名：阿依古丽 · 买买提江", but "姓名：张伟 · 性格开朗" has two facts.
    .replace(/(?<=姓名[:：] ?\p{Script=Han}{4,8}) [·•] (?=\p{Script=Han})/gu, '·')
    // "古丽．买买提", but further down "吃苦耐劳.工作认真" names nobody.
    .replace(/(?<=(?:^|简历\n|姓名[:：] ?)\p{Script=Han}{2,8})\.(?=\p{Script=Han}+(?:\s|$))/gu, '·')
    .replace(dotted, withDots)
    // An address that goes on below
    .replace(/(?<=linkedin\.com\/in\/[\w-]{0,80}-)\n/g, '')
    // "【姓名】秦奋【电话】13900000001"
    .replace(/(?<!^)【(?=[^【】]{2,6}】)/gm, '\n【')
    // "Name / Surname: Jane Doe"
    .replace(/^(\w+) \/ (?=\w+[:：])/gm, (labels, first: string) => fieldNamed(first) ? `${first}/` : labels)
    // "求职意向：列车乘务 / 安检"
    .replace(/(?<=(?:求职|应聘|期望|意向)[\u4E00-\u9FFF]{0,4}[:：][^|｜\n]{1,30}) \/ /g, '、')
    // "求职意向：数据分析师 | 上海 / 深圳", but "北京 | 朝阳" alone is where somebody lives.
    .replace(/(?<=(?:求职|应聘|期望|意向)[\u4E00-\u9FFF]{0,4}[:：][^\n]{1,40}[|｜] ?)[\u4E00-\u9FFF]+(?: ?[/、] ?[\u4E00-\u9FFF]+)+/g, (towns) => {
      const all = towns.split(/ ?[/、] ?/)
      return all.every(town => cityIn(town) === town) ? `期望城市：${all.join('、')}` : towns
    })
    .split(/[\n|｜•·\p{Co}\p{So}]|\s{2,}| [-–—/] /u)
    .map(text => text.replaceAll(dot, '·'))
    .flatMap(beforeLabels)
    .map(text => text.replace(/^(?:.{0,3}[您你]|大家)好[，,！!。\s]*/, ''))
    // Small pictures before a fact say what it is, too.
    .map(text => text.replace(/^[^\p{L}\p{N}+(（【〖《“"]+|(?<![。*{\s])[。*{\s]+$/gu, '').replace(/^【([^【】]+)】$/, '$1').trim())
    .map(text => text.replace(/^(?!.*[:：]).+|(?<=^姓名[:：]).+/, inOneScript))
    .filter(Boolean)
    .slice(0, 500)
  const isLabel = (text = '') => !!fieldNamed(text) && !/\d{5}|^[照相]片/.test(text) && !labelled(text)?.[1]
  const own = texts.flatMap((text, index) => {
    if (isLabel(texts[index - 1]) && !isLabel(text) && !labelled(text)?.[1])
      return factsIn(`${texts[index - 1].replace(/[:：]\s*$/, '')}：${text}`)
    return isLabel(text) ? [] : factsIn(text)
  })
  return [...own, ...others]
}
