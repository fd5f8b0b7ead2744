import { addDays, formatDate } from '@domain/dates'
import { seededRandom } from './seededRandom'

const areas = [
  ['老城', '钟楼 菜市场 老车站 文化馆 护城河 电影院 茶叶街 邮局 西门 豆腐桥 裁缝巷 戏台'],
  ['学校和医院', '一中 二中 师范学校 图书馆 人民医院 中医院 体育场 学生宿舍 医院后门'],
  ['工业园', '纺织厂 汽配厂 包装厂 食品厂 电子厂 家具厂 纸箱厂 物流园 检测中心 园区食堂 园区北门 园区南门 职工宿舍'],
  ['河对岸', '江湾小区 柳岸小区 新城花园 月亮湾 春天里 桥头 河滨公园 幼儿园'],
].map(([area, names]) => ({ area, names: names.split(' ') }))
const stations = areas.flatMap(({ area, names }) => names.map(name => ({ area, name })))

/** A table with the bike stations of a made-up town. */
export const bikeStations = () => [
  ['id', 'name', 'area', 'docks'],
  ...stations.map(({ area, name }, index) => [index + 1, name, area, 12 + index * 7 % 19]),
]

const rainyDays = ['03-04', '03-12', '03-13', '03-21', '03-28', '04-03', '04-15', '04-16', '04-24', '05-02', '05-09', '05-14', '05-20', '05-29']
/** Days for which most data is missing. */
const lostDays = ['04-08', '04-09', '04-10']
/** Weights for the hour in which a ride begins. */
const workdayHours = [1, 0, 0, 0, 0, 1, 4, 16, 15, 5, 4, 5, 6, 5, 4, 4, 6, 14, 13, 7, 5, 4, 3, 2]
const weekendHours = [1, 0, 0, 0, 0, 1, 2, 3, 5, 7, 9, 10, 9, 8, 9, 10, 10, 9, 8, 7, 6, 4, 3, 2]

/**
 * Three months of bike rides in the made-up town. Each call returns the same rows. On working days people cross the
 * river in the morning and return in the evening. Learners must find five errors: impossible speeds of one bike, rides
 * past midnight that end before they begin, a station that doesn't exist, a morning that is there twice, and days with
 * missing data.
 */
export function* bikeRides() {
  const { random, pick } = seededRandom(20250301)
  const clock = (minute: number) => [minute / 60 % 24, minute % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')
  const station = (area: number) => {
    const before = areas.slice(0, area).reduce((sum, { names }) => sum + names.length, 0)
    return before + 1 + Math.floor(random() * areas[area].names.length)
  }
  yield ['id', 'bike', 'from_id', 'to_id', 'start', 'end', 'km']
  let id = 0
  for (let time = new Date(Date.UTC(2025, 2, 1)); time.getUTCMonth() < 5; time = addDays(time, 1)) {
    const day = formatDate(time)
    const isWeekend = time.getUTCDay() % 6 === 0
    const share = lostDays.includes(day.slice(5)) ? 0.15 : rainyDays.includes(day.slice(5)) ? 0.6 : 1
    const count = Math.round((isWeekend ? 2650 : 3305) * share * (0.96 + random() * 0.08))
    const anywhere = [isWeekend ? 9 : 5, 3, 2, 2]
    const hours = isWeekend ? weekendHours : workdayHours
    const starts = Array.from({ length: count }, () => pick(hours) * 60 + Math.floor(random() * 60))
    const rides = starts.sort((a, b) => a - b).map((start) => {
      const isMorning = start >= 420 && start < 540
      const isRush = !isWeekend && (isMorning || (start >= 1020 && start < 1140)) && random() < 0.7
      const [home, work] = isRush ? [3, 1 + pick([4, 6])] : [pick(anywhere), pick(anywhere)]
      const [from, to] = isRush && !isMorning ? [work, home] : [home, work]
      const bike = 1 + Math.floor(random() * 900)
      const isTooFast = bike === 318 && day > '2025-04'
      const minutes = isTooFast ? 3 : from === to ? 4 + Math.floor(random() * 9) : 12 + Math.floor(random() * 20)
      const km = isTooFast ? 19 : Math.round(minutes * (1.6 + random() * 0.8)) / 10
      const end = random() < 0.002 ? stations.length + 1 : station(to)
      return [++id, bike, station(from), end, `${day} ${clock(start)}`, `${day} ${clock(start + minutes)}`, km]
    })
    yield* rides
    if (day === '2025-05-12')
      yield* rides.slice(0, 900)
  }
}
