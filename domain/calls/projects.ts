import type { All, Field, FoundPage, ListPage } from '.'
import type { CategoryGroupId } from '../projects/kinds'
import type {
  Answer,
  CampPackage,
  ListedArticle,
  ListedCamp,
  ListedProject,
  OfferInfo,
  ReadingCategory,
  ShownCourse,
  ShownEvaluation,
  TutorInfo,
  WholeCamp,
  WholeProject,
} from '../records'
import { each, get, id, number, optional, paging, post, text } from '.'

/** What a list is narrowed down by. The id of an entry is sent as the group's field. */
export interface CategoryGroup {
  id: CategoryGroupId
  name: string
  categoryEntityList: { id: string, name: string }[]
}

/** The id of a chosen entry. 0 is none. */
const chosen: Field<string> = sent => Number(sent) === 0 ? '' : text(sent)

/** A question with the answer that helped most. */
export interface AnsweredQuestion { question: string, questionReply: Answer }

interface OfProject { veltoProjectInfo: WholeProject }
/** With who teaches, and the courses that come with it. */
interface OfCamp { jobTrainingCamp: WholeCamp, tutorInfoList: TutorInfo[], onlineCourseInfoList: ShownCourse[] }

/**
 * A few of each kind. Where nothing fits, they come close; where nothing does, `ifSearchResult` is false, and they are
 * what many like.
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

const wish = { ...paging, sortType: optional(number), keywords: text }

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
  'project/questioninfo/getQuestionListHome': get().gives<{ list: AnsweredQuestion[] }>(),
  'article/articleinfo/getFeaturedProjectTestimonials': get().gives<{ list: ListedArticle[] }>(),
  'project/jobtrainingcamp/addClickNumById/:id': get(),
  'project/veltoprojectinfo/addClickNumById/:id': get(),

  'project/jobhuntingcollegecategory/getCategoryByProjectType/:type': get().gives<{ categoryList: CategoryGroup[] }>(),
  'project/veltoprojectinfo/queryCanApplyProjectListAndApplyNumByPage': get({
    ...wish,
    projectCategory: number,
    chooseCityId: chosen,
    chooseDirectionId: chosen,
    chooseTeachingSchoolId: chosen,
  }).gives<FoundPage<ListedProject>>(),
  'course/onlinecourseinfo/queryCourseListByPage': get({
    ...wish,
    chooseIndustryId: chosen,
    chooseSegmentsId: chosen,
  }).gives<FoundPage<ShownCourse>>(),
  'project/jobtrainingcamp/queryJobTrainingCampListByPage': get({ ...wish, chooseJobOrientationId: chosen }).gives<FoundPage<ListedCamp>>(),
  'project/veltoprojectinfo/queryProjectListHomeBySearch': get({ keywords: text }).gives<FoundOffers>(),

  ...each(
    [
      'app/project/jobtrainingcamp/getVeltoProjectInfoById/:id',
      'project/veltoprojectinfo/getVeltoProjectInfoById/:id',
    ] as const,
    get().gives<OfProject>(),
  ),
  ...each(
    [
      'app/project/jobtrainingcamp/getJobTrainingCampInfo/:id',
      'project/jobtrainingcamp/getJobTrainingCampInfo/:id',
    ] as const,
    get().gives<OfCamp>(),
  ),
  'project/jobtrainingcamp/getEvaluationList': get({ ...paging, projectId: id, projectCategory: number }).gives<{
    list: ListPage<ShownEvaluation>
  }>(),
  /** Collects it, or takes it out again. */
  'app/project/jobtrainingcamp/collectCourse': post({ projectId: id, projectCategory: number }).gives<{ msg: string, ifCollect: boolean }>(),
  'app/project/jobtrainingcamp/getMyCollectByPage': get(paging).gives<{
    list: ListPage<{ camp: ListedCamp } | { project: ListedProject }>
  }>(),
  'app/project/jobtrainingcamp/checkIfBuyJobTrainingCamp': post({ projectId: id, projectPackageId: id }).gives<{ count: number, ifOverLimit: boolean }>(),
  'app/project/jobtrainingcamp/getCampInfoByIdAndPackageId': get({ id, packageId: id }).gives<{
    jobTrainingCamp: ListedCamp & { jobTrainingCampPackage: CampPackage }
  }>(),

  /** The days on which a recommended camp begins, as one text. */
  'app/activity/distributioncategory/info/:id': get().gives<{ entity: { activeDates: string } }>(),

  /** `ownNum` counts those that aren't samples. */
  'recruitment/offermanage/getAdmissionListByPage': get(paging).gives<{ list: ListPage<OfferInfo>, ownNum: number }>(),

  'app/article/articlecategory/select': get().gives<{ list: ReadingCategory[] }>(),
  'app/article/articleinfo/getIndexRecommendArticle': get(paging).gives<{ list: ListPage<ListedArticle> }>(),
  'app/article/articleinfo/getArticleListByCategoryId': get({ ...paging, categoryId: id }).gives<{
    list: ListPage<ListedArticle>
  }>(),
  'app/article/articleinfo/list': get({ ...paging, keyWord: text }).gives<FoundPage<ListedArticle>>(),

  // Only callers outside this app send these.
  'app/article/articleinfo/listNoPage': get({ keyWord: text }).gives<{ list: ListedArticle[] }>(),
}
export default projectCalls

declare module '.' {
  interface Calls extends All<typeof projectCalls> {}
}
