import { createRequire } from 'node:module'
import { cityEntries } from '@domain/tables/cities'
import { regions } from '@domain/tables/regions'

const { default: Table } = createRequire(import.meta.url)('ip2region') as typeof import('ip2region')
const table = new Table()

const provinces = regions.flatMap(({ provinces }) => provinces)

const alphabet = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']
const regionNames = new Intl.DisplayNames('zh-CN', { type: 'region', fallback: 'none' })
/**
 * Chinese names of all countries, with variants that the IP table uses. Long names come first, so that 印度尼西亚 isn't
 * taken for 印度.
 */
const countries = alphabet
  .flatMap(first => alphabet.flatMap(second => regionNames.of(first + second) ?? []))
  .concat('阿联酋', '巴勒斯坦', '波黑', '多米尼加', '刚果', '马其顿', '孟加拉', '中非')
  .sort((a, b) => b.length - a.length)

function locationOf(address: string) {
  // Drops the zone of a local IPv6 address: fe80::1%eth0.
  const found = table.searchRaw(address.split('%')[0], false)
  return !found ? '' : 'cArea' in found ? found.cArea : found.region.replace('|0|', '')
}

/** The city of an IP address, as pickers list it; '' if unknown. */
export function cityOfIp(address: string) {
  const location = locationOf(address)
  const cities = cityEntries.map(({ name }) => name).filter(name => location.includes(`${name}市`))
  // 马鞍山市 isn't 鞍山市.
  return cities.sort((a, b) => b.length - a.length)[0] ?? ''
}

/** The province (广东, 中国香港) or the country of an IP address; '' if unknown. */
export function regionOfIp(address: string) {
  const location = locationOf(address)
  const isIn = (name: string) => location.startsWith(name)
  return (isIn('中国') ? provinces.find(name => isIn(name) || isIn(`中国${name}`)) : countries.find(isIn)) ?? ''
}
