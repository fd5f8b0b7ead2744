import type { All, FoundPage, ListPage } from '.'
import type { CategoryGroupId } from '../projects/kinds'
import type {
  Answer,
  CampDetails,
  CampPackage,
  ListedArticle,
  ListedCamp,
  ListedProject,
  OfferInfo,
  ProjectDetails,
  ReadingCategory,
  ShownCourse,
  ShownEvaluation,
  TutorInfo,
} from '../records'
import { aliases, get, id, number, optional, paging, post, text } from '.'

/** A group of filters. The id of the chosen entry is sent in the field that `categoryFields` names. */
export interface CategoryGroup {
  id: CategoryGroupId
  name: string
  categoryEntityList: { id: string, name: string }[]
}

/** The id of the chosen filter entry; 0 for none. */
const chosenFilter = optional(sent => Number(sent) === 0 ? '' : text(sent))

/** A question with the answer that helped most. */
export interface ProjectQuestion { question: string, questionReply: Answer }

interface ProjectReply { veltoProjectInfo: ProjectDetails }
/** A camp with its tutors and its included courses. */
interface CampReply { jobTrainingCamp: CampDetails, tutorInfoList: TutorInfo[], onlineCourseInfoList: ShownCourse[] }

/**
 * Some search results of each kind. `ifNear`: there was no exact match, so the results are only similar.
 * `ifSearchResult` is false if nothing was found. The lists then contain popular offers.
 */
interface FoundOffers {
  ifSearchResult: boolean
  ifNear: boolean
  onlineCourseInfoList: ShownCourse[]
  veltoProjectInfoListTraining: ListedProject[]
  jobTrainingCampList: ListedCamp[]
  veltoProjectInfoListVolunteer: ListedProject[]
  veltoProjectInfoListResearch: ListedProject[]
}

const search = { ...paging, sortType: optional(number), keywords: optional(text) }

const projectCalls = {
  'course/onlinecourseinfo/queryCourseListHome': get().gives<{ list: ShownCourse[] }>(),
  'project/jobtrainingcamp/queryJobTrainingCampHome': get().gives<{ list: ListedCamp[] }>(),
  'project/veltoprojectinfo/queryCanApplyProjectListHomeByCategory':
    get().gives<
      Record<
        'veltoProjectInfoListTraining' | 'veltoProjectInfoListResearch' | 'veltoProjectInfoListVolunteer',
        ListedProject[]
      >
    >(),
  'project/questioninfo/getQuestionListHome': get().gives<{ list: ProjectQuestion[] }>(),
  'article/articleinfo/getFeaturedProjectTestimonials': get().gives<{ list: ListedArticle[] }>(),
  'project/jobtrainingcamp/addClickNumById/:id': get(),
  'project/veltoprojectinfo/addClickNumById/:id': get(),

  'project/jobhuntingcollegecategory/getCategoryByProjectType/:type': get().gives<{ categoryList: CategoryGroup[] }>(),
  'project/veltoprojectinfo/queryCanApplyProjectListAndApplyNumByPage': get({
    ...search,
    projectCategory: number,
    chooseCityId: chosenFilter,
    chooseDirectionId: chosenFilter,
    chooseTeachingSchoolId: chosenFilter,
  }).gives<FoundPage<ListedProject>>(),
  'course/onlinecourseinfo/queryCourseListByPage': get({
    ...search,
    chooseIndustryId: chosenFilter,
    chooseSegmentsId: chosenFilter,
  }).gives<FoundPage<ShownCourse>>(),
  'project/jobtrainingcamp/queryJobTrainingCampListByPage': get({ ...search, chooseJobOrientationId: chosenFilter }).gives<FoundPage<ListedCamp>>(),
  'project/veltoprojectinfo/queryProjectListHomeBySearch': get({ keywords: text }).gives<FoundOffers>(),

  ...aliases(
    [
      'app/project/jobtrainingcamp/getVeltoProjectInfoById/:id',
      'project/veltoprojectinfo/getVeltoProjectInfoById/:id',
    ] as const,
    get().gives<ProjectReply>(),
  ),
  ...aliases(
    [
      'app/project/jobtrainingcamp/getJobTrainingCampInfo/:id',
      'project/jobtrainingcamp/getJobTrainingCampInfo/:id',
    ] as const,
    get().gives<CampReply>(),
  ),
  'project/jobtrainingcamp/getEvaluationList': get({ ...paging, projectId: id, projectCategory: number }).gives<{
    list: ListPage<ShownEvaluation>
  }>(),
  /** Adds an offer to the user's collection, or removes it. */
  'app/project/jobtrainingcamp/collectCourse': post({ projectId: id, projectCategory: number }).gives<{ msg: string, ifCollect: boolean }>(),
  'app/project/jobtrainingcamp/getMyCollectByPage': get(paging).gives<{
    list: ListPage<{ camp: ListedCamp } | { project: ListedProject }>
  }>(),
  'app/project/jobtrainingcamp/checkIfBuyJobTrainingCamp': post({ projectId: id, projectPackageId: id }).gives<{ count: number, ifOverLimit: boolean }>(),
  'app/project/jobtrainingcamp/getCampInfoByIdAndPackageId': get({ id, packageId: id }).gives<{
    jobTrainingCamp: ListedCamp & { jobTrainingCampPackage: CampPackage }
  }>(),

  /** The start dates of a recommended camp, as one text. */
  'app/activity/distributioncategory/info/:id': get().gives<{ entity: { activeDates: string } }>(),

  /** Job offers that students received. `ownNum` is the number of real offers, without invented samples. */
  'recruitment/offermanage/getAdmissionListByPage': get(paging).gives<{ list: ListPage<OfferInfo>, ownNum: number }>(),

  'app/article/articlecategory/select': get().gives<{ list: ReadingCategory[] }>(),
  'app/article/articleinfo/getIndexRecommendArticle': get(paging).gives<{ list: ListPage<ListedArticle> }>(),
  'app/article/articleinfo/getArticleListByCategoryId': get({ ...paging, categoryId: id }).gives<{
    list: ListPage<ListedArticle>
  }>(),
  'app/article/articleinfo/list': get({ ...paging, keyWord: text }).gives<FoundPage<ListedArticle>>(),

  // This call is only used by clients outside this app.
  'app/article/articleinfo/listNoPage': get({ keyWord: text }).gives<{ list: ListedArticle[] }>(),
}
export default projectCalls

declare module '.' {
  interface Calls extends All<typeof projectCalls> {}
}
