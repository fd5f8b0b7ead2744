import type { Step } from '.'
import { lastDay } from '@domain/projects/projectApplications'
import { correct } from './correct'

/**
 * Corrects dates, meetings and times in sample projects that contradicted their timetable. The project on five weekends
 * takes thirty days. Classes that are over keep their last day, which is on the certificates.
 */
export const change: Step = (services) => {
  correct(services, 'veltoProject', {
    '作者的三次线上对谈': '每周一次的线上指导',
    '每两天对一次进度': '每周对一次进度',
    '第4天上午': '第4天下午',
    '六天后在湖边的周末集市上摆一天摊': '第六天到湖边的周末集市上摆摊',
    '摆摊，收摊，算账，家长可以来买': '上午摆摊，家长可以来买；下午收摊算账，讲给大家听',
    '编号、拍照、返程': '编号、拍照，讲完再返程',
  })
  const { projects, projectClasses, workspaces } = services
  const projectDays = 30
  for (const { id } of projects.records.find({ projectName: '替夜班的人设计一条公交线', ifSample: 1 })) {
    projects.records.update(id, { projectDays })
    for (const group of projectClasses.records.find({ offer: `project-${id}` })) {
      if (workspaces.stateOf({ group }) !== -1)
        projectClasses.records.update(group.id, { gmtEnd: lastDay(group.gmtStart, projectDays) })
    }
  }
}
