import type { CallInput } from '@domain/calls'
import type { Resume, StoredPlan, StoredSubjectTest, SubjectKind, User, UserJobInfo } from '@domain/records'
import type { Provides } from '..'
import type { CareerPlans } from './careerPlans'
import { maxTestsPerKind, questionsPerTest, subjectKinds, subjects } from '@domain/career/subjects'
import { identityTypes } from '@domain/people/identityTypes'
import { hasNotEnded } from '@domain/resumes/studentStatus'
import { Refusal, requireOwn } from '../../refusals'
import { notEmpty } from '../../store'
import { isTestable, subjectNamed, subjectOf } from './library'
import { questionsFor } from './questions'

declare module '..' {
  interface Services { subjectTests: SubjectTests }
}

export const provides: Provides = {
  subjectTests: ({ careerPlans }) => new SubjectTests(careerPlans),
}

type OwnMajor = Omit<CallInput<'career/careerquestiontest/addNewMajor'>, 'careerId'>

const newTest = {
  testStatus: 0,
  answerIndex: 1,
  answerTime: 0,
  answerNum: questionsPerTest,
  answerScore: null,
  schoolName: '',
  educationBackground: '',
  identity: 0,
  graduationDate: '',
  questions: [],
  answers: [],
} satisfies Partial<StoredSubjectTest>

/** Degrees by their codes in resumes, which also have codes for second degrees. A year abroad (7) has none. */
const degreeCodes: Record<string, number | ''> = { '': '', '3': 3, '4': 4, '5': 5, '6': 6, '8': 4, '9': 5 }

const exploredFields = { 1: 'ifMajorExplore', 2: 'ifIndustryExplore', 3: 'ifJobExplore' } as const

/** Tests of ten questions, which show how well a user knows a major, an industry or a job. */
export class SubjectTests {
  constructor(private careers: CareerPlans) {}

  get(id: number, user: User) {
    return requireOwn(this.careers.tests.get(id), user)
  }

  addMajor(plan: StoredPlan, major: OwnMajor) {
    this.checkMajor(major)
    return this.saveMajor(plan, major)
  }

  /** Saves a major that the user has studied. */
  private saveMajor(plan: StoredPlan, major: OwnMajor) {
    const { schoolName, linkName, educationBackground } = major
    const linkId = subjectNamed(subjectKinds.major, linkName)?.id ?? 0
    // Completes an existing record: one that a request with a lost response has created, or one from a resume without
    // major or degree.
    const existing = this.careers.tests.first({
      careerId: plan.key,
      linkType: subjectKinds.major,
      testFrom: 1,
      testStatus: 0,
      schoolName,
      linkName: ['', linkName],
      educationBackground: ['', educationBackground],
    })
    if (existing)
      return this.careers.tests.update(existing.id, { ...major, linkId })
    return this.careers.tests.insert({
      ...newTest,
      ...major,
      userId: plan.userId,
      careerId: plan.key,
      linkType: subjectKinds.major,
      linkId,
      testFrom: 1,
    })
  }

  /**
   * Saves the majors in the resume, so that users needn't type them again. If the resume only names a school, the app
   * asks for major and degree. `enrolled` comes from the user's partner school, and fills gaps of the resume.
   */
  saveMajorsOf(
    { lang, info: [{ education }] }: Resume,
    plan: StoredPlan,
    today: string,
    identityType: UserJobInfo['identityType'] = '',
    enrolled?: { schoolName: string, major: string },
  ) {
    const hasMajor = this.careers.tests.count({ careerId: plan.key, linkType: subjectKinds.major, linkName: notEmpty })
    if (hasMajor || (lang && !enrolled))
      return
    // Removes schools without a major: they were copied from the resume that the user had chosen before.
    this.careers.tests.remove({ careerId: plan.key, linkType: subjectKinds.major, linkName: '' })
    const identity = Number(identityType) as OwnMajor['identity']
    // English resumes have English names, but the plan is in Chinese.
    const majors = (lang ? [] : education).flatMap((school): OwnMajor[] => {
      const { schoolName, specialtyName, endTime = '' } = school
      const isCurrent = hasNotEnded(school, today)
      const linkName = specialtyName || (isCurrent && enrolled && enrolled.schoolName === schoolName ? enrolled.major : '')
      const educationBackground = degreeCodes[school.educationBackground ?? '']
      // An entry with neither a major nor a degree may be about a school that has no majors.
      if (!schoolName || educationBackground === undefined || !(linkName || educationBackground))
        return []
      return [{
        schoolName,
        linkName,
        educationBackground,
        identity: isCurrent ? identity : 0,
        graduationDate: isCurrent ? endTime.slice(0, 7) : '',
      }]
    })
    // The resume of a student may only list earlier schools. Employed users have left their partner school.
    const hasAllSchools = majors.length > 0 && (identity === identityTypes.employed
      || education.some(school => hasNotEnded(school, today) || school.schoolName === enrolled?.schoolName))
    if (enrolled && !hasAllSchools)
      majors.push({ schoolName: enrolled.schoolName, linkName: enrolled.major, educationBackground: '', identity, graduationDate: '' })
    majors.forEach(major => this.saveMajor(plan, major))
  }

  editMajor(test: StoredSubjectTest, major: Partial<OwnMajor>) {
    this.checkMajor({ ...test, ...major })
    if (test.testStatus)
      throw new Refusal('这个专业已经测过，不能再修改')
    const linkId = subjectNamed(subjectKinds.major, major.linkName ?? test.linkName)?.id ?? 0
    // Another major needs other questions.
    this.careers.tests.update(test.id, {
      ...major,
      linkId,
      ...(linkId !== test.linkId && { answers: [], questions: [], answerIndex: 1, answerTime: 0 }),
    })
  }

  private checkMajor({ schoolName, linkName }: OwnMajor) {
    if (!schoolName)
      throw new Refusal('请先输入高校名称')
    if (!linkName)
      throw new Refusal('请先输入专业名称')
  }

  /**
   * Starts or continues a test. For a major that the user has entered, `id` is the id of the record with that major.
   */
  start(plan: StoredPlan, kind: SubjectKind, linkId: number, id = 0) {
    const subject = subjectOf(kind, linkId)
    const { name } = subjects[kind]
    if (!subject || !isTestable(subject))
      throw new Refusal(`请选择具体的${name}`)
    if (plan.status)
      throw new Refusal('生涯规划完成后无法进行认知测试！')
    const finished = this.careers.finished(plan, kind)
    if (finished.some(test => test.linkId === linkId))
      throw new Refusal(`当前${name}已完成认知测试！`)
    if (finished.length >= maxTestsPerKind)
      throw new Refusal(`最多测试 ${maxTestsPerKind} 个不同${name}！`)

    const key = { careerId: plan.key, linkType: kind, linkId, testStatus: 0 } as const
    const existing = this.careers.tests.first({ ...key, ...id && { id } }) ?? this.careers.tests.first(key)
    const create = () =>
      this.careers.tests.insert({ ...newTest, ...key, userId: plan.userId, linkName: subject.name, testFrom: 0 })
    const test = existing ?? create()
    return test.questions.length
      ? test
      : this.careers.tests.update(test.id, {
          questions: questionsFor(subject),
          answers: Array.from({ length: questionsPerTest }, () => 0),
        })
  }

  choose(test: StoredSubjectTest, questionId: number, optionId: number) {
    if (!test.questions[questionId - 1]?.options[optionId - 1])
      throw new Refusal('题目不存在，请返回后重试')
    // Finished tests don't change. If the response was lost, the client doesn't know yet that the test is finished.
    if (test.testStatus)
      return test.answers[questionId - 1]
    this.careers.tests.update(test.id, { answers: test.answers.with(questionId - 1, optionId) })
    return optionId
  }

  /** Saves the current question, and the time spent so far, which never decreases. */
  saveProgress(
    test: StoredSubjectTest,
    { answerIndex = 0, answerTime = 0 }: { answerIndex?: number, answerTime?: number },
  ) {
    const [index, time] = [answerIndex, answerTime].map(Math.trunc)
    if (!test.testStatus) {
      this.careers.tests.updateQuietly(test, {
        ...(index >= 1 && index <= questionsPerTest && { answerIndex: index }),
        answerTime: Math.max(Math.min(time, 1e7), test.answerTime),
      })
    }
  }

  /** Finishes a test. The first finished test of each kind also completes a step of the plan. */
  finish(test: StoredSubjectTest, plan: StoredPlan) {
    if (test.testStatus)
      return
    if (!test.questions.length)
      throw new Refusal('测试还没有开始，请返回后重试', 409)
    const right = test.questions.filter((question, index) => question.right === test.answers[index]).length
    this.careers.tests.update(test.id, { testStatus: 1, answerScore: right * 10 })
    this.careers.change(plan, { [exploredFields[test.linkType]]: 1 })
  }
}
