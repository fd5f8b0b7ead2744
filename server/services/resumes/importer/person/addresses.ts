import type { PersonField } from '../words/labels'
import { personLabelAndValue } from '../words/labels'
import { isChinese } from '../words/looksLike'
import { cityIn, livingPrefix } from '../words/places'
import { recognize } from './recognize'

/** Whether a place is more exact than a town: 文三路18号. 同户籍地址, which refers to another address, counts, too. */
const isExact = (text: string) => (/\d/.test(text) && text.includes(','))
  || /^同[上户]|路(?![桥南北](?:区|$))|[街巷弄栋幢]|(?<!农)村|小区|大厦|花园|公寓|宿舍|\d ?[号楼座室组]|\d{3}(?![\d\u4E00-\u9FFF])|\bstreet\b/i.test(text)

const postcode = / ?\b(?:\d{5,6}(?:-\d{4})?|[A-Z]{1,2}\d[A-Z\d]? \d[A-Z]{2})\b/

function townIn(address: string) {
  if (!isChinese(address)) {
    const parts = address.replace(postcode, '').split(/,\s*/)
    return parts.slice(parts.findLastIndex(part => /\d|street|road/i.test(part)) + 1).filter(Boolean).join(', ').trim()
  }
  // 北京西路 isn't in 北京.
  const area = address.replace(livingPrefix, '').replace(/(?:[^省市区县]{0,2}[东南西北中]?[路街道巷弄村]|\d).*/, '')
  return cityIn(area) || /^.+?[市区县]/.exec(area)?.[0] || ''
}

/** Fields whose values may also be part of an address. */
const addressFields: PersonField[] = ['nowCityName', 'targetCityName', 'hometown', 'schoolName', 'expectIndustry']

/** The maximum length of an address, in characters. */
const maxLength = 100

/** Where an address at the beginning of a text ends: "武汉市沿河路 18 号 3 单元 本科". */
function endOf(text: string) {
  const isNext = ({ 0: sign, index }: RegExpExecArray) => {
    const rest = text.slice(index + sign.length, maxLength)
    const [word] = rest.split(/[\s,，;；]/)
    const { field = 'none' } = recognize(word) ?? {}
    return (field !== 'none' && !addressFields.includes(field) && !/^\d{1,4}$/.test(word) && !isExact(word)) || !!personLabelAndValue(rest)
      || (/\S/.test(sign) && !isExact(word) && !/[省市区县镇]$/.test(word))
  }
  const signs = isChinese(text) ? [...text.slice(0, maxLength).matchAll(/[\s,，;；]+/g)] : []
  return signs.find(isNext)?.index ?? text.length
}

/**
 * Splits a text that begins with an exact address into its town and the rest, as the address itself doesn't belong in a
 * resume: 杭州 and 本科 for "杭州市文三路18号 本科". Returns undefined for any other text.
 */
export function townAndMore(text: string): string[] | undefined {
  const end = endOf(text)
  return isExact(text.slice(0, end)) ? [townIn(text.slice(0, end)), text.slice(end).replace(/^[\s,，;；]+/, '')] : undefined
}

const provinceOrCity = /^[\u4E00-\u9FFF]{2,4}[省市]/
/** Signs of an exact address: 文三路, 18号, 望京SOHO T1 1203. */
const exactPlace = /(?:[路街道巷弄村]|小区|大厦|花园)(?:$| ?\d)|\d ?[号弄栋幢室]|(?<=区.{1,20})\b\d{3,4}$/
const streetAddress = /^[\u4E00-\u9FFF]{2,20}(?:[路街道巷弄村园]|小区) ?\d.*[\d号弄栋幢楼室座门组元](?:[（(][^（()）]*[）)])?$/
const englishAddress = /^(?:(?:No\.|Building \d+,) ?)?\d+\w? (?:[A-Z]\w*\.? ){1,3}(?:Street|St|Road|Rd|Avenue|Ave|Lane|Drive|Boulevard|Blvd)\b|^\d+\w? [^,]+, .+, [A-Z]{2}(?: [\d-]+)?$|^(?:Apt|Flat|Room|Unit|Blk|PO Box) \w*\d|\bStreet \d/

/** Removes a year, which isn't a house number: "湖北省优秀毕业生 2019", "一带一路 2019". */
const withoutYear = (text: string) => text.replace(/ ?\b(?:19|20)\d\d$/, '')

const isAddress = (text: string) => isExact(text)
  && (isChinese(text)
    ? (provinceOrCity.test(text) && exactPlace.test(text)) || streetAddress.test(text)
    : englishAddress.test(text))

/** Where an address without a label begins, or -1: "28岁 莲前西路 88 号", "12 Elm Street, Boston, MA 02115". */
export function addressAt(text: string) {
  if (text.length > maxLength || /[。：:@]/.test(text) || !isExact(text))
    return -1
  const places = isChinese(text) ? [0, ...[...text.matchAll(/[\s,，]+/g)].map(({ 0: sign, index }) => index + sign.length)] : [0]
  return places.find((place) => {
    const rest = text.slice(place)
    return isAddress(withoutYear(rest.slice(0, endOf(rest))))
  }) ?? -1
}
