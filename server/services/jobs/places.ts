import { cityTable } from '@domain/tables/cities'
import { provinceOf } from '@domain/tables/regions'
import { grouped, rows } from '@domain/tables/rows'
import { lazy } from '../../lazy'
import districtTable from './districts.tsv?raw'

interface Place { name: string, cities: string[], ifDistrict?: boolean }

/** Provinces, cities and districts with the cities that they mean. Longer names first: 大兴安岭 isn't 大兴. */
const places = lazy(() => {
  const named = [
    ...cityTable.map(city => ({ name: provinceOf(city) ?? city.cityName, city: city.cityName })),
    ...cityTable.map(({ cityName }) => ({ name: cityName, city: cityName })),
    ...rows<{ city: string, districts: string }>(districtTable).flatMap(({ city, districts }) =>
      districts.split('、').map(name => ({ name, city, ifDistrict: true }))),
  ]
  return grouped(named, 'name')
    .map(([name, all]): Place => ({ ...all[0], name, cities: all.map(({ city }) => city) }))
    .sort((a, b) => b.name.length - a.name.length)
})

/**
 * The cities that a text names first or last, and what else it says: 浙江会计, 护士杭州, 上海浦东新区. A district is known
 * behind its city, or alone, as 新华书店 stands anywhere.
 */
export function placeIn(text: string, within?: string[]): { cities: string[], rest: string } {
  const place = places().find(({ name, cities, ifDistrict }) =>
    within
      ? text.startsWith(name) && cities.some(city => within.includes(city))
      : ifDistrict ? text.replace(/新?区$/, '') === name : text.startsWith(name) || text.endsWith(name))
  if (!place)
    return { cities: within ?? [], rest: text }
  const { name, cities } = place
  // 上海市场专员 work in the market, not in 上海市.
  const rest = text.startsWith(name)
    ? text.slice(name.length).replace(/^(?:省|市(?!场)|新?区(?!域)|县)/, '')
    : text.slice(0, -name.length)
  return placeIn(rest, within ? cities.filter(city => within.includes(city)) : cities)
}
