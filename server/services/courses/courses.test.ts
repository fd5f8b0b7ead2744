/*
 * Checks who may watch a course's videos, how progress is counted, and what the practice material
 * contains. Except for the bike rides, which come straight from their generator, the tests start a
 * server with setUp and reach it through requests or its services. The server reads a clock that a
 * test can move, so expiry is tested without waiting. The variable for the services is shared, so
 * that the store can be closed after each test.
 */
import type { Services } from '..'
import { orderTypes } from '@domain/money/orders'
import { createServer } from '@server/app'
import { convertToHtml } from 'mammoth'
import { afterEach, expect, it, vi } from 'vitest'
import { bikeRides, bikeStations } from './bikes'

let services: Services | undefined
afterEach(() => {
  services?.store.close()
  services = undefined
})

/**
 * Lesson ids are the course's id times 100 plus the position, so 101 and 102 are the first two
 * lessons of course 1, the course that buy() orders.
 */
const free = 101
const paid = 102

/** A server that doesn't really make videos. */
function setUp() {
  // The server gets a function that reads this variable, so clock() also moves the time for a
  // server that is already running.
  let time = new Date('2026-03-01T09:00:00')
  const server = createServer({ now: () => time })
  services = server.services
  const video = vi.spyOn(services.printer, 'video').mockImplementation(async () => new Uint8Array(1000).fill(7) as any)
  const { users, sessions } = services
  const person = (tel: string) => {
    const user = users.create({ tel })
    const token = sessions.start(user)
    // The cookie carries the device that belongs to the session, because a video is tied to the
    // device as well as to the user.
    return { user, headers: { token, cookie: `device=${sessions.deviceIdOf(token)}` } }
  }
  const ask = (path: string, headers: Record<string, string> = {}) => server.fetch(new Request(`http://localhost${path}`, { headers }))
  const authorise = async (lesson: number, headers = {}) => (await ask(`/halvorin/aliyunVideo/getVideoPlayauthById?videoId=${lesson}`, headers)).json()
  const buy = (id: number) =>
    services!.orders.pay(
      services!.orders.create(services!.users.get(id)!, { orderType: orderTypes.course, goodsId: 1 }),
    )
  return { ...server, person, ask, authorise, buy, clock: (text: string) => time = new Date(text), video }
}

it('a video can only be watched by its buyer, on their device, until the course is refunded', async () => {
  const { services: { courses, orderRefunds }, person, ask, authorise, buy, clock } = setUp()
  const [buyer, other] = [person('13800000001'), person('13800000002')]
  expect((await authorise(paid, buyer.headers)).code).toBe(403)
  const order = buy(buyer.user.id)
  const { response: { playAuth, captions } } = await authorise(paid, buyer.headers)

  // Both ends of a range are included, so this asks for ten of the 1000 bytes that the replaced
  // video method returns.
  const part = await ask(playAuth, { ...buyer.headers, range: 'bytes=10-19' })
  expect([part.status, part.headers.get('content-range')]).toEqual([206, 'bytes 10-19/1000'])
  expect(await (await ask(captions, buyer.headers)).text()).toContain('WEBVTT')
  const forged = playAuth.replace(`-${buyer.user.id}-`, `-${other.user.id}-`)
  // Another user, nobody, another user for the captions, an address rewritten to that user's id,
  // and the buyer's own address changed to another lesson.
  const asked = [
    [playAuth, other.headers],
    [playAuth, {}],
    [captions, other.headers],
    [forged, other.headers],
    [playAuth.replace('/102-', '/103-'), buyer.headers],
  ] as const
  expect(await Promise.all(asked.map(async ([path, headers]) => (await ask(path, headers)).status))).toEqual([
    403,
    403,
    403,
    403,
    403,
  ])

  // The address stays the same from here on: access is checked at every request, so a refund
  // blocks it and a new purchase opens it again. The progress goes too, since no lesson was
  // stopped at or marked.
  orderRefunds.refund(order)
  expect((await ask(playAuth, buyer.headers)).status).toBe(403)
  expect(courses.studies.count({ userId: buyer.user.id })).toBe(0)
  buy(buyer.user.id)
  expect((await ask(playAuth, buyer.headers)).status).toBe(200)
  // Six hours and one second after the address was issued.
  clock('2026-03-01T15:00:01')
  expect((await ask(playAuth, buyer.headers)).status).toBe(403)
})

it('free lessons are open to everybody, the others to members', async () => {
  const { services: { users }, person, ask, authorise, clock } = setUp()
  const { response } = await authorise(free)
  // Videos about jobs are also free.
  for (const path of [response.playAuth, '/file/career/3-1.mp4'])
    expect((await ask(path)).status).toBe(200)
  const { user, headers } = person('13800000001')
  users.records.update(user.id, { gmtEndCourse: '2026-03-02 23:59:59' })
  expect((await authorise(paid, headers)).response.playAuth).toBeTruthy()
  clock('2026-03-03T00:00:00')
  expect((await authorise(paid, headers)).code).toBe(403)
})

it('a video is made only once for simultaneous requests, and again after an error', async () => {
  const { authorise, video } = setUp()
  // Only the first call fails. Later ones use the replacement from setUp.
  video.mockRejectedValueOnce(new Error('the browser is gone'))
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  expect((await authorise(free)).code).toBe(500)
  expect((await Promise.all([1, 2, 3].map(() => authorise(free)))).map(({ code }) => code)).toEqual([0, 0, 0])
  // One failed call, and one that the three simultaneous requests shared.
  expect(video).toHaveBeenCalledTimes(2)
})

it('a course is finished with its last lesson, and only buyers can mark lessons as watched', () => {
  const { services: { courses }, person, buy } = setUp()
  const { user } = person('13800000001')
  // Marking needs access to the whole course, so even a free lesson is refused here.
  expect(() => courses.markWatched(user, free)).toThrow('购买后')
  expect(() => courses.stopAt(user, paid, 5, 5)).toThrow('购买后')
  buy(user.id)
  for (let lesson = 101; lesson <= 112; lesson++)
    courses.markWatched(user, lesson)
  // Both values are out of range: the position is cut to the lesson's length, and the negative
  // playing time counts as 0.
  courses.stopAt(user, paid, 1e9, -5)
  const study = courses.studies.first({ userId: user.id })!
  expect(study).toMatchObject({ finishPercentage: 100, playTime: 0, lastDirectoryId: paid })
  expect(study.lastPlayTime).toBeLessThan(200)
})

it('a general course isn\'t related to courses for a single industry', () => {
  const { services: { courses } } = setUp()
  const { id } = courses.records.first({ name: 'interview' })!
  // For a general course, other general ones score at least 2 and those for a single industry at
  // most 1, so they drop out of the three results.
  expect(courses.related(undefined, id).map(({ courseName }) => courseName)).not.toContain('技术面试，把一个项目讲到底')
})

it('the table for the exercise in data cleaning keeps its errors', async () => {
  const { services: { courses, materials } } = setUp()
  const excel = courses.records.first({ name: 'excel' })!
  const { name, bytes } = (await materials.read(excel, 0))!
  expect([name, materials.of(excel).length, await materials.read(excel, 2)]).toEqual(['乱表练习.csv', 2, undefined])
  expect(String(bytes)).toContain('\r\n2025/3/1,张敏 ,北京市,')
})

it('the bike rides have the expected number and all five errors', () => {
  const [, ...rides] = [...bikeRides()]
  const on = (day: string) => rides.filter(ride => String(ride[4]).startsWith(day)).length
  // Rounded to units of ten thousand, so 255,000 to 264,999 rides pass.
  expect(Math.round(rides.length / 10_000)).toBe(26)
  // In order: speed, repeated ids, times past midnight, unknown station, missing days. Times
  // compare as text because a ride's end keeps the day of its start. The table of 42 stations has
  // a heading row, so its length, 43, is the id that doesn't exist. Both days compared are dry
  // Tuesdays, with about 15% of the usual rides on the later one.
  expect([
    rides.filter(ride => ride[6] === 19).length > 100,
    new Set(rides.map(([id]) => id)).size < rides.length,
    rides.some(([,,,, start, end]) => end < start),
    rides.some(([,,, to]) => Number(to) === bikeStations().length),
    on('2025-04-08') < on('2025-04-01') / 4,
  ]).toEqual([true, true, true, true, true])
})

it('tables in Word documents have headings, examples and empty cells', async () => {
  const { services: { courses, materials } } = setUp()
  const course = courses.records.first({ name: 'exam' })!
  const index = materials.of(course).findIndex(({ name }) => name === '错题记录表')
  const { value } = await convertToHtml({ buffer: Buffer.from((await materials.read(course, index))!.bytes) })
  const rows = value.split('<tr>').slice(1).map(row => row.split(/<t[dh]>/).slice(1).map(cell => cell.replace(/<[^<>]+>/g, '')))
  expect(rows.slice(0, 2)).toEqual([['编号', '会、看、时', '一句原因', '三天后再做'], ['示例：资料12', '看', '把千人看成万人', '对']])
  // An empty cell stays in its row as an empty string, so a lost one would shorten the row.
  expect(rows.map(cells => cells.length)).toEqual(rows.map(() => 4))
})
