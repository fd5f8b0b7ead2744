import { createRequire } from 'node:module'
import { cityEntries } from '@domain/tables/cities'
import { regions } from '@domain/tables/regions'

const { default: Table } = createRequire(import.meta.url)('ip2region') as typeof import('ip2region')
const table = new Table()

const provinces = regions.flatMap(({ provinces }) => provinces)

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']
const names = new Intl.DisplayNames('zh-CN', { type: 'region', fallback: 'none' })
/** As the table names them, too. The longest come first: 印度尼西亚 isn't 印度. */
const countries = letters
  .flatMap(first => letters.flatMap(second => names.of(first + second) ?? []))
  .concat('阿联酋', '巴勒斯坦', '波黑', '多米尼加', '刚果', '马其顿', '孟加拉', '中非')
  .sort((a, b) => b.length - a.length)

function placeOf(address: string) {
  // What follows a % is only known on this machine.
  const found = table.searchRaw(address.split('%')[0], false)
  return !found ? '' : 'cArea' in found ? found.cArea : found.region.replace('|0|', '')
}

/** The city where a network address is, as pickers list it. '' where nobody can tell. */
export function cityOf(address: string) {
  const place = placeOf(address)
  const cities = cityEntries.map(({ name }) => name).filter(name => place.includes(`${name}市`))
  // 马鞍山市 isn't 鞍山市.
  return cities.sort((a, b) => b.length - a.length)[0] ?? ''
}

/**
 * Where a network address is, as readers may know it: the province, such as 广东 or 中国香港, or else the country. ''
 * where nobody can tell.
 */
export function territoryOf(address: string) {
  const place = placeOf(address)
  const isIn = (name: string) => place.startsWith(name)
  return (isIn('中国') ? provinces.find(name => isIn(name) || isIn(`中国${name}`)) : countries.find(isIn)) ?? ''
}
