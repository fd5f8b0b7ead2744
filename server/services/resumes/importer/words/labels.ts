import type { CvBasic } from '@domain/records'
import { details } from '@domain/resumes/paper/header'
import { parseTable } from '@domain/tables/rows'
import entryTable from './entryLabels.tsv?raw'
import table from './personLabels.tsv?raw'

/** A personal detail that a label stands for, or `none` if it doesn't belong in a resume. */
export type PersonField = keyof CvBasic | 'schoolName' | 'specialtyName' | 'educationBackground' | 'endTime' | 'age' | 'none'

/**
 * What a label within an entry stands for: `name` for the employer, school or project, `department` for a department or
 * college, `role` for the job or subject, `text` for the description, and `more` for details without a field, such as
 * 技术栈.
 */
export type LabelMeaning = 'when' | 'name' | 'department' | 'role' | 'degree' | 'city' | 'text' | 'more'

/** Titles and labels may be in traditional characters, as in Hong Kong and Macau: 實習經歷, 性別. */
const traditional = '學歷經驗實習踐項獎證書榮譽專業資質歲個簡評價優勢總結語職務崗單組織團動興愛養訓課題論參與創競賽導師畢時間號碼電話聯絡繫機郵貫現區戶國別狀況齡稱長標執發會開張軟設計無關護報'
const simplified = '学历经验实习践项奖证书荣誉专业资质岁个简评价优势总结语职务岗单组织团动兴爱养训课题论参与创竞赛导师毕时间号码电话联络系机邮贯现区户国别状况龄称长标执发会开张软设计无关护报'
const traditionalSign = new RegExp(`[${traditional}]`, 'g')
export const inSimplified = (text: string) =>
  text.replace(traditionalSign, sign => simplified[traditional.indexOf(sign)])

const lettersOf = (text: string) => inSimplified(text).toLowerCase().replace(/[^\w\u4E00-\u9FFF]/g, '')

/** Maps the labels in a table to their meaning. */
const meaningsIn = <Meaning>(table: string) => new Map(
  parseTable<{ meaning: Meaning, labels: string }>(table).flatMap(({ meaning, labels }) =>
    labels.split(' ').map((label): [string, Meaning] => [label, meaning]),
  ),
)
/** To teach the importer another label of a personal detail, such as 手机号, add it to personLabels.tsv. */
const personFields = meaningsIn<PersonField>(table)
/** To teach the importer another label within entries, such as 项目职责, add it to entryLabels.tsv. */
const entryFields = meaningsIn<LabelMeaning>(entryTable)
/** The labels in the app's own resumes. */
for (const [field, [chinese, english]] of Object.entries(details)) {
  for (const label of [chinese, english].map(lettersOf))
    personFields.has(label) || personFields.set(label, field as PersonField)
}
/** 求职意向, 应聘岗位, 职位意向 and all other labels of the wanted job. */
for (const aim of ['求职', '应聘', '期望', '想找的', '意向', '目标', '申请', '竞聘', '报考']) {
  for (const job of ['意向', '目标', '职位', '岗位', '工种', '职务', '职业', '职能', '工作', '方向'])
    personFields.set(aim + job, 'expectJob').set(job + aim, 'expectJob')
}
/** 现住地址, 家庭详细地址, 户口所在地 and all other labels of where a person lives or is registered. */
for (const home of ['住址', '住地', '住地址', '住所', '居住地', '居住地址', '地址', '详细地址', '所在地', '所在地址']) {
  for (const now of ['', '现', '现在', '目前', '当前', '常', '家庭', '现家庭', '联系', '通讯', '通信', '邮寄', '身份证'])
    personFields.set(now + home, 'nowCityName')
  for (const from of ['户籍', '户口', '籍贯', '老家', '户口所在地', '户籍所在地'])
    personFields.set(from + home, 'hometown')
}

/** Splits a label that asks for two things: "毕业学校及专业". */
export function splitLabel(label: string) {
  const parts = label.split(/[及和与/、]|(?<=身高)(?=体重)/)
  return parts.every(part => personFields.has(lettersOf(part)) || entryFields.has(lettersOf(part))) ? parts : [label]
}
/** Begins the part of a label that can be ignored: "联系电话/微信" counts as 联系电话, and 期望职位2 as 期望职位. */
const labelEnd = /[/、(（]|(?<=^(?:期望|希望|意向|求职|应聘).{0,6})\d$/
/** The personal detail that a label stands for: `phone` for 手机号. */
export const personFieldFor = (label: string) => personFields.get(lettersOf(label))
  ?? personFields.get(lettersOf(splitLabel(label)[0].split(labelEnd)[0]))
/** What a label within an entry stands for: `role` for 职位. Numbers can be ignored: "项目二" is a 项目. */
export const entryFieldFor = (label: string) => entryFields.get(lettersOf(label))
  ?? entryFields.get(lettersOf(splitLabel(label)[0]).replace(/[一二三四五六七八九十\d]{1,2}$/, ''))

const longestFirst = [...personFields.keys()].sort((a, b) => b.length - a.length)
/** Any label of a personal detail, with its colon. */
const anyLabel = new RegExp(`(?:${longestFirst.filter(label => /[\u4E00-\u9FFF]/.test(label)).join('|')}|\\b(?:e-?mail|${longestFirst.filter(label => /^[a-z]+$/.test(label)).join('|')}))\\s*[:：]`, 'gi')

/** A label with spaces between its characters: 性    别. */
const spreadLabel = new RegExp(`(?<![\\u4E00-\\u9FFF])(?=[\\u4E00-\\u9FFF]\\s)(?:${
  [...longestFirst, '职称'].filter(label => /^[\u4E00-\u9FFF]{2,4}$/.test(label)).map(label => [...label].join('\\s+')).join('|')
})(?![\\u4E00-\\u9FFF])`, 'g')
/** Removes the spaces within labels: "性    别：男        民    族    汉". */
export const joinLabels = (text: string) => text.replace(spreadLabel, label => label.replace(/\s/g, ''))

/** Splits a text before each label but the first: "姓名：李华性别：女". */
export function splitAtLabels(text: string): string[] {
  const places = [...text.matchAll(anyLabel)].filter(({ 0: label, index }) => {
    const before = text.slice(0, index)
    // English labels may contain spaces.
    return /^[a-z]/i.test(label) ? /[,，;；。]\s*$/.test(before) : /[\s,，;；、。）)】〗\]]$/.test(before) || /[:：]/.test(before)
  }).map(({ index }) => index).filter(Boolean)
  return [0, ...places].map((place, index) => text.slice(place, places[index]).replace(/(?<![\s,，;；、。])[\s,，;；、。]+$/, ''))
}

/** A label with a space instead of a colon: "手机 13812345678". */
const labelWithSpace = /^([\u4E00-\u9FFF]{2,6}|phone|mobile|tel|e-?mail|address|location|wechat)(?: +|(?=\d))(\S.*)$/i

/** The label and value of a field, which may have no colon: "生日 1999.04", "期望月薪8000", "Phone +44 7700 900123". */
export function personLabelAndValue(text: string): [label: string, value: string] | undefined {
  const [, label = '', value = ''] = labelWithSpace.exec(text) ?? /^(籍贯|学历|民族|户籍)([\u4E00-\u9FFF]{2,8})$/.exec(text) ?? []
  return labelAndValue(text) ?? (personFieldFor(label) ? [label, value] : undefined)
}

/** Removes the translation of a label: "姓名 Name", "电话/Phone". */
export function withoutTranslation(cell: string) {
  const [, label = '', english = '', more = ''] = /^([\u4E00-\u9FFF]{2,8}) ?\/? ?([a-z][a-z ]*?)( ?[:：].*)?$/i.exec(cell) ?? []
  const isBoth = (personFieldFor(label) || entryFieldFor(label)) && (personFieldFor(english) || entryFieldFor(english) || /^education$/i.test(english))
  return isBoth ? label + more : cell
}

/** The label and value of a text with a colon, or with the label in brackets. */
export function labelAndValue(text: string): [label: string, value: string] | undefined {
  const [, label, value] = /^([^:：]{1,24})[:：](.*)$/s.exec(text) ?? /^[【〖[]([^\d【】〖〗[\]]{2,12})[】〗\]](.+)$/.exec(text) ?? []
  return label === undefined || /^https?$/.test(label) ? undefined : [label.trim(), value.trim()]
}
