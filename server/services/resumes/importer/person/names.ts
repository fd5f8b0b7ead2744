import { topicOf } from '../words/headings'
import { looksLike } from '../words/looksLike'
import { cityIn } from '../words/places'
import { recognize } from './recognize'

const notNames = /简历|求职|应聘|意向|信息|大学|学院|^(?:中国|[男女])|女士|党员|团员|群众|已婚|未婚|全职|兼职|族/
/** Titles of whole documents: "个人简历", "应聘人员登记表". */
const titles = /简历|履历$|^个人简介$|(?:登记|报名|推荐|应聘|履历|信息|申请|求职)表|^求职$|^照片|^相片|求职信(?!息)|^resum[eé]$|curriculum|^cv$/i
export const isDocumentTitle = (text: string) => (titles.test(text) && (text.length < 20 || /[表历][ a-z]+$/i.test(text))) || topicOf(text) === 'basic'

/** A nickname with the real name: "阿杰（李俊杰）", "皮皮（真名：皮定军）". */
const nickname = /^\p{Script=Han}{2,4}[（(](?:.{1,4}[:：])?(\p{Script=Han}{2,4})[）)]$/u

const isChineseName = (text: string) => /^\p{Script=Han}(?:\s?\p{Script=Han}){1,3}$/u.test(text) && !notNames.test(text) && !looksLike.role(text)
/** A name such as "古丽·买买提". */
const isDottedName = (text: string) => /^\p{Script=Han}+(?:·\p{Script=Han}+)+$/u.test(text) && !notNames.test(text)
/** A name such as "Zhao, Xinyi". */
export const isSurnameFirst = (text: string) => /^[a-z]+, [a-z]+$/i.test(text) && looksLike.surname(text.split(',')[0])
const isWesternName = (text: string) => isSurnameFirst(text)
  || (/^\p{Lu}[\p{L}\p{M}'’.-]+(?: \([A-Z][a-z]+\))?(?:(?: (?:de|del|da|dos|la|van|von|der|den|bin|al))* \p{Lu}[\p{L}\p{M}'’.-]*){1,3}(?:(?:, [A-Z]{2,4}c?)+| \([A-Z][a-z]+\))?$/u.test(text)
    && recognize(text)?.field !== 'nowCityName' && !/resume|curriculum|university/i.test(text) && !topicOf(text) && !looksLike.role(text))

/** Keeps only the first of two scripts: "林 悦 (Yue Lin)", "Yue Lin（林悦）". */
export function inOneScript(text: string) {
  const [, chinese = '', latin = ''] = /^([\p{Script=Han} ]+)[（( ]([a-z][^（()）]+)[）)]?$/iu.exec(text) ?? []
  const [, first = '', second = ''] = /^([a-z][^（()）]+)[（(]([\p{Script=Han} ]+)[）)]$/iu.exec(text) ?? []
  const isSameName = looksLike.person(chinese || second) && isWesternName(latin || first.trim())
  return isSameName ? (chinese || first).trim() : text
}

/** The name in a title: "徐梓萱的个人简历", "古丽·买买提的简历". But "李华·产品经理的简历" has a job, too. */
function nameInTitle(text: string) {
  const [dottedName = ''] = /^\p{Script=Han}+(?:·\p{Script=Han}+)+(?=的)/u.exec(text) ?? []
  return dottedName && !dottedName.split('·').some(recognize) ? dottedName : text.split(/\P{Script=Han}+|个人|求职|简历|的|应聘/u).find(looksLike.person)
}
/** The name in an introduction: "我叫王芳". */
const introducedName = (text: string) => /^(?:大家好|[您你]好)?[，,]?(?:(?:我|本人)[叫是]|叫|本人|姓名)(?!姓)(\p{Script=Han}{2,3})(?=$|[\s，,])/u.exec(text)?.[1] ?? ''
/** The name before or after another text: "叶子晗 Zihan Ye", "Alice Lin 林晓雯", "李华 产品经理". */
const nameBesideText = (text: string) => /^\p{Script=Han}{2,4} (\p{Script=Han}{2,3})$/u.exec(text)?.slice(1).find(looksLike.person)
  ?? /^(\p{Script=Han}{2,4}) [A-Z\p{Script=Han}]/iu.exec(text)?.[1] ?? /^[A-Z][A-Z ]* (\p{Script=Han}{2,4})$/iu.exec(text)?.[1] ?? ''

/** Whether a text is a town, such as 海林 or 石家庄. 王海林 is a person. */
const isTown = (text: string) => !!cityIn(text) && text.startsWith(cityIn(text))

/** Finds the name of the person. The most certain forms come first. */
export function nameIn(texts: string[], fileName: string) {
  // Degrees after a name are dropped: "May Lin, RN".
  const above = texts.slice(0, 10).map(text => text.replace(/, (?:Ph\.?D\.?|MBA|CPA|RN|MD|PMP)$/, ''))
  const [first = ''] = above.filter(text => !isDocumentTitle(text))
  // A name in two scripts: "阮氏明玉 NGUYEN THI MINH NGOC". As "数据分析 SQL Python" looks alike, a name in the title of the
  // file is preferred.
  const beforeLatin = (text: string) =>
    text.replace(/^(\p{Script=Han}{2,4}) [a-z]+ [a-z ]+$/iu, (_, name) => nameInTitle(fileName) ?? name)
  const name = above.map(introducedName).find(Boolean)
    ?? above.find(text => looksLike.person(text) && isChineseName(text) && !isTown(text))
    ?? above.map(nameBesideText).find(text => looksLike.person(text) && isChineseName(text))
    ?? above.filter(isDocumentTitle).map(nameInTitle).find(Boolean)
    // Some people have the same name as a town.
    ?? [first].find(text => looksLike.person(text) && isChineseName(text))
    ?? above.find(isDottedName)
    // A nickname, but not "上海（徐汇）" or "英语（高级）".
    ?? above.find(text => looksLike.person(nickname.exec(text)?.[1] ?? '') && !recognize(text.replace(/[（(].*/, '')))
    ?? above.find(isWesternName)
    // A translation in brackets: "阮氏明玉（Nguyễn Thị Minh Ngọc）", "李娜（Lily）".
    ?? above.slice(0, 2).find((text) => {
      const [own, other = '', rest] = text.split(/[（()）]/)
      return rest === '' && isChineseName(own.trim()) && ![text, own].some(recognize) && (looksLike.person(own) || isWesternName(other))
    })
    ?? above.slice(0, 2).map(beforeLatin).find(text => isChineseName(text) && !cityIn(text) && !recognize(text))
    // A long name with an ethnic group: "乌云其木格 | 蒙古族".
    ?? [first].find(text => /^\p{Script=Han}{5,8}$/u.test(text) && !recognize(text) && above.some(other => /(?<!汉)族$/.test(other)))
    ?? nameInTitle(fileName)
  return name?.replace(/\s(?=\p{Script=Han})/gu, '') ?? ''
}
