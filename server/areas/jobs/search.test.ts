/*
 * Sends keyword searches through the request handler of a created server and checks which
 * positions come back. The first table expects real matches with `ifNear` false, the second
 * expects `ifNear` true together with at least one position. Both depend on the positions that the
 * server starts with, so changing those can break rows here.
 */
import type { JobInfo } from '@domain/records'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

const ask = callsFrom('', createServer().fetch)

// The second column is a list separated by 、 whose parts may come in any order among the results.
it.each([
  // Employers and industries
  ['鹿鸣湖儿童医院', '应届护士、门诊导医、儿童呼吸科护士'],
  ['蓝湾银行', '管理培训生、银行柜员（应届）、大堂经理'],
  ['长沙 医院', '应届护士、门诊导医、儿童呼吸科护士'],
  ['奶茶店', '咖啡师、周末服务员'],
  ['律所', '律师助理、实习律师'],
  // Titles
  ['社工', '社会工作者'],
  ['软件研发工程师', 'Java开发工程师、后端开发工程师'],
  ['研发工程师（Java）', 'Java开发工程师'],
  ['高级研发工程师', '机械工程师（应届）、Java开发工程师'],
  ['前端研发工程师', '前端开发工程师'],
  ['店长', '门店管培生、餐厅经理'],
  ['HR', '人力资源专员、人力资源助理'],
  ['人力资源', '人力资源专员、人力资源助理'],
  ['医生', '全科医生、内科医生'],
  ['车队长', '运输调度员'],
  ['业务员', '外贸业务员、销售代表（应届）'],
  ['领班', '餐厅经理'],
  ['主厨', '厨师长'],
  ['作文老师', '小学语文教师'],
  ['小学老师', '小学语文教师、小学数学教师'],
  ['会计/出纳', '会计、出纳'],
  ['我想当老师', '中学历史教师'],
  // Activities
  ['看孩子', '育婴师'],
  ['照顾老人', '养老护理员'],
  ['炒菜的', '后厨学徒'],
  ['打扫卫生', '保洁员'],
  ['开货车', '城配司机、长途货车司机'],
  ['车队管理', '运输调度员'],
  ['送外卖', '快递员'],
  ['学修车', '汽修学徒'],
  ['写代码', 'Java开发工程师'],
  ['写文章', '新媒体编辑'],
  ['记账', '水厂会计'],
  ['接电话', '热线客服'],
  // Places
  ['浙江', '杭州、宁波、温州'],
  ['上海浦东', '门店销售顾问 上海'],
  ['杭州 宁波 老师', '小学语文教师 杭州、小学数学教师（应届） 宁波'],
  ['广东厨师', '厨师长 广州'],
  ['江苏 护士', '养老院护士 南京'],
  ['成都市金牛区厨师', '早餐厨师 成都'],
  // Job types
  ['零工', '兼职译员'],
  ['周末 服务员', '周末服务员'],
  ['暑期实习 财务', '财务实习生'],
  ['无经验 会计', '会计助理'],
  ['零基础', '养老护理员、保洁员'],
  ['会计 应届', '会计助理'],
  // Benefits, and words from the descriptions
  ['双休的会计', '水厂会计'],
  ['A2驾照', '长途货车司机'],
])('a search for %s has %s among the first five results', async (keyWord, wanted) => {
  const { ifNear, page } = await ask(`app/recruitment/companyjobs/queryJobListByParams?limit=5&keyWord=${encodeURIComponent(keyWord)}`)
  const found = page.records.map(({ jobName, workCity }: JobInfo) => `${jobName} ${workCity}`)
  // Each part only has to occur within "title city". So 杭州 alone accepts any title there, while
  // 小学语文教师 杭州 needs both in one result. Additional results don't fail a row.
  const missing = wanted.split('、').filter(one => !found.some((name: string) => name.includes(one)))
  // `found` is compared with itself, just so that a failure prints the actual results.
  expect({ ifNear, missing, found }).toEqual({ ifNear: false, missing: [], found })
})

it.each(['厂里打工', '国画老师', '围棋老师', '电梯', '工程主管', '理财', '上海市场专员', '地铁', '整车制造'])('a search for %s finds only similar positions, and says so', async (keyWord) => {
  const { ifNear, page } = await ask(`app/recruitment/companyjobs/queryJobListByParams?keyWord=${encodeURIComponent(keyWord)}`)
  expect([ifNear, page.records.length > 0]).toEqual([true, true])
})
