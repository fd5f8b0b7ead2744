/*
 * Types the answers of searches and lists for schools, majors, cities, industries and jobs, and of
 * file uploads. The upload paths are generated from a union of names, and the interface extends
 * the result. Field names vary between look-ups: the keyword searches mostly put the text in a
 * string `value`, but in the city and industry trees a child's `value` is its number and `label`
 * holds the text.
 */
import type { Job } from '../tables/jobs'

/** A page names what it uploads; all files are kept alike. */
type UploadPath
  = | 'uploadHeardImg'
    | 'uploadActivityImg'
    | 'uploadChatImg'
    | 'uploadMockInterviewImg'
    | 'uploadUserSignImg'
    | 'uploadFeedbackToAliOSS'
    | 'feedbackAttachApp'
    | 'reviewFeedback'
    | 'fileUploadImportCv'
    | 'ambassadorImportCv'
    | 'emailAttachApp'
    | 'emailFile'
    | ':kind'
    | ':kind/:id'

/**
 * The template type spreads over the union, so 14 names become 14 keys with one answer:
 * `'emailFile'` gives `'app/upload/emailFile'`. A new upload with the same answer needs just a new
 * name in `UploadPath`. `':kind'` is literal text to the type checker, not a wildcard, so it
 * doesn't make other names valid keys. Uploads with a different answer, such as
 * `app/upload/uploadUniversityBg`, are declared in `ResumesAnswers` and must stay out of this
 * union.
 */
type UploadAnswers = Record<`app/upload/${UploadPath}`, { fileInfo: { url: string, name: string, size: number, suffix: string } }>

/** Look-ups behind pickers, and files. */
export interface TablesAnswers extends UploadAnswers {
  'common/schoolinfo/getEnSchoolListByKeyword/:text': { schoolInfoEntityList: { id: number, value: string }[] }
  'common/schoolinfo/getHotSchoolList': { schoolInfoEntityList: { id: number, schoolName: string }[] }
  'common/schoolbadge/selectSchoolBadgeBySchoolName': { list: { id: number, schoolBadgeUrl: string }[] }
  'common/professionalinfo/getProfessionalListByKeyword/:text': { list: { id: number, value: string }[] }
  'common/city/getCityChByCityName/:text': { city: { id: number, value: string }[] }
  'common/city/getCityEnByCityName/:text': { city: { id: number, value: string }[] }
  'common/province/getCityJsonInfo': { cityList: { id: number, label: string, children: { value: number, label: string }[] }[] }
  'common/industryone/getIndustryJsonInfo': { industryList: { id: number, label: string, children: { value: number, label: string }[] }[] }
  'common/industrytwo/getIndustryList': { list: { id: number, name: string }[] }
  'common/industrytwo/queryIndustryListByKeyword': { list: { id: number, name: string, value: string }[] }
  'common/industrytwo/queryIndustryListByKeywordV2': { list: { id: number, value: string }[] }
  'common/newjobone/getJobCategoryAll': { list: { id: number, nameOne: string, jobTwoList: { id: number, nameOne: string, nameTwo: string, newJobThreeList: Job[] }[] }[] }
  'common/newjobone/getNewJobOneList': { list: { id: number, nameOne: string }[] }
  'common/newjobtwo/getNewJobTwoListByOneId': { list: { id: number, nameTwo: string }[] }
  'common/newjobthree/getJobThreeListByTwoId': { list: Job[] }
  'common/newjobthree/getJobListByCategoryId/:id': { list: Job[] }
  'common/newjobthree/getJobListByHot': { list: Job[] }
  'common/newjobthree/queryNewJobOneListByKeyword': { list: { id: number, nameThree: string, nameOne: string, nameTwo: string }[] }
  'common/jobthree/getJobThreeEnByKeyword': { list: { id: number, value: string }[] }
  'common/schoolinfo/getSchoolListByKeyword/:text': { schoolInfoEntityList: { id: number, value: string }[] }
  'common/schoolinfo/getSchoolListAndSchoolBadgeByKeyword/:text': { schoolInfoEntityList: { id: number, value: string }[] }
  'common/industryone/select': { list: { id: number, name: string }[] }
  'app/job/queryIndustryList': { list: { id: number, name: string }[] }
  'common/jobthree/getJobThreeChByKeyword': { list: { id: number, value: string }[] }
  'common/newjobthree/getJobThreeChByKeyword': { list: { id: number, value: string }[] }
}
