import text from './cities.tsv?raw'
import { rows } from './rows'

export interface City {
  label: string
  cityName: string
  pinyin: string
  /** Telephone area code. */
  zip: string
}

/**
 * Cities and counties in the order in which pickers list and find them. Neither name nor pinyin is a key. Wishes are
 * stored with a row's number: new ones go to the end. Names that mostly mean something else, a shop or somebody,
 * keep their 市, as 合作市, 万宁市 and 高平市.
 */
export const cityTable: readonly City[] = rows<Omit<City, 'label'>>(text).map(city => ({ ...city, label: city.cityName + city.pinyin + city.zip }))

/** Cities that the world knows by another name than the one in the table. */
const knownAs: Record<string, string> = {
  西安: 'Xi\'an',
  吕梁: 'Lüliang',
  哈尔滨: 'Harbin',
  呼和浩特: 'Hohhot',
  鄂尔多斯: 'Ordos',
  呼伦贝尔: 'Hulunbuir',
  齐齐哈尔: 'Qiqihar',
  拉萨: 'Lhasa',
  日喀则: 'Shigatse',
  林芝: 'Nyingchi',
  乌鲁木齐: 'Urumqi',
  克拉玛依: 'Karamay',
  吐鲁番: 'Turpan',
  阿克苏: 'Aksu',
  和田: 'Hotan',
  喀什: 'Kashgar',
  蚌埠: 'Bengbu',
  六安: 'Lu\'an',
  乐清: 'Yueqing',
  乐亭: 'Laoting',
  枞阳: 'Zongyang',
  单县: 'Shanxian',
  铅山: 'Yanshan',
  涡阳: 'Guoyang',
  诏安: 'Zhao\'an',
  库尔勒: 'Korla',
  库车: 'Kuqa',
  奎屯: 'Kuytun',
  阿图什: 'Artux',
  霍尔果斯: 'Khorgos',
  图木舒克: 'Tumxuk',
  格尔木: 'Golmud',
  马尔康: 'Barkam',
  香格里拉: 'Shangri-La',
  额尔古纳: 'Ergun',
  锡林浩特: 'Xilinhot',
  乌兰浩特: 'Ulanhot',
  二连浩特: 'Erenhot',
}
export const cityInEnglish = ({ cityName, pinyin }: Pick<City, 'cityName' | 'pinyin'>) => knownAs[cityName] ?? pinyin

/** Each city once, as pickers list them. */
export const cityEntries = cityTable
  .map(({ cityName, pinyin }, index) => ({ id: index + 1, name: cityName, letter: pinyin[0], pinyin }))
  .filter(({ id, name }) => cityTable.findIndex(city => city.cityName === name) === id - 1)

export type CityEntry = typeof cityEntries[number]

/** What most people look for; pickers show as many as they have room for. */
export const hotCities = ['北京', '上海', '广州', '深圳', '重庆', '成都', '杭州', '天津', '南京']
