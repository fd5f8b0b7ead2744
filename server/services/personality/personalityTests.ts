import type { CallInput } from '@domain/calls'
import type { PersonalityTest, Resume, SchoolHomework, SectionEntry, StoredTest, TestKind, TestReport, User, WantedCareer } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { LatestWork } from './chapters'
import { formatDate } from '@domain/dates'
import { workExperiences } from '@domain/people/workExperience'
import hollandQuestions from '@domain/personality/content/hollandQuestions.json'
import mbtiQuestions from '@domain/personality/content/mbtiQuestions.json'
import { interestScores, mbtiType, strongestFirst } from '@domain/personality/scoring'
import { reportStates, reportVersion, testKinds, tests, testStates } from '@domain/personality/tests'
import { isCareerBreak } from '@domain/resumes/careerBreaks'
import { isBelowMajors } from '@domain/resumes/resumeCodes'
import { graduationMonth } from '@domain/resumes/studentStatus'
import { jobCategories, jobs } from '@domain/tables/jobs'
import { Refusal, requireOwn } from '../../refusals'
import { jobMeant } from '../professions/jobsMeant'
import { majorsOf } from '../questions/studies'
import { hasEnded, monthOf } from '../resumes/periods'
import { interestOf, mbtiTypeOf, writeAnalyses } from './report'

declare module '../../store' {
  interface Kinds {
    personalityTest: StoredTest
  }
}

declare module '..' {
  interface Services { personalityTests: PersonalityTests }
}

export const provides: Provides = {
  personalityTests: services => new PersonalityTests(services),
}

/** The questions of both tests with their options. */
const options: Record<TestKind, { question: string, options: string[] }[]> = {
  1: mbtiQuestions.map(({ question, options }) => ({ question, options: options.map(({ text }) => text) })),
  2: hollandQuestions.questions.map(({ question }) => ({
    question,
    options: hollandQuestions.options.map(({ text }) => text),
  })),
}

/** Answers are numbers of options, from 1. Missing ones are ignored. */
export const lettersOf = ({ answers }: Pick<StoredTest, 'answers'>) =>
  mbtiQuestions.flatMap(({ options }, index) => options[answers[index] - 1]?.letter ?? [])
export const interestScoresOf = ({ answers }: Pick<StoredTest, 'answers'>) =>
  interestScores(
    hollandQuestions.questions.map(({ type }, index) => ({
      type,
      score: hollandQuestions.options[answers[index] - 1]?.score ?? 0,
    })),
  )

const resultOf = (test: StoredTest) => test.linkId === testKinds.mbti ? mbtiType(lettersOf(test)) : strongestFirst(interestScoresOf(test)).join('')

/** Whether a school in the resume teaches no majors. Vocational schools are on the same level, but have majors. */
const isWithoutMajor = ({ educationBackground, specialtyName }: SectionEntry) =>
  isBelowMajors(educationBackground) && !specialtyName

const isWithinAYear = (date: string | undefined, today: string) => {
  const months = monthOf(date) - monthOf(today)
  return months >= 0 && months < 12
}

/** The latest job, ignoring internships, volunteering and part-time jobs. */
function latestWork({ info: [{ practice }] }: Pick<Resume, 'info'>, today: string): LatestWork | undefined {
  const now = monthOf(today)
  const work = practice.filter(item => item.jobName && !/实习|见习|兼职|志愿/.test(item.jobName) && !isCareerBreak(item))
  const current = work.find(item => !hasEnded(item, now))
  const latest = current ?? work.toSorted((a, b) => monthOf(b.endTime) - monthOf(a.endTime))[0]
  const earlier = work.filter(item => item !== latest).map(({ jobName }) => jobName!)
  return latest && { place: latest.companyName, role: latest.jobName!, isOver: !current, earlier }
}

/** The MBTI test and the Holland test with their reports. */
export class PersonalityTests {
  readonly records: Records<StoredTest>

  constructor(private services: Pick<Services, 'aiTasks' | 'resumes' | 'store'>) {
    const { store, aiTasks } = services
    this.records = store.records('personalityTest')
    aiTasks.offers('personalityReport', {
      name: '测评报告',
      write: writeAnalyses,
      keep: (id, analyses) => this.records.update(id, { analyses }),
    })
  }

  /** One of the user's tests, by the id that the client generated. */
  get(key: string, user: User) {
    return requireOwn(this.records.first({ key }), user)
  }

  shown = ({
    id,
    key,
    linkId,
    answerIndex,
    answerTime,
    largeModelId,
    status,
    gmtModify,
    result,
    jobName,
  }: StoredTest): PersonalityTest => ({
    id: key,
    linkId,
    answerIndex,
    answerTime,
    largeModelId,
    status,
    gmtModify,
    jobName,
    goodsId: id,
    testResult: status === testStates.unlocked ? this.resultText(linkId, result) : '',
  })

  /** Creates a test, or returns the existing one if the client retries. */
  start(user: User, key: string, linkId: TestKind, homework?: SchoolHomework) {
    if (!/^[\w-]{8,64}$/.test(key))
      throw new Refusal('测评不存在，请返回后重试')
    const existing = this.records.first({ key })
    if (existing)
      return requireOwn(existing, user)
    return this.records.insert({
      userId: user.id,
      key,
      linkId,
      linkShareId: homework?.id ?? 0,
      answerIndex: null,
      answerTime: null,
      answers: [],
      largeModelId: 1,
      status: testStates.unfinished,
      result: '',
      industryId: 0,
      industryName: '',
      jobId: 0,
      jobTwoId: 0,
      jobName: '',
      workYear: '',
      cvId: 0,
    })
  }

  questions({ linkId, answers }: StoredTest) {
    return options[linkId].map(({ question, options }, index) => ({
      id: index + 1,
      question,
      mbtiOptionList: options.map((text, option) => ({
        id: option + 1,
        text,
        chooseId: answers[index] === option + 1 ? option + 1 : 0,
      })),
    }))
  }

  choose(test: StoredTest, questionId: number, optionId: number) {
    this.checkOpen(test)
    const question = options[test.linkId][questionId - 1]
    if (!question?.options[optionId - 1])
      throw new Refusal('题目不存在，请返回后重试')
    const answers = Array.from({ length: options[test.linkId].length }, (_, index) => test.answers[index] ?? 0)
    answers[questionId - 1] = optionId
    this.records.update(test.id, { answers })
    return optionId
  }

  /** Saves the current question, and the time spent so far, which never decreases. */
  saveProgress(test: StoredTest, { answerIndex = 0, answerTime = -1 }: { answerIndex?: number, answerTime?: number }) {
    const [index, time] = [answerIndex, answerTime].map(Math.trunc)
    this.records.updateQuietly(test, {
      ...(index >= 1 && index <= tests[test.linkId].questions && { answerIndex: index }),
      ...(time >= 0 && time < 1e7 && { answerTime: Math.max(time, test.answerTime ?? 0) }),
    })
  }

  /** Submits the answers with the career that the user wants, and starts to write the report. */
  submit(test: StoredTest, user: User, body: Omit<CallInput<'app/personality/submitAndUpdateAnswerStatus'>, 'id'>) {
    this.checkOpen(test)
    const unanswered = options[test.linkId].findIndex((_, index) => !test.answers[index])
    if (unanswered >= 0)
      throw new Refusal(`第${unanswered + 1}题还没有作答`, 409)
    const chosen = jobs.find(({ id }) => id === body.jobId)
    const job = chosen ?? jobMeant(body.jobName)
    const wantedCareer: WantedCareer = {
      industryId: body.industryId,
      industryName: body.industryName,
      jobId: job?.id ?? 0,
      jobTwoId: job
        ? jobCategories
          .flatMap(({ jobTwoList }) => jobTwoList)
          .find(({ newJobThreeList }) => newJobThreeList.includes(job))!
          .id
        : 0,
      jobName: chosen?.nameThree ?? body.jobName,
      workYear: workExperiences.includes(body.workYear) ? body.workYear : '',
      cvId: this.services.resumes.findOwned(body.cvId, user)?.id ?? 0,
    }
    const submitted = this.records.update(test.id, {
      ...wantedCareer,
      largeModelId: reportVersion(body.largeModelId).id,
      status: testStates.submitted,
      result: resultOf(test),
    })
    this.writeReport(submitted, user)
  }

  /** Starts to write the report, unless it exists. */
  writeReport(test: StoredTest, user: User) {
    if (test.status) {
      this.services.aiTasks.start('personalityReport', test.id, user, {
        ...test,
        ...(test.linkId === testKinds.holland && { scores: interestScoresOf(test) }),
        resume: this.resumeOf(test),
      })
    }
  }

  /** Facts from the chosen resume; `undefined` if it was deleted. */
  private resumeOf({ cvId }: StoredTest) {
    const record = this.services.resumes.records.get(cvId)
    if (!record?.delFlag)
      return undefined
    const resume = this.services.resumes.withoutSamples(record)
    const { education } = resume.info[0]
    const today = formatDate(this.services.store.now())
    return {
      isPupil: education.length > 0 && education.every(isWithoutMajor),
      isLastYear: education.some(({ endTime }) => isWithinAYear(graduationMonth(endTime), today)),
      majors: majorsOf(education),
      work: latestWork(resume, today),
    }
  }

  unlock({ id }: { id: number }) {
    this.records.update(id, { status: testStates.unlocked })
  }

  /** Locks the report after a refund. */
  lock({ id }: { id: number }) {
    if (this.records.get(id))
      this.records.update(id, { status: testStates.submitted })
  }

  /** One of the user's tests. Throws if its report isn't unlocked. */
  getUnlocked(key: string, user: User) {
    const test = this.get(key, user)
    if (test.status !== testStates.unlocked)
      throw new Refusal('报告尚未解锁', 403)
    return test
  }

  /** The report as sent to its owner. If it is missing, this starts to write it. */
  report(test: StoredTest, user: User): TestReport {
    const { id, industryId, industryName, jobId, jobTwoId, jobName, workYear, cvId, analyses } = test
    const state = this.services.aiTasks.state('personalityReport', id)
    if (state === 'none' || state === 'failed')
      this.writeReport(test, user)
    const isDone = state === 'ready' && !!analyses
    const scores = test.linkId === testKinds.holland ? interestScoresOf(test) : undefined
    return {
      status: isDone ? reportStates.done : reportStates.beingWritten,
      industryId,
      industryName,
      jobId,
      jobTwoId,
      jobName,
      workYear,
      cvId,
      ...(isDone && {
        feasibility: analyses.feasibility,
        careerPlan: analyses.careerPlan,
        development: analyses.development,
        chapters: analyses.chapters,
      }),
      // The fields for the six interests are named after MBTI letters.
      ...(scores && { enum: scores.R, inum: scores.I, snum: scores.A, nnum: scores.S, tnum: scores.E, fnum: scores.C }),
      ...(scores && {
        characterA: test.result[0],
        characterB: test.result[1],
        characterC: test.result[2],
        characterD: test.result[3],
      }),
    }
  }

  /** How many users have finished a kind of test. */
  countUsers(linkId: TestKind) {
    return this.records.countDistinct({ linkId, status: [testStates.submitted, testStates.unlocked] }, 'userId')
  }

  private resultText(linkId: TestKind, result: string) {
    if (linkId === testKinds.mbti) {
      const { characterName, title } = mbtiTypeOf(result)
      return `${result} ${characterName}·${title}`
    }
    return `${interestOf(result[0]).name}·${interestOf(result[0]).title}`
  }

  checkOpen({ status }: StoredTest) {
    if (status)
      throw new Refusal('测评已经提交，不能再修改', 410)
  }
}
