import text from './cities.tsv?raw'
import { parseTable } from './rows'

export interface City {
  label: string
  cityName: string
  pinyin: string
  /** Telephone area code. */
  zip: string
  /** The English name, if it isn't the pinyin. */
  english?: string
}

/**
 * Cities and counties in the order of pickers. Neither name nor pinyin is unique. Records store row numbers, so new
 * rows must be added at the end. Names that usually mean something else keep their 市: 合作市, 万宁市 and 高平市.
 */
export const cityTable: readonly City[] = parseTable<Omit<City, 'label'>>(text).map(city => ({ ...city, label: city.cityName + city.pinyin + city.zip }))

const englishNames = new Map(cityTable.flatMap(({ cityName, english }) =>
  english ? [[cityName, english] as const] : []))
export const cityInEnglish = ({ cityName, pinyin }: Pick<City, 'cityName' | 'pinyin'>) => englishNames.get(cityName) ?? pinyin

/** Each city once, as pickers list them. */
export const cityEntries = cityTable
  .map(({ cityName, pinyin }, index) => ({ id: index + 1, name: cityName, letter: pinyin[0], pinyin }))
  .filter(({ id, name }) => cityTable.findIndex(city => city.cityName === name) === id - 1)

export type CityEntry = typeof cityEntries[number]

/** The most popular cities. Pickers show as many as they have room for. */
export const hotCities = ['北京', '上海', '广州', '深圳', '重庆', '成都', '杭州', '天津', '南京']
