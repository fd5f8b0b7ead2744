import type { Translate } from './words'
import { cityInEnglish, cityTable } from '@domain/tables/cities'
import table from './cities.tsv?raw'
import { inPinyin } from './names'
import provinceTable from './provinces.tsv?raw'
import { dictionary, namePairs } from './words'

const lookUpCity = dictionary(() => [
  ...cityTable.flatMap(city => [cityInEnglish(city), city.pinyin].map(english => [city.cityName, english] as const)),
  // Cities abroad.
  ...namePairs(table),
])
const provinces = namePairs(provinceTable)
const lookUpProvince = dictionary(() => provinces)
/** Splits 浙江省杭州市 into province, place and kind of place. */
const placeParts = new RegExp(`^(${provinces.map(([name]) => name).join('|')})?(?:省|(?:壮族|回族|维吾尔)?自治区)?(.*?)(市|地区|县|区|镇)?$`)

/** 浙江杭州 as Hangzhou, Zhejiang. Unknown names are written in pinyin if they are surely places. */
function inEnglish(name: string) {
  const [, province = '', placeName = '', kind = ''] = (/^[\u4E00-\u9FFF]+$/.test(name) && placeParts.exec(name)) || []
  const isPlace = placeName.length > 1 && placeName.length < 5 && !!(province || kind)
  // Of 厦门思明区, 徐州沛县 and 黔东南州凯里市, only the city is translated.
  const names = [placeName, placeName + kind, placeName.split(/市|(?<=..)州/)[0], placeName.length > 2 ? placeName.slice(0, 2) : '']
  const city = placeName && (names.map(name => lookUpCity(name, 1)).find(Boolean) ?? (isPlace ? inPinyin(placeName) : ''))
  return placeName && !city ? undefined : [city, lookUpProvince(province, 1)].filter(Boolean).join(', ') || undefined
}

/** Hangzhou, Zhejiang as 浙江杭州. */
function inChinese(name: string) {
  const [city, province] = name.split(/,\s*/).map((part, place) => (place ? lookUpProvince : lookUpCity)(part, 0))
  return city && province && province + city
}

/** Translates cities, with or without their province. */
export const translatePlace: Translate = (name, to) =>
  lookUpCity(name, to) ?? (to ? inEnglish(name.trim()) : inChinese(name))
