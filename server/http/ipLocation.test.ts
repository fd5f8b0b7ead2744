/*
 * Looks up fixed addresses in the ip2region table; rows without a third entry expect no city, and
 * local or unreadable addresses expect '' for both.
 */
import { expect, it } from 'vitest'
import { cityOfIp, regionOfIp } from './ipLocation'

it.each([
  ['120.24.78.68', '广东', '深圳'],
  ['1.180.0.1', '内蒙古', '呼和浩特'],
  ['1.36.0.1', '中国香港'],
  ['240e:47d:c20:1627:30a3:ba0d:a5e6:ec19', '广东', '广州'],
  ['2404:c800::1', '中国香港'],
  ['8.8.8.8', '美国'],
  ['2a00:1450:4001:81b::200e', '德国'],
  ['2400:8500::1', '日本'],
  ['192.168.1.1', ''],
  ['fe80::1%eth0', ''],
  ['unknown', ''],
])('%s is in %s%s', (address, territory, city = '') => {
  expect([regionOfIp(address), cityOfIp(address)]).toEqual([territory, city])
})
