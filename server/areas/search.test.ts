/*
 * Checks the searches from the outside, through the server's fetch, and the order of prices
 * directly on the projects service. Most cases share one server, and the test that deletes records
 * creates its own. The expected titles depend on the content that a new server starts with, so
 * changing that content can break them.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../tests/calls'

const ask = callsFrom('', createServer().fetch)
const paths = {
  community: 'community/queryCommunityListBySearch',
  offers: 'project/veltoprojectinfo/queryProjectListHomeBySearch',
}

// The third value is the title that has to come first. Where it's undefined, the search has to
// find nothing.
it.each([
  ['community', '护士怎么转行', '不想再倒夜班了，护士还能做什么？'],
  ['community', '三方协议能毁约吗', '签了三方，又拿到更好的offer，违约代价有多大？'],
  ['community', '要不要读研', '对象在北方读研，我的offer在南方，要放弃吗？'],
  ['community', '考研失败', '考研没上岸，再考一年还是直接工作？'],
  ['community', '怎么写自我介绍', '第一次电话面试，提前准备这五分钟'],
  ['community', '互联网产品 实习', '实习一个月，只让我取快递、贴发票，要走吗？'],
  ['community', '被裁了怎么办', undefined],
  ['offers', '怎么学excel', 'Excel够用课'],
  ['offers', '英语', '英文面试，用你会的词'],
  ['offers', '写简历', '简历，从空白页到投出去'],
  ['offers', '围棋课', undefined],
  ['offers', '班主任', undefined],
] as const)('in the %s, %s finds %s first', async (kind, question, title) => {
  const { list, ifSearchResult, onlineCourseInfoList } = await ask(`${paths[kind]}?keywords=${encodeURIComponent(question)}`)
  // The two searches answer in different shapes. Courses count as found only if ifSearchResult is
  // true, so a list sent along with a failed search is ignored.
  const found = list?.records ?? (ifSearchResult ? onlineCourseInfoList : [])
  // With no results both names are undefined, which is what the cases without a title expect.
  expect(found[0]?.title ?? found[0]?.courseName).toBe(title)
})

it('results can be sorted by price', () => {
  const { services: { projects } } = createServer()
  const prices = projects.search({ keywords: '设计', sortType: 3 }).found.map(project => projects.listed(project).price)
  // Sort type 3 means the highest price first. toSorted works on a copy, so the order that the
  // search gave stays there to compare with.
  expect(prices).toEqual(prices.toSorted((a, b) => b - a))
})

it('a search without any offers finds nothing', async () => {
  // This server is separate from the shared one, because its camps, courses and projects are all
  // removed.
  const { fetch, services: { camps, courses, projects } } = createServer()
  for (const { records } of [camps, courses, projects])
    records.remove({})
  expect(await callsFrom('', fetch)(`${paths.offers}?keywords=excel`)).toMatchObject({ ifSearchResult: false, onlineCourseInfoList: [] })
})

it.each([['计科', '计算机科学与技术'], ['中文', '汉语言文学'], ['历史系', '历史学'], ['书店', '图书馆学'], ['汽车运用与维修', '汽车检测与维修技术']])('the major %s is found as %s', async (text, name) => {
  const { list } = await ask(`common/professionalinfo/getProfessionalListByKeyword/${encodeURIComponent(text)}`)
  // The major has to be among the first five, not in first place.
  expect(list.slice(0, 5).map(({ value }: { value: string }) => value)).toContain(name)
})

it.each([
  ['majors', `common/professionalinfo/getProfessionalListByKeyword/${encodeURIComponent('店'.repeat(1500))}`],
  ['positions', `app/recruitment/companyjobs/queryJobListByParams?city=${encodeURIComponent('经理、'.repeat(600))}`],
])('searching the %s for a very long text doesn\'t block the server', async (_, path) => {
  // This measures processor time rather than time on the clock, so waiting doesn't count. The
  // usage is in microseconds: 900000 becomes 900 milliseconds, below the limit of 1500.
  const began = process.cpuUsage()
  await ask(path)
  expect(process.cpuUsage(began).user / 1000).toBeLessThan(1500)
})
