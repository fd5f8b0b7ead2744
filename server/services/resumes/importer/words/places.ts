import { cityTable } from '@domain/tables/cities'
import { looksLike, provinces } from './looksLike'

const inProvince = new RegExp(`^(${[...provinces].join('|')})(?:省|.{0,4}自治区)?`)

/** The city of a place: 合肥 for "合肥市蜀山区" and "安徽合肥". 陕西安康 isn't 西安. */
export function cityIn(text: string) {
  const [municipality] = /^(?:北京|上海|天津|重庆)/.exec(text) ?? []
  if (municipality)
    return municipality
  const [start = '', province = ''] = inProvince.exec(text) ?? []
  const place = text.slice(start.length)
  // 牡丹江市西安区 isn't in 西安.
  const city = cityTable.find(({ cityName }) => place.startsWith(cityName))
    ?? cityTable.find(({ cityName, pinyin }) => place.includes(cityName) || text === pinyin)
    ?? cityTable.find(({ cityName }) => cityName === province)
  return city && text === city.pinyin ? text : city?.cityName ?? ''
}

/** Whether a text is only a place: 安徽省合肥市蜀山区, 上海杨浦. */
function isPlace(text: string) {
  const city = cityIn(text)
  const [before, after] = [text.slice(0, text.indexOf(city)), text.slice(text.indexOf(city) + city.length)]
  return looksLike.city(text) || (!!city && /^(?:.{2,3}省?|.{2,5}自治区)?$/.test(before)
    && /^[市县]?(?:.{1,4}[区县镇市]|(?!.[学校院]|[户人女男]).{2})?$/.test(after))
}

/** Words before the place where the applicant lives. */
export const livingPrefix = /^(?:现居住?[地于]?|居住[地于]|现住|家?住在?|家在|坐标|base[d in:]*)\s*/i

/** The city of a text that is only a place: 合肥 for "现居合肥市蜀山区". Returns undefined for any other text. */
export function cityOfPlace(text: string) {
  // A municipality with its district: "北京 朝阳".
  const place = text.replace(livingPrefix, '').replace(/^(北京|上海|天津|重庆) (?=..$)/, '$1')
  // A city with region and country: "Toronto, ON, Canada".
  const [, country = ''] = /^[A-Z][^,\d]+, [A-Z][^,\d]+, ([^,]+)$/.exec(place) ?? []
  return isPlace(place) || (looksLike.country(country) && !looksLike.role(place)) ? cityIn(place) || place : undefined
}

/** The city in "Hangzhou Binjiang" and "Shanghai Yang Pu". "Xinyi Zhao" has a surname, and so is a person. */
export function cityBeforeDistrict(text: string) {
  const [town, ...others] = /^[A-Z]\w+(?: [A-Z]\w+)+$/.test(text) ? text.split(' ') : []
  return looksLike.city(town) && others.filter(looksLike.surname).length !== 1 ? town : undefined
}
