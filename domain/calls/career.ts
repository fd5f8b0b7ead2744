import type { All, Field, ListPage } from '.'
import type { CareerPlan, SubjectKind, SubjectTest, SuitableCareer, User } from '../records'
import { changesOf, get, id, number, numberOrEmpty, oneOf, optional, paging, post, text, textUpTo } from '.'

/** A finished interest test, as career plans show it. */
export interface InterestTest {
  id: string
  /** The three strongest interests, such as "SEA", and the name of the strongest. */
  personalityMbtiInfo: { personalityType: string, characterName: string }
  testResult: string
  userSex: User['gender']
  gmtModify: string
  /** The scores of the interests from 0 to 100, in descending order. */
  scores: { name: string, score: number }[]
}

export interface SubjectLink { kind: SubjectKind, id: number, name: string }

/** A section of the encyclopedia's page about a major, an industry or a job. */
export interface SubjectSection {
  title: string
  text?: string
  /** Words that the page shows as a row of tags. */
  words?: string[]
  facts?: { name: string, value: string }[]
  links?: SubjectLink[]
  /** Small print at the end of the section. */
  remark?: string
}

interface WithSections { sections: SubjectSection[] }
/** `level1Name` is the major's broad category, `level2Name` its narrower category. */
export interface MajorInfo extends WithSections {
  id: number
  majorName: string
  level1Name: string
  level2Name: string
  majorVideoList: { linkName: string, linkIntro: string }[]
}
export interface CareerIndustry extends WithSections {
  id: number
  industryName: string
  /** 1: a main industry, too broad for a test. 3: a specific industry. */
  level: 1 | 3
  /** Parent industries, the broadest first. */
  careerIndustryParentList: { industryName: string }[]
}
export interface JobWikiInfo extends WithSections { jobId: number, nameThree: string, nameOne: string, nameTwo: string }
export interface JobBook { bookName: string, author: string, why: string, bookUrl: string }

export interface TestedQuestion {
  id: number
  question: string
  options: { id: number, text: string }[]
  chosen: number
}

const plan = { careerId: text }
const keyword = { keyword: textUpTo(50) }
/** A major that the user studies or has studied. */
const ownMajor = {
  schoolName: textUpTo(50),
  linkName: textUpTo(50),
  educationBackground: numberOrEmpty,
  identity: (sent => sent === '' ? 0 : oneOf(0, 1, 2)(sent ?? 0)) as Field<0 | 1 | 2>,
  graduationDate: textUpTo(10),
}

/** Industries have three levels, like job categories. */
interface IndustryBranch {
  industryName: string
  careerIndustrySonList: { industryName: string, careerIndustryThreeList: { id: number, industryName: string }[] }[]
}

const careerCalls = {
  'app/career/getCareerInfoById': get({ id: text }).gives<{ careerUserInfo: CareerPlan }>(),
  'app/career/checkIfUnfinishedOrNoPay': get().gives<{ noOverNum: number, noPayNum: number }>(),
  /** Returns the id of the existing plan if the user has already started this homework. */
  'app/career/startNewTest': post({ id: text, linkShareId: optional(id) }).gives<{ id: string }>(),
  'app/career/getMyCareerByPage': post(paging).gives<{ page: ListPage<CareerPlan> }>(),
  'app/career/updateCareerUserInfoFromCv': post({ id: text, cvId: id }),
  'app/career/updateCareerUserInfo': post({
    id: text,
    personalityId: optional(text),
    linkMajorLinkId: optional(id),
    linkIndustryLinkId: optional(id),
    linkJobLinkId: optional(id),
    ifSkipSupp: optional(oneOf(1, -1)),
    suppReason: optional(textUpTo(1000)),
    suppEffort: optional(textUpTo(1000)),
    userName: optional(textUpTo(50)),
    schoolName: optional(textUpTo(50)),
    eduBackground: optional(numberOrEmpty),
    gradeName: optional(textUpTo(30)),
  }),
  'app/sch/checkWithinTheRangeFromCareer': get({ linkShareId: id }).gives<{ ifInRange: boolean, ifSubmit: 0 | 1 | null, linkId: string }>(),

  'app/personality/getMyHollandList': get().gives<{ personalityTestList: InterestTest[] }>(),
  'app/personality/getMbtiTestInfoById': get({ testId: text }).gives<{ personalityTest: InterestTest }>(),
  'app/personality/delTestRecordAndStartNewTest': post({ id: text, linkId: oneOf(2) }),
  'app/personality/updateAnswerOverFromCareer': post({ id: text }).gives<{ personalityTest: InterestTest }>(),

  'career/careerquestiontest/queryCareerQuestionTestList': get({ ...plan, linkType: oneOf(1, 2, 3) }).gives<{ careerQuestionMyTestList: SubjectTest[] }>(),
  'career/careerquestiontest/queryCareerQuestionOverTestList': get({ ...plan, linkType: oneOf(1, 2, 3) }).gives<{
    careerQuestionOverTestList: SubjectTest[]
  }>(),
  'career/careerquestiontest/queryCareerQuestionOverTestFromGoal':
    get(plan).gives<Record<'majorTestList' | 'industryTestList' | 'jobTestList', SubjectTest[]>>(),
  'career/careerquestiontest/getCareerQuestionById': get({ id }).gives<{ careerQuestionTest: SubjectTest }>(),
  'career/careerquestiontest/addNewMajor': post({ ...plan, ...ownMajor }),
  'career/careerquestiontest/editMajorInfo': post({ id, ...changesOf(ownMajor) }),
  'career/majorinfo/checkMajorByName': get({ majorName: textUpTo(50) }).gives<{ ifMatchMajor: boolean, majorInfo: { id: number } | null }>(),
  'career/careerquestiontest/startAnswer': post({ id, ...plan, linkType: oneOf(1, 2, 3), linkId: id })
    .gives<{
    careerQuestionTest: SubjectTest
    testQuestionList: TestedQuestion[]
    /**
     * If the encyclopedia lacks this subject, some questions are about a similar subject, whose name this is. Otherwise
     * ''.
     */
    stoodInFor: string
  }>(),
  'career/careerquestiontestrecords/chooseThisAnswer': post({ linkId: id, questionId: number, userAnswerId: number }).gives<{ chooseId: number }>(),
  'career/careerquestiontest/updateAnswerIndex': post({ id, answerIndex: optional(number), answerTime: optional(number) }),
  'career/careerquestiontest/updateAnswerOver': post({ id }),

  'career/newjobthreewiki/queryCareerJobLeadListV2': get(plan).gives<{ jobLeadList: (SuitableCareer & { id: number })[] }>(),
  'career/newjobthreelead/generateLeadByCareerId': post(plan),

  'career/majorinfo/queryMajorListByParentId': get({ parentId: id }).gives<{ majorList: { id: number, majorName: string }[] }>(),
  'career/majorinfo/queryMajorListByKeyword': get({ keywords: textUpTo(50) }).gives<{
    majorList: { id: number, majorName: string, level1Name: string, level2Name: string }[]
  }>(),
  'career/careerindustryinfo/queryIndustryMainList': get().gives<{ careerIndustryList: { id: number, industryName: string }[], industryNum: number }>(),
  'career/careerindustryinfo/queryIndustryByKeyword': get(keyword).gives<{
    careerIndustryList: { id: number, industryName: string, level1Name: string, level2Name: string }[]
  }>(),
  'career/majorinfo/getMajorInfoById': get({ majorId: id }).gives<{ majorInfo: MajorInfo }>(),
  'career/careerindustryinfo/queryIndustryIntroByIndustryId': get({ id }).gives<{
    careerIndustry: CareerIndustry
    careerIndustryVideoList: { linkName: string, linkUrl: string }[]
    careerIndustryReportList: { linkName: string }[]
  }>(),
  'career/newjobthreewiki/queryJobWikiByJobId': get({ id }).gives<{
    jobWikiInfo: JobWikiInfo
    jobWikiVideoList: { bookName: string, bookUrl: string }[]
    jobWikiBookList: JobBook[]
    /** Questions about this job from the interview question bank. */
    jobWikiInterviewList: { id: number, question: string }[]
  }>(),

  // This call is only used by clients outside this app.
  'career/careerindustryinfo/getIndustryListAll': get().gives<{ careerIndustryList: IndustryBranch[] }>(),
}
export default careerCalls

declare module '.' {
  interface Calls extends All<typeof careerCalls> {}
}
