import text from './cities.tsv?raw'
import { rows } from './rows'

export interface City {
  label: string
  cityName: string
  pinyin: string
  /** Telephone area code. */
  zip: string
}

/** Cities and counties in the order in which pickers list and find them. Neither name nor pinyin is a key. */
export const cityTable: readonly City[] = rows<Omit<City, 'label'>>(text).map(city => ({ ...city, label: city.cityName + city.pinyin + city.zip }))

/** Each city once, as pickers list them. */
export const cityEntries = cityTable
  .map(({ cityName, pinyin }, index) => ({ id: index + 1, name: cityName, letter: pinyin[0], pinyin }))
  .filter(({ id, name }) => cityTable.findIndex(city => city.cityName === name) === id - 1)

export type CityEntry = typeof cityEntries[number]

/** What most people look for; pickers show as many as they have room for. */
export const hotCities = ['北京', '上海', '广州', '深圳', '重庆', '成都', '杭州', '天津', '南京']
