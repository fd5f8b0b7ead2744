/*
 * Declares the lookups for schools, professions, cities, industries and jobs, and the calls that
 * upload files. The lookups take their search text either from the path or from a field such as
 * `keyword`, and the key that wraps the answer varies, so similar calls can't be swapped without
 * changing their callers. The upload paths are generated from one list of names and share a single
 * definition. The table is exported as a value and its types are merged into `Calls`.
 */
import type { All } from '.'
import type { Job } from '../tables/jobs'
import { aliases, get, id, post, text } from '.'

/**
 * Upload answers contain these fields twice, at the top level and again in `fileInfo`, so a field
 * added here has to be filled in both places.
 */
interface UploadedFile { url: string, name: string, size: number, suffix: string }

/** The last part of the path says what is uploaded. Mail attachments may have more file types than other files. */
const uploads = aliases(
  (
    [
      'uploadHeardImg',
      'uploadActivityImg',
      'uploadChatImg',
      'uploadMockInterviewImg',
      'uploadUserSignImg',
      'uploadFeedbackToAliOSS',
      'feedbackAttachApp',
      'reviewFeedback',
      'fileUploadImportCv',
      'ambassadorImportCv',
      'emailAttachApp',
      'emailFile',
      ':kind',
      ':kind/:id',
    ] as const
  ).map(name => `app/upload/${name}` as const),
  post().gives<UploadedFile & { fileInfo: UploadedFile, fileUrl: string, fileName: string, id: string }>(),
)

/**
 * Paths in the resume table, such as `app/upload/uploadUniversityBg`, also fit the pattern
 * `app/upload/:kind` but declare another answer, so the matching of paths has to prefer an exact
 * one.
 */
const tablesCalls = {
  ...uploads,
  'common/schoolinfo/getEnSchoolListByKeyword/:text': get().gives<{ schoolInfoEntityList: { id: number, value: string }[] }>(),
  'common/schoolinfo/getHotSchoolList': get().gives<{ schoolInfoEntityList: { id: number, schoolName: string }[] }>(),
  'common/schoolbadge/selectSchoolBadgeBySchoolName': get({ schoolName: text }).gives<{ list: { id: number, schoolBadgeUrl: string }[] }>(),
  'common/professionalinfo/getProfessionalListByKeyword/:text': get().gives<{ list: { id: number, value: string }[] }>(),
  'common/city/getCityChByCityName/:text': get().gives<{ city: { id: number, value: string }[] }>(),
  'common/city/getCityEnByCityName/:text': get().gives<{ city: { id: number, value: string }[] }>(),
  'common/industryone/getIndustryJsonInfo': get().gives<{
    /**
     * The outer level is identified by `id`, the inner one by `value`. `labelEn` may be missing,
     * so English pages need a fallback.
     */
    industryList: { id: number, label: string, children: { value: number, label: string, labelEn?: string }[] }[]
  }>(),
  'common/industrytwo/queryIndustryListByKeyword': get({ keyword: text }).gives<{ list: { id: number, name: string, value: string }[] }>(),
  'common/industrytwo/queryIndustryListByKeywordV2': get({ keyword: text }).gives<{ list: { id: number, value: string, note: string }[] }>(),
  'common/newjobone/getJobCategoryAll': get().gives<{
    /**
     * Returns all three levels at once. The calls `getNewJobOneList`, `getNewJobTwoListByOneId`
     * and `getJobThreeListByTwoId` fetch them one by one instead, each later call taking an id
     * from the level above.
     */
    list: {
      id: number
      nameOne: string
      jobTwoList: { id: number, nameOne: string, nameTwo: string, newJobThreeList: Job[] }[]
    }[]
  }>(),
  'common/newjobone/getNewJobOneList': get().gives<{ list: { id: number, nameOne: string }[] }>(),
  'common/newjobtwo/getNewJobTwoListByOneId': get({ id }).gives<{ list: { id: number, nameTwo: string }[] }>(),
  'common/newjobthree/getJobThreeListByTwoId': get({ id }).gives<{ list: Job[] }>(),
  'common/newjobthree/getJobListByHot': get().gives<{ list: Job[] }>(),
  'common/newjobthree/queryNewJobOneListByKeyword': get({ keyword: text }).gives<{
    /**
     * A match carries the names of both levels above it, but not their ids.
     */
    list: { id: number, nameThree: string, nameOne: string, nameTwo: string }[]
  }>(),
  'common/jobthree/getJobThreeEnByKeyword': get({ keyword: text }).gives<{ list: { id: number, value: string }[] }>(),
  'common/schoolinfo/getSchoolListByKeyword/:text': get().gives<{ schoolInfoEntityList: { id: number, value: string }[] }>(),
  'common/industryone/select': get().gives<{ list: { id: number, name: string }[] }>(),
  'app/job/queryIndustryList': get().gives<{ list: { id: number, name: string }[] }>(),
  'common/jobthree/getJobThreeChByKeyword': get({ keyword: text }).gives<{ list: { id: number, value: string }[] }>(),
  'common/newjobthree/getJobThreeChByKeyword': get({ keyword: text }).gives<{ list: { id: number, value: string }[] }>(),

  'common/activeCity': get().gives<{ activeCity: string }>(),
  // The following calls are only used by clients outside this app.
  'common/province/getCityJsonInfo': get().gives<{ cityList: { id: number, label: string, children: { value: number, label: string }[] }[] }>(),
  'common/industrytwo/getIndustryList': get().gives<{ list: { id: number, name: string }[] }>(),
  'common/newjobthree/getJobListByCategoryId/:id': get().gives<{ list: Job[] }>(),
  'common/schoolinfo/getSchoolListAndSchoolBadgeByKeyword/:text': get().gives<{ schoolInfoEntityList: { id: number, value: string }[] }>(),
}
export default tablesCalls

declare module '.' {
  interface Calls extends All<typeof tablesCalls> {}
}
