import type { Word } from './words'
import { cityInEnglish, cityTable } from '@domain/tables/cities'
import table from './cities.tsv?raw'
import { readOut } from './names'
import provinceTable from './provinces.tsv?raw'
import { dictionary, pairsIn } from './words'

const cityNamed = dictionary(() => [
  ...cityTable.flatMap(city => [cityInEnglish(city), city.pinyin].map(english => [city.cityName, english] as const)),
  // Many come back from abroad.
  ...pairsIn(table),
])
const provinces = pairsIn(provinceTable)
const provinceNamed = dictionary(() => provinces)
const parts = new RegExp(`^(${provinces.map(([name]) => name).join('|')})?(?:省|(?:壮族|回族|维吾尔)?自治区)?(.*?)(市|地区|县|区|镇)?$`)

/** 浙江杭州 as Hangzhou, Zhejiang. Places that no table knows are read out, where they are surely places. */
function inEnglish(name: string) {
  const [, province = '', own = '', kind = ''] = (/^[\u4E00-\u9FFF]+$/.test(name) && parts.exec(name)) || []
  const isPlace = own.length > 1 && own.length < 5 && !!(province || kind)
  // Of 厦门思明区, 徐州沛县 or 黔东南州凯里市 the first is enough.
  const names = [own, own + kind, own.split(/市|(?<=..)州/)[0], own.length > 2 ? own.slice(0, 2) : '']
  const city = own && (names.map(name => cityNamed(name, 1)).find(Boolean) ?? (isPlace ? readOut(own) : ''))
  return own && !city ? undefined : [city, provinceNamed(province, 1)].filter(Boolean).join(', ') || undefined
}

/** The same back again. */
function inChinese(name: string) {
  const [city, province] = name.split(/,\s*/).map((part, place) => (place ? provinceNamed : cityNamed)(part, 0))
  return city && province && province + city
}

export const place: Word = (name, to) => cityNamed(name, to) ?? (to ? inEnglish(name.trim()) : inChinese(name))
