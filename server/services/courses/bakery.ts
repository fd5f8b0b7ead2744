import { oneDay } from '@domain/dates'
import { seededRandom } from './seededRandom'

/** Name and price of each bread. Its id is its position, beginning with 1. */
const breads: [name: string, price: number][] = [
  ['吐司', 15],
  ['可颂', 9],
  ['肉松包', 8],
  ['奶酥包', 8],
  ['贝果', 10],
  ['全麦面包', 16],
  ['红豆包', 6],
  ['蛋挞', 5],
  ['椰蓉包', 7],
  ['三明治', 14],
  ['南瓜热汤', 12],
  ['无花果面包', 22],
]
/** How often each bread is bought: weights for the random choice. */
const popularity = [9, 10, 9, 7, 6, 5, 30, 14, 6, 8, 4, 0]
/** Weights for the hour in which a customer comes, from six in the morning to eight in the evening. */
const hours = [6, 12, 11, 6, 5, 9, 8, 5, 4, 6, 15, 10, 6, 3]
const rainyDays = ['2025-07-04', '2025-07-18', '2025-08-08', '2025-08-19', '2025-09-05', '2025-09-26', '2025-10-14', '2025-10-17', '2025-10-24']

/**
 * Four months of sales of a made-up bakery. Each call returns the same rows. They have the patterns that the lessons
 * look for: fewer customers on Wednesdays between four and five from September on, busy Saturdays, soup on rainy days,
 * a test order, and missing amounts.
 */
export function bakeryOrders() {
  const { random, pick } = seededRandom(12274450)
  const rows: (string | number)[][] = []
  for (let time = Date.UTC(2025, 6, 1); time < Date.UTC(2025, 10, 1); time += oneDay) {
    const date = new Date(time)
    const day = date.toISOString().slice(0, 10)
    const weekday = date.getUTCDay()
    const count = Math.round([118, 82, 84, 86, 86, 104, 146][weekday] * (0.96 + random() * 0.08) * (day === '2025-09-24' ? 0.5 : 1))
    for (let n = 0; n < count; n++) {
      const hour = 6 + pick(hours)
      // An invented pattern for learners to find: from September on, few customers come on Wednesdays from 16 to 17.
      if (weekday === 3 && date.getUTCMonth() >= 8 && hour === 16 && random() < 0.75)
        continue
      const isRainy = rainyDays.includes(day)
      const bread = pick(popularity.map((weight, bread) => bread === 10 && isRainy ? weight * 6 : weight))
      const quantity = random() < 0.02 ? 10 + Math.floor(random() * 15) : 1 + Math.floor(random() * random() * 14)
      rows.push([rows.length + 1, day, hour, bread + 1, quantity, random() < 0.002 ? '' : breads[bread][1] * quantity])
    }
  }
  rows.splice(5000, 0, [rows.length + 1, '2025-08-20', 6, 2, 9999, 9999 * 9])
  return [['id', 'day', 'hour', 'bread_id', 'qty', 'amount'], ...rows]
}
