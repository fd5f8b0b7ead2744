// @vitest-environment node
import { isOnlineLesson } from '@domain/projects/workspace'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'

it('samples always have future terms with packages', () => {
  // The server's clock function reads this variable on each call, so a new date below moves the
  // same server, with its records from the first round, more than a year ahead.
  let time = new Date('2026-03-04T10:00:00')
  const { services: { projects, camps } } = createServer({ now: () => time })
  for (const day of ['2026-03-04', '2027-08-15']) {
    time = new Date(`${day}T10:00:00`)
    for (const project of projects.records.find()) {
      const { veltoProjectTermList: [next] } = projects.withDetails(project)
      // ISO dates compare correctly as text. A project without an open term fails here too, since
      // `undefined > day` is false.
      expect(next?.gmtStart > day, project.projectName).toBe(true)
      expect(new Date(`${next.gmtStart}T12:00:00`).getDay(), project.projectName).toBe(project.projectName.includes('夜班') ? 6 : 1)
    }
    for (const camp of camps.records.find()) {
      const { timeType, jobTrainingCampTermList, jobTrainingCampPackageList } = camps.withDetails(camp)
      // Camps with a `timeType` hold their packages in each term, so the next term is checked; for
      // others the camp's own list counts.
      expect(
        (timeType ? jobTrainingCampTermList[0] : { jobTrainingCampPackageList }).jobTrainingCampPackageList.length,
        camp.projectName,
      ).toBeGreaterThan(1)
    }
  }
})

it('remote projects have online guidance every week, and no other meetings', () => {
  const { services: { projectClasses: classes, projects } } = createServer()
  for (const [projectName, weeks] of [['外卖骑手等的那几分钟', 7], ['教机器认出老照片的年份', 8]] as const) {
    const { id } = projects.records.first({ projectName })!
    const lessons = classes.lessons(classes.startingOn(`project-${id}`, '2026-03-02'))
    expect(lessons.filter(({ courseName }) => courseName === '这周的线上指导')).toHaveLength(weeks)
    expect(lessons.filter(({ address }) => !isOnlineLesson(address))).toEqual([])
  }
})

it('a weekend project has its meetings on weekends, and ends with the fifth one', () => {
  const { services: { projectClasses: classes, projects } } = createServer()
  const { id } = projects.records.first({ projectName: '替夜班的人设计一条公交线' })!
  const group = classes.startingOn(`project-${id}`, '2026-03-07')
  const days = classes.lessons(group).filter(({ ifLecture }) => !ifLecture).map(({ classDate }) => classDate)
  // Days 1, 15 and 30 from Saturday 7 March. `gmtEnd` comes from the project's length and the
  // meetings from the programme's text, so this also checks that the two agree.
  expect([...days, group.gmtEnd]).toEqual(['2026-03-07', '2026-03-21', '2026-04-05', '2026-04-05'])
  expect(classes.programme(group).materials[0].jumpUrl).toContain('第5个周末：讲给规划小组听')
})
