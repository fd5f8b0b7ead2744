import type { JobInfo } from '@domain/records'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

const ask = callsFrom('', createServer().fetch)

it.each([
  ['鹿鸣湖儿童医院', ['应届护士', '门诊导医', '儿童呼吸科护士']],
  ['蓝湾银行', ['管理培训生', '银行柜员（应届）', '大堂经理']],
  ['社工', ['社会工作者']],
  ['长沙 医院', ['应届护士', '门诊导医', '儿童呼吸科护士']],
])('whoever searches for %s finds %j among the first five, and as what was meant', async (keyWord, wanted) => {
  const { ifNear, page } = await ask(`app/recruitment/companyjobs/queryJobListByParams?limit=5&keyWord=${encodeURIComponent(keyWord)}`)
  const names = page.records.map(({ jobName }: JobInfo) => jobName)
  expect([ifNear, names]).toEqual([false, expect.arrayContaining(wanted)])
})
