import type { JobInfo } from '@domain/records'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

const ask = callsFrom('', createServer().fetch)

it.each([
  // Employers, also with their city
  ['鹿鸣湖儿童医院', '应届护士、门诊导医、儿童呼吸科护士'],
  ['蓝湾银行', '管理培训生、银行柜员（应届）、大堂经理'],
  ['长沙 医院', '应届护士、门诊导医、儿童呼吸科护士'],
  // Titles
  ['社工', '社会工作者'],
  ['软件研发工程师', 'Java开发工程师、后端开发工程师'],
  ['研发工程师（Java）', 'Java开发工程师'],
  ['高级研发工程师', '机械工程师（应届）、Java开发工程师'],
  // Places
  ['浙江', '杭州、宁波、温州'],
  ['上海浦东', '门店销售顾问 上海'],
  ['广东厨师', '厨师长 广州'],
  ['江苏 护士', '养老院护士 南京'],
])('whoever searches for %s finds %s among the first five, and as what was meant', async (keyWord, wanted) => {
  const { ifNear, page } = await ask(`app/recruitment/companyjobs/queryJobListByParams?limit=5&keyWord=${encodeURIComponent(keyWord)}`)
  const found = page.records.map(({ jobName, workCity }: JobInfo) => `${jobName} ${workCity}`)
  const missing = wanted.split('、').filter(one => !found.some((name: string) => name.includes(one)))
  expect({ ifNear, missing, found }).toEqual({ ifNear: false, missing: [], found })
})
