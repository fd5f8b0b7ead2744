import type { CategoryGroup } from '@domain/calls/projects'
import type { OfferInfo } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { kindCodes, placeOf } from '@domain/projects/kinds'
import { paged } from '../../listPage'

/** Projects to apply to, and what all lists of the projects tab share. */
export const projectsArea: Area = ({ get, post, guest }, { store, camps, courses, evaluations, posts, projects }) => {
  const offers = store.records('offerInfo')

  guest.get('project/veltoprojectinfo/queryCanApplyProjectListHomeByCategory', () => {
    const first = (projectCategory: number, count: number) => projects.search({ projectCategory }).slice(0, count)
    return {
      veltoProjectInfoListTraining: first(kindCodes.training, 3),
      veltoProjectInfoListResearch: first(kindCodes.research, 3),
      veltoProjectInfoListVolunteer: first(kindCodes.volunteer, 4),
    }
  })
  guest.get('project/questioninfo/getQuestionListHome', ({ user }) => ({
    list: posts.records.find({ kind: 'answer', isBest: 1 }, { by: 'worth', latestFirst: true, limit: 3 }).map(post => posts.shown(post, user)),
  }))

  guest.get('project/veltoprojectinfo/queryCanApplyProjectListAndApplyNumByPage', ({ query }) => {
    const { chooseCityId: city, chooseDirectionId: direction, chooseTeachingSchoolId: organiser, ...wish } = query
    return { list: paged(projects.search({ ...wish, city, direction, organiser }), query) }
  })
  guest.get('project/veltoprojectinfo/addClickNumById/:id', ({ params }) => {
    const project = projects.get(params.id)
    projects.records.note(project, { clicks: project.clicks + 1 })
  })

  // Nobody is offered what leads to an empty list.
  guest.get('project/jobhuntingcollegecategory/getCategoryByProjectType/:type', ({ params }) => {
    const type = Number(params.type)
    const group = (field: CategoryGroup['field'], name: string, entries: string[]): CategoryGroup => ({ field, name, entries: [...new Set(entries)] })
    if (type === kindCodes.course) {
      const all = courses.records.find()
      return { categoryList: [group('chooseIndustryId', '行业', all.map(({ industry }) => industry)), group('chooseSegmentsId', '阶段', all.map(({ segment }) => segment))] }
    }
    if (type === kindCodes.camp)
      return { categoryList: [group('chooseJobOrientationId', '岗位方向', camps.records.find().map(({ jobOrientation }) => jobOrientation))] }
    const offered = projects.records.find({ projectCategory: type })
    return {
      categoryList: [
        group('chooseCityId', '地点', offered.map(placeOf)),
        group('chooseDirectionId', '方向', offered.map(({ direction }) => direction)),
        ...type === kindCodes.research ? [group('chooseTeachingSchoolId', '机构', offered.map(({ organiser }) => organiser))] : [],
      ],
    }
  })

  const whole = ({ user, params }: GuestCall<'project/veltoprojectinfo/getVeltoProjectInfoById/:id'>) => ({ veltoProjectInfo: projects.whole(projects.get(params.id), user) })
  get('app/project/jobtrainingcamp/getVeltoProjectInfoById/:id', whole)
  guest.get('project/veltoprojectinfo/getVeltoProjectInfoById/:id', whole)

  guest.get('project/jobtrainingcamp/getEvaluationList', ({ query: { projectId, projectCategory, ...asked } }) =>
    ({ list: evaluations.page(`${projectCategory === kindCodes.camp ? 'camp' : 'project'}-${projectId}`, asked) }))

  post('app/project/jobtrainingcamp/collectCourse', ({ user, body: { projectId, projectCategory, ifCollect } }) => {
    const { collected, id } = projectCategory === kindCodes.camp
      ? { collected: camps.collected, id: camps.get(projectId).id }
      : { collected: projects.collected, id: projects.get(projectId).id }
    collected[ifCollect ? 'add' : 'remove'](user, id)
  })
  get('app/project/jobtrainingcamp/getMyCollectByPage', ({ user, query }) => {
    const camp = (id: number) => ({ camp: camps.listed(camps.get(id)) })
    const project = (id: number) => ({ project: projects.listed(projects.get(id)) })
    const all = [
      ...camps.collected.datedOf(user).map(mark => ({ ...mark, show: camp })),
      ...projects.collected.datedOf(user).map(mark => ({ ...mark, show: project })),
    ].sort((a, b) => b.at.localeCompare(a.at))
    return { list: paged(all, query, ({ id, show }) => show(id)) }
  })

  guest.get('recruitment/offermanage/getAdmissionListByPage', ({ query }) => ({ list: offers.page<OfferInfo>({}, query) }))
}
