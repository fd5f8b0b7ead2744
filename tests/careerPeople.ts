/*
 * Turns a short description of a person into stored records: a resume, a finished test of
 * interests, three finished subject tests, and the career plan that ties them together.
 * createPlanFor works through the services in a fixed order, since the plan must exist before the
 * subject tests look it up, and the goals need the finished tests. sourceOf expands the tuples of
 * a Person into the form of a resume, while answersFor works backwards from the wanted scores to
 * answers. The people at the end are checked against Person, and can be passed in as they are.
 */
import type { Interest } from '@domain/personality/scoring'
import type { SubjectKind, User } from '@domain/records'
import type { Services } from '@server/services'
import type { Source } from '@server/services/resumes/resumes'
import { formatDate } from '@domain/dates'
import hollandQuestions from '@domain/personality/content/hollandQuestions.json'
import { emptySource } from '@server/services/resumes/resumes'
import { takeSubjectTest } from './careerPlans'

/** A user with a resume, interests and career goals. */
export interface Person {
  basic: Source['basic']
  education: [school: string, major: string, degree: number, start: string, end: string][]
  /**
   * An empty end means that the person still works there. Each of the lines becomes one bullet
   * point of the description.
   */
  work?: [place: string, role: string, start: string, end: string, lines: string[]][]
  projects?: [name: string, role: string, start: string, end: string, lines: string[]][]
  activities?: [name: string, role: string, start: string, end: string, lines: string[]][]
  certificates?: string[]
  skills?: string[]
  hobbies?: string[]
  /** The entries of the section 其他. */
  others?: string[]
  /**
   * Stored as the ranking of the resume, and copied from there into the plan as cvSc.
   */
  resumeScore: number
  /**
   * The wanted scores in percent, where 100 means four points on every question about that
   * interest.
   */
  interests: Record<Interest, number>
  /** The goals, each with the number of correct answers (out of ten) in the test about it. */
  goals: [major: [string, number], industry: [string, number], job: [string, number]]
  /** 1 a student, 2 an employee. */
  identity?: 1 | 2
  /**
   * With a reason the plan gets ifSkipSupp 1, and without one -1. An effort alone doesn't change
   * that.
   */
  reason?: string
  effort?: string
}

/**
 * The lines are inserted as HTML without escaping, so a "<" in one of them would be read as
 * markup.
 */
const list = (lines: string[]) => `<ul>${lines.map(line => `<li>${line}</li>`).join('')}</ul>`
/**
 * An empty end sets ifNow: '2021-08' with '' gives 1, while '2026-07' with '2026-08' gives 0. The
 * constants keep the literal types 0 and 1, which would otherwise widen to number.
 */
const period = (startTime: string, endTime: string) => ({
  startTime,
  endTime,
  ifNow: endTime ? (0 as const) : (1 as const),
})

/**
 * Lists that a person doesn't have default to empty ones, so their sections exist but have no
 * entries. The whole of info is replaced, so a section must be named below to be in the resume.
 */
function sourceOf({
  basic,
  education,
  work = [],
  projects = [],
  activities = [],
  certificates = [],
  skills = [],
  hobbies = [],
  others = [],
}: Person): Source {
  // The empty resume provides the order of the sections and the groups of skills. In the order,
  // only the custom row changes, and only if there are others. The groups are filled by position:
  // skills first, then certificates, then hobbies, and any further group stays empty.
  const source = emptySource(0)
  return {
    ...source,
    basic,
    sort: source.sort.map(row => row.resumeModule === 'custom' && others.length ? { ...row, customModuleName: '其他', delFlag: 1 } : row),
    info: {
      custom: others.map(description => ({ description })),
      education: education.map(([schoolName, specialtyName, educationBackground, start, end]) => ({
        schoolName,
        specialtyName,
        educationBackground,
        ...period(start, end),
      })),
      practice: work.map(([companyName, jobName, start, end, lines]) => ({
        companyName,
        jobName,
        ...period(start, end),
        jobDescription: list(lines),
      })),
      project: projects.map(([projectName, roleInProject, start, end, lines]) => ({
        projectName,
        roleInProject,
        ...period(start, end),
        projectDescription: list(lines),
      })),
      schoolyard: activities.map(([activityName, roleInActivity, start, end, lines]) => ({
        activityName,
        roleInActivity,
        ...period(start, end),
        activityDescription: list(lines),
      })),
      skillOrCert: source.info.skillOrCert!.map((group, index) => ({
        ...group,
        customName: index ? group.customName : '技能证书',
        skillorcertInfoEntityList: ([skills, certificates, hobbies][index] ?? []).map(name => ({ name, describe: '' })) as any,
      })),
    },
  }
}

/** Answers to the test of interests that result in these scores, as precisely as possible. */
function answersFor(interests: Record<Interest, number>) {
  /** The points that the answers so far give to each interest. */
  const total: Record<string, number> = {}
  // Hands out the points greedily: each question takes as many as its interest still lacks, up to
  // 4. If an interest had 10 questions and a wanted score of 84, the target would be 33.6, rounded
  // to 34 points: eight questions with 4, one with 2, and the last with 0.
  return hollandQuestions.questions.map(({ type }) => {
    // Counted for each type, so the interests needn't have equally many questions.
    const count = hollandQuestions.questions.filter(question => question.type === type).length
    const missing = Math.round(interests[type as Interest] / 100 * 4 * count) - (total[type] ?? 0)
    // No question gives more than is missing, so with scores from 0 up the lower limit is reached
    // but never needed to correct an excess.
    const points = Math.max(0, Math.min(4, missing))
    total[type] = (total[type] ?? 0) + points
    // Answers are option numbers that start at 1. This needs an option for each whole score from 0
    // to 4, because a score that isn't found would give the answer 0.
    return hollandQuestions.options.findIndex(({ score }) => score === points) + 1
  })
}

/** Creates a career plan for this person in which all steps are completed. Its report isn't unlocked yet. */
export function createPlanFor(services: Services, user: User, person: Person, key = `plan-of-${user.id}-person`) {
  const { careerPlans, personalityTests, resumes, subjectTests, users } = services
  const resume = resumes.create(user, sourceOf(person), { resumeName: '我的简历', ranking: person.resumeScore })
  const test = personalityTests.start(user, `interests-${key}`, 2)
  // The answers are stored first, and the updated record is then submitted. It names no resume, as
  // the plan itself is linked to the resume at the end.
  personalityTests.submit(personalityTests.records.update(test.id, { answers: answersFor(person.interests) }), user, {
    industryId: 0,
    industryName: '',
    jobId: 0,
    jobName: '',
    workYear: '',
    cvId: 0,
    largeModelId: undefined,
  })
  const { identity: identityType } = person
  // Without an identity the user's job info stays untouched, and saveMajorsOf gets undefined.
  if (identityType)
    users.changeJobInfo(user, { identityType })
  const today = formatDate(services.now())
  // The plan is started here, within the arguments. This must come before the subject tests, which
  // fetch it by the same key.
  subjectTests.saveMajorsOf(resumes.whole(resume), careerPlans.start(user, key), today, identityType)
  // The position of a goal decides its kind: 1 for the major, 2 for the industry, 3 for the job.
  // The names must exist in the library. takeSubjectTest returns only an id, which is exchanged
  // here for the finished test.
  const [major, industry, job] = person.goals.map(([name, right], index) =>
    careerPlans.tests.get(takeSubjectTest(services, key, user, (index + 1) as SubjectKind, name, right))!,
  )
  // Fetches the plan again by its key, so that it is read after the tests are finished. The other
  // fields are then set on the plan that setGoals returns.
  return careerPlans.change(careerPlans.setGoals(careerPlans.get(key, user), { major, industry, job }), {
    cvId: resume.id,
    cvSc: resume.ranking,
    personalityId: test.key,
    personalityResult: 'S',
    ifSkipSupp: person.reason ? 1 : -1,
    suppReason: person.reason ?? '',
    suppEffort: person.effort ?? '',
  })
}

/** Three people whose reports an adviser has written by hand, and one who already has the job that she aims for. */
export const people = {
  nursingStudent: {
    basic: { name: '林晓禾', targetCityName: '合肥', minSalary: '6K', maxSalary: '8K' },
    education: [['临江医学院', '护理学', 4, '2024-09', '2028-07']],
    work: [['青石桥社区卫生服务中心', '护理见习生', '2026-07', '2026-08', ['给来访居民测血压312人次，发现9人明显偏高，当场请医生复测', '整理慢病档案86份，补上漏填的过敏史']]],
    projects: [['老人用药提醒卡', '组长', '2025-10', '2026-05', ['走访21位独居老人，把说明书改成大字提醒卡，三个月后回访，漏服的人从8位减到3位']]],
    activities: [['校红十字会', '志愿者', '2024-10', '2026-06', ['在医院门诊大厅导诊40小时，带老人挂号、取药']]],
    certificates: ['救护员证', '大学英语四级'],
    skills: ['生命体征测量', '心肺复苏', '无菌操作（模型上练过）'],
    resumeScore: 82,
    interests: { S: 84, C: 68, R: 55, I: 50, E: 48, A: 42 },
    goals: [['护理学', 8], ['医院与诊所', 7], ['护士', 7]],
    reason: '奶奶住院时，有位护士换药前总先把手捂热，我想做那样的人。可是我很怕夜班，熬一晚要缓三天',
    effort: '暑假每天记睡眠，连续六周十一点前睡，心慌的次数少了',
  },
  historian: {
    basic: { name: '周予安', targetCityName: '成都', minSalary: '10K', maxSalary: '12K' },
    education: [['云溪大学', '历史学', 4, '2023-09', '2027-06']],
    work: [['云溪区档案馆', '数字化实习生', '2026-03', '2026-05', ['核对扫描档案1.2万页，找出错录和漏页430处，写成一页常见错误清单交给外包公司']]],
    projects: [
      ['校园二手书小程序', '测试', '2026-04', '2026-06', ['替同学的小程序写了58条测试用例，提交缺陷37个，其中2个会让订单重复付款']],
      ['县志人名索引', '负责人', '2025-09', '2026-01', ['和两位同学整理三部县志里的2600个人名，统一异体字，做成可以检索的表']],
    ],
    certificates: ['大学英语六级', '计算机二级'],
    skills: ['表格（查找、透视）', 'SQL基础查询'],
    resumeScore: 74,
    interests: { I: 78, C: 72, A: 60, S: 50, R: 45, E: 36 },
    goals: [['历史学', 9], ['企业软件', 6], ['软件测试工程师', 6]],
    reason: '核对档案时，别人嫌烦，我找到一处错页会高兴半天。不过我没学过编程，怕比不过计算机专业的人',
    effort: '跟着公开课学了六周SQL，做完40道查询题',
  },
  clerk: {
    basic: { name: '陈立秋', targetCityName: '佛山', minSalary: '6K', maxSalary: '8K' },
    education: [['南溪中等职业学校', '物流服务与管理', 1, '2018-09', '2021-06']],
    work: [['顺禾货运', '物流文员', '2021-08', '', ['每月和26家承运商对账约900票，去年查出多收运费4.3万元，全部退回', '用表格函数做运费核对表，对账从四天缩短到一天半', '催收和登记发票，每月约120张，交给财务入账']]],
    skills: ['表格（查找、透视、条件求和）', '运输管理系统', '认得常见的原始凭证'],
    resumeScore: 68,
    interests: { C: 86, E: 60, S: 52, R: 50, I: 48, A: 30 },
    goals: [['会计学', 7], ['会计与审计', 6], ['会计', 8]],
    reason: '每次把运费对平，说得清差的钱是谁的，我就很踏实。担心的是没有大专文凭，投出去没人看',
    effort: '早上六点半起来学四十分钟初级会计实务，学到第五章',
  },
  nurse: {
    basic: { name: '何玉兰', targetCityName: '南昌', minSalary: '7K', maxSalary: '9K' },
    education: [['赣水卫生职业学院', '护理', 3, '2013-09', '2016-06']],
    work: [['赣水市第二医院', '心内科护士', '2016-08', '', ['负责12张床位的输液、给药和查对，三年没有发错过药', '带过7位实习护士，把交接班要说的事写成一张单子，漏交的从每周4次减到1次']]],
    certificates: ['护士执业资格证', '护师'],
    resumeScore: 77,
    interests: { S: 80, C: 74, R: 60, I: 52, E: 40, A: 35 },
    goals: [['护理学', 10], ['医院与诊所', 9], ['护士', 9]],
    identity: 2,
    reason: '带新人时，看她第一次扎针不抖了，我比自己扎上还高兴',
    effort: '每周三晚上看一小时心电图，认得出八种要马上叫医生的',
  },
} satisfies Record<string, Person>
