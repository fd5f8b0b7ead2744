import type { City } from './cities'
import { schoolRegions } from '../resumes/mallFilters'
import { cityTable } from './cities'
import { schools } from './schools'

const provinces: Record<string, string[]> = {
  华北: ['北京', '天津', '河北', '山西', '内蒙古'],
  东北: ['辽宁', '吉林', '黑龙江'],
  华东: ['上海', '江苏', '浙江', '安徽', '福建', '江西', '山东'],
  华中: ['河南', '湖北', '湖南'],
  华南: ['广东', '广西', '海南'],
  西南: ['重庆', '四川', '贵州', '云南', '西藏'],
  西北: ['陕西', '甘肃', '青海', '宁夏', '新疆'],
  港澳台: ['中国香港', '中国澳门', '中国台湾'],
}
const abroad = [...new Set(schools.filter(({ level }) => level === '海外').map(({ province }) => province))].filter(name => !provinces.港澳台.includes(name))

/** The regions of China with their provinces, and the countries abroad. */
export const regions = schoolRegions.map(region => ({ region, provinces: provinces[region] ?? abroad }))

const areaCodes = new Map(cityTable.map(({ cityName, zip }) => [cityName, zip]))
/** Tries ever shorter names: the address of a school in 大理 says 大理白族自治州. */
const areaCodeOf = (city: string): string | undefined => city && (areaCodes.get(city) ?? areaCodeOf(city.slice(0, -1)))
// Schools abroad are left out: 大田 is a town in 福建, but also a city in 韩国.
const provinceByCode = new Map(schools.filter(({ level }) => level !== '海外').map(({ province, city }) => [areaCodeOf(city), province]))
/** Area codes of places without a university, by province. */
const codesWithoutSchools = {
  云南: ['0886', '0887'],
  宁夏: ['0955'],
  安徽: ['0565'],
  广西: ['0770'],
  新疆: ['0901', '0906', '0908', '0992'],
  西藏: ['0892', '0893', '0895', '0896', '0897'],
  青海: ['0970', '0973', '0974', '0975', '0976', '0979'],
}
Object.entries(codesWithoutSchools).forEach(([province, codes]) =>
  codes.forEach(code => provinceByCode.set(code, province)))
/** The province of a city, found by the telephone area code. */
export const provinceOf = ({ zip }: City) => provinceByCode.get(zip)
