/*
 * Describes the requests behind the MBTI and SDS personality tests, from starting a test to
 * unlocking and reading its report. One table maps paths to the checks for the sent fields and to
 * the type of the reply. The id that the client sends to `startNewTest` ties the steps together:
 * later calls repeat it as `id` or `testId` to load questions, save progress, submit the wanted
 * career and generate or read the report. The reply types exist only while compiling, so they
 * can't catch a reply of another shape.
 */
import type { All } from '.'
import type { PaymentOptions } from '../aiPayment'
import type {
  CampusRecruitment,
  JobInfo,
  ListedTutor,
  PartnerSchool,
  PersonalityTest,
  SchoolHomework,
  SuitableCareer,
  TestQuestion,
  TestReport,
} from '../records'

import { get, id, number, oneOf, optional, post, text, textUpTo } from '.'

/** One of the sixteen MBTI types, as reports describe it. */
export interface MbtiDescription {
  personalityType: string
  characterName: string
  title: string
  summary: string
  /** How common the type is among all people, in percent. */
  portalPercentage: number
  /** How common the type is among men, in percent. */
  malePercentage: number
  /** How common the type is among women, in percent. */
  femalePercentage: number
  /** Celebrities' names, joined by "，". */
  celebExperts: string
  celebNote: string
  loveMatchF: string
  loveMatchM: string
  love: string
  /**
   * Arrives as an array, like `weaknesses` and `majors`, while `celebExperts` is one string that
   * has to be split at "，" first.
   */
  strengths: string[]
  weaknesses: string[]
  work: string
  communication: string
  study: string
  stress: string
  colleagues: string
  majors: string[]
  closing: string
}

/**
 * One interest type in an SDS report. The reply carries an array of these, so the texts for a
 * result are spread over several entries instead of standing in one object as in
 * `MbtiDescription`.
 */
export interface InterestDescription {
  id: string
  name: string
  title: string
  summary: string
  likes: string[]
  strengths: string[]
  weaknesses: string[]
  environment: string
  people: string
  study: string
  closing: string
}

/** A pair of MBTI letters, such as E and I. `letter` is the one chosen more often. */
export interface LetterShare {
  letter: string
  name: string
  text: string
  count: number
  other: string
  otherName: string
  otherCount: number
}

/**
 * Both question calls reply with this shape, so the questions of an SDS test are found under
 * `mbtiQuestionList` too.
 */
interface TestWithQuestions { personalityTest: PersonalityTest, mbtiQuestionList: TestQuestion[] }
/**
 * Accepts the two kinds of test. It guards `linkId` only where that field means the kind;
 * `chooseThisAnswer` and the unlock calls check a `linkId` as text, so this check must not be
 * reused there.
 */
const kind = oneOf(1, 2)

/** The id that the client generated for the test. */
const test = { id: text }

/** The career that the user wants. The report refers to it. */
const wantedCareer = {
  industryId: id,
  industryName: textUpTo(50),
  jobId: id,
  jobName: textUpTo(50),
  workYear: text,
  cvId: id,
  largeModelId: optional(number),
}

const personalityCalls = {
  'personality/personalitymbtiinfo/getPersonalityTestList': get().gives<{ mbtiTestNum: number, sdsTestNum: number }>(),
  'personality/personalitymbtiinfo/getPersonalityMbtiInfoByTestType': get({ linkId: kind }).gives<{ testNum: number }>(),
  'school/schpersonalitylink/getSchoolInfoByLinkShareId': get({ linkShareId: id }).gives<{
    schoolInfo: Pick<PartnerSchool, 'schoolName' | 'schoolAbbr'> & { schoolId: number }
    /**
     * Taken from `SchoolHomework`, so a change of the type there reaches this reply as well.
     */
    linkId: SchoolHomework['linkId']
  }>(),
  'app/sch/checkWithinTheRangeFromPersonality': get({ linkShareId: id }).gives<{ ifInRange: boolean, ifSubmit: 0 | 1 | null, linkId: string }>(),
  'app/sch/bindSchStudentInfo': post({ schoolId: id, studentId: textUpTo(30), userName: textUpTo(50) }),
  'app/personality/checkIfUnfinishedOrNoPay': get({ linkId: kind }).gives<{ unfinishedTest: PersonalityTest | null, noPayNum: number }>(),
  'app/personality/startNewTest': post({ id: text, linkId: kind, linkShareId: optional(number) }).gives<{ id: string }>(),
  'app/personality/delTestRecord': post(test),
  'app/personality/getPersonalityMbtiQuestionInfo': get({ testId: text }).gives<TestWithQuestions>(),
  'app/personality/getPersonalitySDSQuestionInfo': get({ testId: text }).gives<TestWithQuestions>(),
  'app/personality/chooseThisAnswer': post({ linkId: text, questionId: number, userAnswerId: number }).gives<{ chooseId: number }>(),
  'app/personality/updateAnswerIndex': post({ ...test, answerIndex: optional(number), answerTime: optional(number) }),
  'app/personality/submitAndUpdateAnswerStatus': post({ ...test, ...wantedCareer }),
  'app/personality/generateMbtiReport': post(test),
  'app/personality/generateSDSReport': post(test),
  'app/personality/personalityTestInfo/:id': get().gives<{ personalityTest: PersonalityTest }>(),
  'app/user/getUserHomepageAndPersonalityNumV2': get().gives<PaymentOptions>(),
  'app/personality/unlockReportBySchoolEquity': post({ linkId: text }),
  'app/personality/unlockReportByEquity': post({ linkId: text, payLinkId: id }),
  'app/personality/unlockPersonalityForFreeByMember': post(test),
  'app/personality/queryTestList': get().gives<{ personalityTestList: PersonalityTest[] }>(),
  'app/personality/getMbtiReportInfo': get({ testId: text }).gives<{
    personalityTest: PersonalityTest
    personalityMbtiInfo: MbtiDescription
    mbtiCharactersList: LetterShare[]
    personalityTestMbti: TestReport
    personalityMbtiJobList: SuitableCareer[]
    personalityMbtiAiJobList: SuitableCareer[]
  }>(),
  'app/personality/getSDSReportInfo': get({ testId: text }).gives<{
    personalityTest: PersonalityTest
    /**
     * Only two fields here, unlike the full `MbtiDescription` of the MBTI report. Title and
     * summary come from the entries of `mbtiCharactersList`.
     */
    personalityMbtiInfo: { personalityType: string, characterName: string }
    /**
     * Same field name as in the MBTI report but another type: there it holds `LetterShare`
     * entries. Code shared by both reports must know the kind of test before it reads them.
     */
    mbtiCharactersList: InterestDescription[]
    personalityTestMbti: TestReport
    personalityMbtiJob: { jobDesc: string, title: string, text: string }
    personalityMbtiJobList: SuitableCareer[]
    personalityMbtiAiJobList: SuitableCareer[]
    personalityMbtiAiMajorList: SuitableCareer[]
  }>(),
  'app/personality/getMbtiTestInfo': get({ testId: text }).gives<{
    personalityTestMbti: TestReport
    personalityMbtiAiJobList: SuitableCareer[]
    /**
     * `getMbtiReportInfo` has no list of majors, so a page that shows them for an MBTI test needs
     * this call as well.
     */
    personalityMbtiAiMajorList: SuitableCareer[]
  }>(),
  'app/personality/getPersonalityTestPoster/:id': get().gives<{ personalityTest: PersonalityTest }>(),
  'recruitment/companyjobs/queryRecommendJobListFromMbtiReport': get({
    jobTwoId: optional(id),
    jobName: textUpTo(50),
  }).gives<{ jobInfoList: (Omit<JobInfo, 'keywords'> & { keywords: string[] })[] }>(),
  'recruitment/campusrecruitment/queryRecommendCampusFromMbtiReport': get({
    industryId: id,
    jobName: textUpTo(50),
  }).gives<{ campusRecruitmentList: CampusRecruitment[] }>(),
  'tutor/tutorinfo/v2/getPersonalityTutorList': get({ jobName: textUpTo(50) }).gives<{ list: ListedTutor[] }>(),
}
export default personalityCalls

/**
 * Merges the table into the `Calls` interface of the index module. The types are derived with
 * `typeof`, so a new entry above needs no second declaration here.
 */
declare module '.' {
  interface Calls extends All<typeof personalityCalls> {}
}
