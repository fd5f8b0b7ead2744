import type { SectionEntry } from '@domain/records'
import type { Line } from '../document/line'
import { splitOutsideBrackets } from '../../../../utils/splitOutsideBrackets'
import { monthIn } from '../words/dates'

/** Removes labels and numbers. "1.19年国家奖学金" and "2.3D打印大赛" are numbered, but "5.4优秀共青团员" isn't. */
const trimmed = (text: string) => text
  .replace(/^\s*\d{1,2}(?:[、)）]|\.(?!\d(?![\dD+级等次])))|^\s*(?:获奖|(?:资格|职业)?证[书件]?|(?:获奖|奖项|荣誉|证书)?名称)[:：]|^持有|[（(]\s*[）)]/g, '')
  .replace(/[，、,]\s*(?=[）)])|(?<=[（(])[，、,]\s*|^[\s,，、:：-]+|(?<![\s,，、。-])[\s,，、。-]+$/g, '')

/** The month in which a certificate was won, and its name: "中式烹调师（四级）2013年考的". */
function monthAndName(text: string) {
  const { month, rest } = monthIn(text)
  return { month, rest: month ? rest.replace(/(?:考[取到]|拿到|[取获]得)[的了过]?|[考拿][的了过]/, '') : rest }
}

const isCertificate = (text: string) =>
  /.(?:证书?(?:[A-D]\d)?|[级等师员])(?:[（(][^（()）]+[）)])?$/.test(trimmed(monthAndName(text).rest))

/** Whether a line has only certificates, even without a title: "健康证，中式烹调师（四级）2013年考的", "护士执业证、普通话二级甲等". */
export const areCertificates = (text: string) =>
  /^(?!有).{2,3}(?:从业|执业|职业)?(?:资格)?证书?\w*[ ，、]/.test(trimmed(text)) && splitOutsideBrackets(text, /[ ，、]/g).every(isCertificate)

/** Splits a line with several certificates, unless only some have dates: "大学英语六级、全国计算机二级". */
function certificatesIn(text: string) {
  const several = splitOutsideBrackets(text, /、|[，,；;](?=(?:19|20)\d{2}(?!年度|.*到期)\D)/g)
  const dated = several.filter(one => monthIn(one).month).length
  // A date in brackets belongs to one certificate: "法律职业资格证（2024年）、英语六级".
  const isOwnDate = several.every(one => !monthIn(one).month || /[）)]$/.test(one))
  const isList = several.length > 1 && (isOwnDate || dated === several.length)
    && several.every(one => monthIn(one).rest.length > 2 && one.length < 25)
  // Spaces separate certificates: "教师资格证 普通话二级甲等", but not "广告大赛 二等奖".
  const bySpaces = splitOutsideBrackets(text, /[ ，]/g)
  const isParted = bySpaces.length > 1 && !/[；;]/.test(text)
    && bySpaces.every(isCertificate)
  return isList ? several : isParted ? bySpaces : text.split(/[；;]/)
}

/** Certificates and awards, with the month in which each was won. */
export const readCertificates = (lines: Line[]): Partial<SectionEntry>[] => lines
  .flatMap(({ text }) => certificatesIn(text))
  .map((text) => {
    const { month, rest } = monthAndName(text)
    return { cert: trimmed(rest), certDes: '', gmtGet: month }
  })
  .filter(({ cert }) => cert)
