import { topicOf } from './headings'
import { looks } from './looks'
import { clearly } from './personFields'
import { cityIn } from './places'

const notNames = /简历|求职|应聘|意向|信息|大学|学院|^(?:中国|[男女])|女士|党员|团员|群众|已婚|未婚|全职|兼职|族/
/** "个人简历", "应聘人员登记表" */
const titles = /简历|履历$|^个人简介$|(?:登记|报名|推荐|应聘|履历|信息|申请|求职)表|^求职$|^照片|^相片|求职信(?!息)|^resum[eé]$|curriculum|^cv$/i
export const isTitle = (text: string) => (titles.test(text) && (text.length < 20 || /[表历][ a-z]+$/i.test(text))) || topicOf(text) === 'basic'

/** "阿杰（李俊杰）" and "皮皮（真名：皮定军）" tell two names of one person. */
const nickname = /^\p{Script=Han}{2,4}[（(](?:.{1,4}[:：])?(\p{Script=Han}{2,4})[）)]$/u

const chinese = (text: string) => /^\p{Script=Han}(?:\s?\p{Script=Han}){1,3}$/u.test(text) && !notNames.test(text) && !looks.role(text)
/** "古丽·买买提" */
const dotted = (text: string) => /^\p{Script=Han}+(?:·\p{Script=Han}+)+$/u.test(text) && !notNames.test(text)
/** "Zhao, Xinyi" */
export const isSurnameFirst = (text: string) => /^[a-z]+, [a-z]+$/i.test(text) && looks.surname(text.split(',')[0])
const western = (text: string) => isSurnameFirst(text)
  || (/^\p{Lu}[\p{L}\p{M}'’.-]+(?: \([A-Z][a-z]+\))?(?:(?: (?:de|del|da|dos|la|van|von|der|den|bin|al))* \p{Lu}[\p{L}\p{M}'’.-]*){1,3}(?:(?:, [A-Z]{2,4}c?)+| \([A-Z][a-z]+\))?$/u.test(text)
    && clearly(text)?.field !== 'nowCityName' && !/resume|curriculum|university/i.test(text) && !topicOf(text) && !looks.role(text))

/** "林 悦 (Yue Lin)" and "Yue Lin（林悦）" are one name in two scripts: the first stays. */
export function inOneScript(text: string) {
  const [, chinese = '', latin = ''] = /^([\p{Script=Han} ]+)[（( ]([a-z][^（()）]+)[）)]?$/iu.exec(text) ?? []
  const [, first = '', second = ''] = /^([a-z][^（()）]+)[（(]([\p{Script=Han} ]+)[）)]$/iu.exec(text) ?? []
  const isOne = looks.person(chinese || second) && western(latin || first.trim())
  return isOne ? (chinese || first).trim() : text
}

/** "徐梓萱的个人简历" and "古丽·买买提的简历", but "李华·产品经理的简历" tells a job, too. */
function inTitle(text: string) {
  const [own = ''] = /^\p{Script=Han}+(?:·\p{Script=Han}+)+(?=的)/u.exec(text) ?? []
  return own && !own.split('·').some(clearly) ? own : text.split(/\P{Script=Han}+|个人|求职|简历|的|应聘/u).find(looks.person)
}
/** "我叫王芳" */
const introduced = (text: string) => /^(?:大家好|[您你]好)?[，,]?(?:(?:我|本人)[叫是]|叫|本人|姓名)(?!姓)(\p{Script=Han}{2,3})(?=$|[\s，,])/u.exec(text)?.[1] ?? ''
/** "叶子晗 Zihan Ye", "Alice Lin 林晓雯" and "李华 产品经理" */
const begun = (text: string) => /^\p{Script=Han}{2,4} (\p{Script=Han}{2,3})$/u.exec(text)?.slice(1).find(looks.person)
  ?? /^(\p{Script=Han}{2,4}) [A-Z\p{Script=Han}]/iu.exec(text)?.[1] ?? /^[A-Z][A-Z ]* (\p{Script=Han}{2,4})$/iu.exec(text)?.[1] ?? ''

/** 海林 and 石家庄 are towns, but 王海林 is a person. */
const isTown = (text: string) => !!cityIn(text) && text.startsWith(cityIn(text))

/** The name of whom the texts tell, the surest first. */
export function nameIn(texts: string[], fileName: string) {
  // "May Lin, RN"
  const above = texts.slice(0, 10).map(text => text.replace(/, (?:Ph\.?D\.?|MBA|CPA|RN|MD|PMP)$/, ''))
  const [first = ''] = above.filter(text => !isTitle(text))
  // "阮氏明玉 NGUYEN THI MINH NGOC"; of "数据分析 SQL Python" the file knows more.
  const beforeLatin = (text: string) =>
    text.replace(/^(\p{Script=Han}{2,4}) [a-z]+ [a-z ]+$/iu, (_, name) => inTitle(fileName) ?? name)
  const name = above.map(introduced).find(Boolean)
    ?? above.find(text => looks.person(text) && chinese(text) && !isTown(text))
    ?? above.map(begun).find(text => looks.person(text) && chinese(text))
    ?? above.filter(isTitle).map(inTitle).find(Boolean)
    // Some people are called like a town.
    ?? [first].find(text => looks.person(text) && chinese(text))
    ?? above.find(dotted)
    // Neither "上海（徐汇）" nor "英语（高级）"
    ?? above.find(text => looks.person(nickname.exec(text)?.[1] ?? '') && !clearly(text.replace(/[（(].*/, '')))
    ?? above.find(western)
    // "阮氏明玉（Nguyễn Thị Minh Ngọc）" and "李娜（Lily）"
    ?? above.slice(0, 2).find((text) => {
      const [own, other = '', rest] = text.split(/[（()）]/)
      return rest === '' && chinese(own.trim()) && ![text, own].some(clearly) && (looks.person(own) || western(other))
    })
    ?? above.slice(0, 2).map(beforeLatin).find(text => chinese(text) && !cityIn(text) && !clearly(text))
    // "乌云其木格 | 蒙古族"
    ?? [first].find(text => /^\p{Script=Han}{5,8}$/u.test(text) && !clearly(text) && above.some(other => /(?<!汉)族$/.test(other)))
    ?? inTitle(fileName)
  return name?.replace(/\s(?=\p{Script=Han})/gu, '') ?? ''
}
