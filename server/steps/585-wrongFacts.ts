import type { Step } from '.'
import { correct } from './correct'

/** Corrects sample positions with illegal working conditions, or with requirements that don't exist. */
export const change: Step = (services) => {
  correct(services, 'position', {
    中断的可以先办延续注册: '过期的要重新注册，停了三年以上还要先到指定医院培训三个月',
    通过保险从业考试: '愿意参加公司培训，考核后由公司办执业登记',
    忙季加班全部折算为夏季补休: '忙季平日加班付加班费，周末加班折成夏季补休',
    旺季加班在淡季成倍补休: '旺季周末加班，淡季成倍补休',
    公司办理实习律师登记: '律所办理实习律师登记',
  })
  correct(services, 'campusRecruitment', { '大促那两周会加班，补休写进日历': '大促那两周会加班，平日的算加班费，周末的补休写进日历' })

  const positions = services.store.records('position')
  // The salaries of these two jobs were below the minimum wage.
  const underpaid = positions.find({ ifSample: 1, jobName: ['周末服务员', '周末店员'], salaryMoneyLowest: [16, 18] })
  underpaid.forEach(({ id }) => positions.update(id, { salaryMoneyLowest: 25, salaryMoneyLimit: 28 }))
  // Training companies may not teach pupils at weekends, so both days are always free.
  const teaching = positions.find({ ifSample: 1, jobName: '小学英语老师', keywords: '双休轮休,教具预算' })
  teaching.forEach(({ id }) => positions.update(id, { keywords: '双休,教具预算' }))
}
