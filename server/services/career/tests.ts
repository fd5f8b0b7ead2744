import type { Taken } from '@domain/calls'
import type { Resume, StoredPlan, StoredSubjectTest, SubjectKind, User, UserJobInfo } from '@domain/records'
import type { Provides } from '..'
import type { Careers } from './plans'
import { questionsOfATest, subjects, testsOfAKind } from '@domain/career/subjects'
import { goesOn } from '@domain/resumes/besideWork'
import { own, Refusal } from '../../refusals'
import { notEmpty } from '../../store'
import { isTestable, subjectNamed, subjectOf } from './library'
import { questionsFor } from './questions'

declare module '..' {
  interface Services { subjectTests: SubjectTests }
}

export const provides: Provides = {
  subjectTests: ({ careers }) => new SubjectTests(careers),
}

type OwnMajor = Omit<Taken<'career/careerquestiontest/addNewMajor'>, 'careerId'>

const blank = {
  testStatus: 0,
  answerIndex: 1,
  answerTime: 0,
  answerNum: questionsOfATest,
  answerScore: null,
  schoolName: '',
  educationBackground: '',
  identity: 0,
  graduationDate: '',
  questions: [],
  answers: [],
} satisfies Partial<StoredSubjectTest>

/** Resumes tell a second bachelor's from the first. A year abroad is no degree. */
const degreesOfResumes: Record<number, number> = { 3: 3, 4: 4, 5: 5, 6: 6, 8: 4, 9: 5 }

const explored = { 1: 'ifMajorExplore', 2: 'ifIndustryExplore', 3: 'ifJobExplore' } as const

/** Ten questions on a major, an industry or a job, which a plan asks to see how well its user knows them. */
export class SubjectTests {
  constructor(private careers: Careers) {}

  get(id: number, user: User) {
    return own(this.careers.tests.get(id), user)
  }

  addMajor(plan: StoredPlan, major: OwnMajor) {
    this.checkMajor(major)
    return this.noteMajor(plan, major)
  }

  /** Notes a major of the user's own. The tables know it by its name, if at all. */
  private noteMajor(plan: StoredPlan, major: OwnMajor) {
    const { schoolName, linkName, educationBackground } = major
    const linkId = subjectNamed(1, linkName)?.id ?? 0
    // Whoever never heard that it was added may have gone on writing. A school may have had no major yet.
    const known = this.careers.tests.first({
      careerId: plan.key,
      linkType: 1,
      testFrom: 1,
      testStatus: 0,
      schoolName,
      linkName: ['', linkName],
      educationBackground: ['', educationBackground],
    })
    if (known)
      return this.careers.tests.update(known.id, { ...major, linkId })
    return this.careers.tests.insert({
      ...blank,
      ...major,
      userId: plan.userId,
      careerId: plan.key,
      linkType: 1,
      linkId,
      testFrom: 1,
    })
  }

  /**
   * Majors that the resume names needn't be typed again, nor what their owner has said of themselves. Where it names
   * only the school, the rest is asked for.
   */
  noteMajorsOf({ lang, info: [{ education }] }: Resume, plan: StoredPlan, today: string, said: UserJobInfo['identityType'] = '') {
    if (lang || this.careers.tests.count({ careerId: plan.key, linkType: 1, linkName: notEmpty }))
      return
    // Schools of a resume that was chosen before it have gone with that.
    this.careers.tests.remove({ careerId: plan.key, linkType: 1, linkName: '' })
    for (const school of education) {
      const { schoolName, specialtyName, educationBackground, endTime = '' } = school
      const degree = degreesOfResumes[Number(educationBackground)]
      const isOpen = goesOn(school, today)
      if (schoolName && degree) {
        this.noteMajor(plan, {
          schoolName,
          linkName: specialtyName ?? '',
          educationBackground: degree,
          identity: isOpen ? Number(said) as OwnMajor['identity'] : 0,
          graduationDate: isOpen ? endTime.slice(0, 7) : '',
        })
      }
    }
  }

  editMajor(test: StoredSubjectTest, major: Partial<OwnMajor>) {
    this.checkMajor({ ...test, ...major })
    if (test.testStatus)
      throw new Refusal('这个专业已经测过，不能再修改')
    const linkId = subjectNamed(1, major.linkName ?? test.linkName)?.id ?? 0
    // What was answered about another major says nothing of this one.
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

  /** Begins a test, or goes on with one that was left. `id` names a major of the user's own. */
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
    if (finished.length >= testsOfAKind)
      throw new Refusal(`最多测试 ${testsOfAKind} 个不同${name}！`)

    const key = { careerId: plan.key, linkType: kind, linkId, testStatus: 0 } as const
    const known = this.careers.tests.first({ ...key, ...id && { id } }) ?? this.careers.tests.first(key)
    const begin = () =>
      this.careers.tests.insert({ ...blank, ...key, userId: plan.userId, linkName: subject.name, testFrom: 0 })
    const test = known ?? begin()
    return test.questions.length
      ? test
      : this.careers.tests.update(test.id, {
          questions: questionsFor(subject),
          answers: Array.from({ length: questionsOfATest }, () => 0),
        })
  }

  choose(test: StoredSubjectTest, questionId: number, optionId: number) {
    if (!test.questions[questionId - 1]?.options[optionId - 1])
      throw new Refusal('题目不存在，请返回后重试')
    // Whoever never heard that it is finished may answer once more, and then sees the result: what was handed in
    // stands.
    if (test.testStatus)
      return test.answers[questionId - 1]
    this.careers.tests.update(test.id, { answers: test.answers.with(questionId - 1, optionId) })
    return optionId
  }

  /** Notes where the user is, and how long it has taken. The clock doesn't run backwards. */
  note(test: StoredSubjectTest, { answerIndex = 0, answerTime = 0 }: { answerIndex?: number, answerTime?: number }) {
    const [place, time] = [answerIndex, answerTime].map(Math.trunc)
    if (!test.testStatus) {
      this.careers.tests.note(test, {
        ...(place >= 1 && place <= questionsOfATest && { answerIndex: place }),
        answerTime: Math.max(Math.min(time, 1e7), test.answerTime),
      })
    }
  }

  /** Counts what was right; what was left out wasn't. With the first of its kind a step of the plan is done. */
  finish(test: StoredSubjectTest, plan: StoredPlan) {
    if (test.testStatus)
      return
    if (!test.questions.length)
      throw new Refusal('测试还没有开始，请返回后重试', 409)
    const right = test.questions.filter((question, index) => question.right === test.answers[index]).length
    this.careers.tests.update(test.id, { testStatus: 1, answerScore: right * 10 })
    this.careers.change(plan, { [explored[test.linkType]]: 1 })
  }
}
