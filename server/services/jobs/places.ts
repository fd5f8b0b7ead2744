import { cityTable } from '@domain/tables/cities'
import { provinceOf } from '@domain/tables/regions'
import { groupBy, parseTable } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import districtTable from './districts.tsv?raw'

interface Place { name: string, cities: string[], ifDistrict?: boolean }

/** Provinces, cities and districts with their cities. Longer names come first, so that 大兴安岭 isn't taken for 大兴. */
const places = lazy(() => {
  const named = [
    ...cityTable.map(city => ({ name: provinceOf(city) ?? city.cityName, city: city.cityName })),
    ...cityTable.map(({ cityName }) => ({ name: cityName, city: cityName })),
    ...parseTable<{ city: string, districts: string }>(districtTable).flatMap(({ city, districts }) =>
      districts.split('、').map(name => ({ name, city, ifDistrict: true }))),
  ]
  return groupBy(named, 'name')
    .map(([name, all]): Place => ({ ...all[0], name, cities: all.map(({ city }) => city) }))
    .sort((a, b) => b.name.length - a.name.length)
})

/**
 * The cities that are named at the beginning or end of a text, and the rest of it: 浙江会计, 护士杭州, 上海浦东新区.
 * Districts are only recognized after their city or on their own: 新华 also begins 新华书店.
 */
export function placeIn(text: string, within?: string[]): { cities: string[], rest: string } {
  const place = places().find(({ name, cities, ifDistrict }) =>
    within
      ? text.startsWith(name) && cities.some(city => within.includes(city))
      : ifDistrict ? text.replace(/新?区$/, '') === name : text.startsWith(name) || text.endsWith(name))
  if (!place)
    return { cities: within ?? [], rest: text }
  const { name, cities } = place
  // 上海市场专员 contains 市场, not 上海市.
  const rest = text.startsWith(name)
    ? text.slice(name.length).replace(/^(?:省|市(?!场)|新?区(?!域)|县)/, '')
    : text.slice(0, -name.length)
  return placeIn(rest, within ? cities.filter(city => within.includes(city)) : cities)
}
