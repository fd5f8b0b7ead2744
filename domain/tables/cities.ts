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
