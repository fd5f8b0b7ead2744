/*
 * Answers the calls of the projects tab: home page lists, paged search, filters, details,
 * evaluations, favourites and admissions. Handlers keep no state; they read records through the
 * services and shape them for lists with functions such as `projects.listed`. Where camps and
 * projects share a call, the category or a mark's own function decides which service handles an
 * id.
 */
import type { CategoryGroup } from '@domain/calls/projects'
import type { CategoryGroupId } from '@domain/projects/kinds'
import type { OfferInfo } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { categoryGroups, kindCodes, placeOf } from '@domain/projects/kinds'
import { resultPage } from '../../services/searchRanking'
import { paginate } from '../../utils/pagination'

/** The catalogue of projects, and the other contents of the projects tab. */
export const projectsArea: Area = ({ get, post, guest }, services) => {
  const { store, camps, courses, evaluations, posts, projects, questions } = services
  const offers = store.records('offerInfo')

  guest.get('project/veltoprojectinfo/queryCanApplyProjectListHomeByCategory', () => {
    // Only the category is given, so the search's own order decides which projects reach the home
    // page. A category with fewer than `count` projects gives a shorter list.
    const first = (projectCategory: number, count: number) =>
      projects.search({ projectCategory }).found.slice(0, count).map(projects.listed)
    return {
      veltoProjectInfoListTraining: first(kindCodes.training, 3),
      veltoProjectInfoListResearch: first(kindCodes.research, 3),
      veltoProjectInfoListVolunteer: first(kindCodes.volunteer, 4),
    }
  })
  guest.get('project/questioninfo/getQuestionListHome', ({ user }) => ({
    list: posts.records
      .find({ kind: 'answer', isBest: 1 }, { by: 'worth', latestFirst: true, limit: 3 })
      .map(({ title, linkId }) => ({
        question: title,
        questionReply: questions.shownAnswer(questions.published(linkId), user),
      })),
  }))

  guest.get('project/veltoprojectinfo/queryCanApplyProjectListAndApplyNumByPage', ({ query }) => {
    // The client's names for three filters are mapped to those of the search, and all other fields
    // pass through unchanged. `resultPage` still gets the whole query, for the paging.
    const { chooseCityId: city, chooseDirectionId: direction, chooseTeachingSchoolId: organiser, ...search } = query
    return resultPage(projects.search({ ...search, city, direction, organiser }), query, projects.listed)
  })
  guest.get('project/veltoprojectinfo/addClickNumById/:id', ({ params }) => {
    const project = projects.get(params.id)
    projects.records.updateQuietly(project, { clicks: project.clicks + 1 })
  })

  // Filters are made from existing records, so that none leads to an empty list.
  guest.get('project/jobhuntingcollegecategory/getCategoryByProjectType/:type', ({ params }) => {
    // The path gives text, but the codes are numbers compared with `===`. Without the conversion,
    // neither the course branch nor the camp branch would match.
    const type = Number(params.type)
    // The `Set` drops duplicates and keeps the order of first appearance: 上海, 北京, 上海 gives two
    // entries. Each entry's name is also its id, so a chosen filter comes back as the text itself.
    const group = (id: CategoryGroupId, name: string, entries: string[]): CategoryGroup =>
      ({ id, name, categoryEntityList: [...new Set(entries)].map(name => ({ id: name, name })) })
    if (type === kindCodes.course) {
      const allCourses = courses.records.find()
      return {
        categoryList: [
          group(categoryGroups.course.industry, '行业', allCourses.map(({ industry }) => industry)),
          group(categoryGroups.course.segment, '阶段', allCourses.map(({ segment }) => segment)),
        ],
      }
    }
    if (type === kindCodes.camp) {
      const allCamps = camps.records.find()
      return { categoryList: [group(categoryGroups.camp.jobOrientation, '岗位方向', allCamps.map(({ jobOrientation }) => jobOrientation))] }
    }
    const offered = projects.records.find({ projectCategory: type })
    const { research, training, volunteer } = categoryGroups
    // Research and volunteer have their own group ids. Training isn't in the table, so it gets its
    // ids through `??`, as does any other type.
    const groups = { [kindCodes.research]: research, [kindCodes.volunteer]: volunteer }[type] ?? training
    // The third group is added only if the chosen ids include one for organisers; otherwise an
    // empty array is spread, which adds nothing.
    return {
      categoryList: [
        group(groups.place, '地点', offered.map(placeOf)),
        group(groups.direction, '方向', offered.map(({ direction }) => direction)),
        ...'organiser' in groups ? [group(groups.organiser, '机构', offered.map(({ organiser }) => organiser))] : [],
      ],
    }
  })

  // Typed for the guest call, so it can use only what a guest's request provides. That lets both
  // paths below share it.
  const projectInfo = ({ user, params }: GuestCall<'project/veltoprojectinfo/getVeltoProjectInfoById/:id'>) => ({
    veltoProjectInfo: projects.withDetails(projects.get(params.id), user),
  })
  get('app/project/jobtrainingcamp/getVeltoProjectInfoById/:id', projectInfo)
  guest.get('project/veltoprojectinfo/getVeltoProjectInfoById/:id', projectInfo)

  // The prefix keeps camps and projects with equal ids apart: id 7 is looked up as `camp-7` or
  // `project-7`.
  guest.get('project/jobtrainingcamp/getEvaluationList', ({ query: { projectId, projectCategory, ...paging } }) =>
    ({ list: evaluations.page(`${projectCategory === kindCodes.camp ? 'camp' : 'project'}-${projectId}`, paging) }))

  post('app/project/jobtrainingcamp/collectCourse', ({ user, body: { projectId, projectCategory } }) => {
    // Camps and projects keep separate marks, so the category picks both the collection and the
    // record whose id is toggled.
    const { collected, id } = projectCategory === kindCodes.camp
      ? { collected: camps.collected, id: camps.get(projectId).id }
      : { collected: projects.collected, id: projects.get(projectId).id }
    return collected.toggle(user, id)
  })
  get('app/project/jobtrainingcamp/getMyCollectByPage', ({ user, query }) => {
    const camp = (id: number) => ({ camp: camps.listed(camps.get(id)) })
    const project = (id: number) => ({ project: projects.listed(projects.get(id)) })
    // Both kinds are merged before sorting and paging, so that one page can mix them, with the
    // latest mark first. Each mark carries its own `show`, because an id alone doesn't tell a camp
    // from a project.
    const allCollected = [
      ...camps.collected.datedOf(user).map(mark => ({ ...mark, show: camp })),
      ...projects.collected.datedOf(user).map(mark => ({ ...mark, show: project })),
    ].sort((a, b) => b.at.localeCompare(a.at))
    return { list: paginate(allCollected, query, ({ id, show }) => show(id)) }
  })

  guest.get('recruitment/offermanage/getAdmissionListByPage', ({ query }) => ({
    list: offers.page<OfferInfo>({}, query),
    ownNum: offers.count({ ifSample: 0 }),
  }))
}
