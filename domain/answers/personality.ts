/*
 * Gives the reply shape of the calls for personality tests, from the questions and chosen answers
 * to the reports, with what unlocks them and what they suggest. There are two kinds of test, and
 * their reports reuse field names for different types, so code for one doesn't fit the other.
 * `Answers` extends the main interface here, which makes these paths part of the common list.
 */
import type { Means } from '../making'
import type { CampusRecruitment, JobInfo, PartnerSchool, PersonalityTest, Suggested, TestKind, TestQuestion, TestReport, TutorInfo } from '../records'

/** A type as its report tells of it. */
export interface MbtiDescription {
  personalityType: string
  characterName: string
  title: string
  summary: string
  /** How many have the type, in percent: of all, of men, of women. */
  portalPercentage: number
  /**
   * Counted among men alone, as the next is among women alone, so the two don't add up to the
   * share of all: 10 and 20, with as many men as women, make 15.
   */
  malePercentage: number
  femalePercentage: number
  /** Joined by "，". */
  celebExperts: string
  celebNote: string
  loveMatchF: string
  loveMatchM: string
  love: string
  /**
   * Separate entries, unlike `celebExperts`, so no text has to be split to show them.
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
 * Describes one interest type. A report holds several of these, whereas it has a single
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

/** Of a pair of letters the chosen one first. */
export interface LetterShare { letter: string, name: string, text: string, count: number, other: string, otherName: string, otherCount: number }

/**
 * Both tests deliver their questions in this shape, under `mbtiQuestionList` even for the SDS
 * test.
 */
interface Questions { personalityTest: PersonalityTest, mbtiQuestionList: TestQuestion[] }

/**
 * `ifSubmit` has a third value, null, which a plain truth test would merge with 0. `linkId` is a
 * `TestKind` in `getSchoolInfoByLinkShareId` but any string in
 * `checkWithinTheRangeFromPersonality`, so one can't be passed on as the other without a check.
 */
export interface PersonalityAnswers {
  'personality/personalitymbtiinfo/getPersonalityTestList': { mbtiTestNum: number, sdsTestNum: number }
  'personality/personalitymbtiinfo/getPersonalityMbtiInfoByTestType': { testNum: number }
  'school/schpersonalitylink/getSchoolInfoByLinkShareId': { schoolInfo: Pick<PartnerSchool, 'schoolName' | 'schoolAbbr'> & { schoolId: number }, linkId: TestKind }
  'app/sch/checkWithinTheRangeFromPersonality': { ifInRange: boolean, ifSubmit: 0 | 1 | null, linkId: string }
  'app/sch/bindSchStudentInfo': void
  'app/personality/checkIfUnfinishedOrNoPay': { unfinishedTest: PersonalityTest | null, noPayNum: number }
  'app/personality/startNewTest': void
  'app/personality/delTestRecord': void
  'app/personality/getPersonalityMbtiQuestionInfo': Questions
  'app/personality/getPersonalitySDSQuestionInfo': Questions
  'app/personality/chooseThisAnswer': { chooseId: number }
  'app/personality/updateAnswerIndex': void
  'app/personality/submitAndUpdateAnswerStatus': void
  'app/personality/generateMbtiReport': void
  'app/personality/generateSDSReport': void
  'app/personality/personalityTestInfo/:id': { personalityTest: PersonalityTest }
  'app/user/getUserHomepageAndPersonalityNumV2': Means
  'app/personality/unlockReportBySchoolEquity': void
  'app/personality/unlockReportByEquity': void
  'app/personality/unlockPersonalityForFreeByMember': void
  'app/personality/queryTestList': { personalityTestList: PersonalityTest[] }
  'app/personality/getMbtiReportInfo': {
    personalityTest: PersonalityTest
    personalityMbtiInfo: MbtiDescription
    mbtiCharactersList: LetterShare[]
    personalityTestMbti: TestReport
    personalityMbtiJobList: Suggested[]
    personalityMbtiAiJobList: Suggested[]
  }
  'app/personality/getSDSReportInfo': {
    personalityTest: PersonalityTest
    /**
     * Just the type's code here; the descriptions are in the list below it.
     */
    personalityMbtiInfo: { personalityType: string }
    /**
     * Whole descriptions, where the MBTI report has `LetterShare` items under this name.
     */
    mbtiCharactersList: InterestDescription[]
    personalityTestMbti: TestReport
    personalityMbtiJob: { jobDesc: string, title: string, text: string }
    personalityMbtiJobList: Suggested[]
    personalityMbtiAiJobList: Suggested[]
    /**
     * `getMbtiReportInfo` has no such list; for that test the majors come from `getMbtiTestInfo`.
     */
    personalityMbtiAiMajorList: Suggested[]
  }
  'app/personality/getMbtiTestInfo': { personalityTestMbti: TestReport, personalityMbtiAiJobList: Suggested[], personalityMbtiAiMajorList: Suggested[] }
  'app/personality/getPersonalityTestPoster/:id': { personalityTest: PersonalityTest }
  'recruitment/companyjobs/queryRecommendJobListFromMbtiReport': { jobInfoList: JobInfo[] }
  'recruitment/campusrecruitment/queryRecommendCampusFromMbtiReport': { campusRecruitmentList: CampusRecruitment[] }
  'tutor/tutorinfo/v2/getPersonalityTutorList': { list: TutorInfo[] }
}
