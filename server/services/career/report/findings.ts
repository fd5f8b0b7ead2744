import type { Interest } from '@domain/personality/scoring'
import type { Job } from '@domain/tables/jobs'
import type { Experience, ReportFacts } from './facts'
import type { Plan } from './rules'
import { interests, isFlat, ranked } from '@domain/personality/scoring'
import { jobs } from '@domain/tables/jobs'
import { lettersOfJob } from '../library'
import { activitiesFor, isHelping, isTraining, jobOf, monthsOf, projectsFor, skillsFor, tellsOf, workFor } from './experience'
import { levels } from './facts'
import { callings, degreeFor, examOf, isEnoughFor, planFor } from './rules'
import { hasLearned, studiesFor } from './studies'

/** Where somebody stands: at school or at work, and how long until they graduate. */
function standingOf({ today, schooling, isStudent, ...facts }: ReportFacts) {
  const graduation = [facts.graduation, ...schooling.map(({ end }) => end)]
    .filter(date => date >= today.slice(0, 7))
    .sort()[0] ?? ''
  const degree = levels.findLast(level => schooling.some(one => one.level === level)) ?? ''
  return {
    isStudent,
    /** Still on the way to an exam for universities; whoever learns a trade at school has a major. */
    isPupil: isStudent && ['初中', '高中'].includes(degree) && schooling.every(({ major }) => !major),
    graduation,
    monthsLeft: graduation ? monthsOf({ start: today, end: graduation }, today) - 1 : 0,
    degree,
  }
}

/** What the job takes of certificates, and what somebody has of them. */
function certificatesFor(job: Job, plan: Plan, { certificates, skills }: ReportFacts, degree: string) {
  const required = plan.required.find(({ jobs }) => jobs.includes(job.nameThree))
  // Some name theirs among their skills: "高级电工", but not "焊接".
  const papers = skills.filter(text => /[证级师考甲乙]|资格|执照|教资|^[A-Z]{3}/.test(text))
  // "注会过了4门" isn't there yet.
  const whole = certificates.concat(papers).filter(text => !/过了?.{0,3}[门科]|还差|在考|备考/.test(text))
  // Who may teach the smallest may not teach at a school yet.
  const isShort = (text: string, certificate: string) => certificate === '中小学教师资格证' && text.includes('幼')
  /** A certificate in the words of the resume: 人力资源管理师 counts like another one, and isn't called by its name. */
  const inResume = (certificate: string) =>
    whole.find(text => tellsOf(text, callings(certificate)) && !isShort(text, certificate))
  const isHeld = (certificate: string) => !!inResume(certificate)
  // Many an exam takes nobody who has left school before the others.
  const isClosed = (name: string) => degree === '初中' && /高中|大专|本科/.test(examOf(name)?.rule ?? '')
  const useful = plan.useful.filter(name => name !== required?.name && !isClosed(name))
  const isAward = (name: string) => /奖|优秀|荣誉|称号|竞赛|大赛|冠军|亚军|季军|第.名|标兵|先进/.test(name)
  const isNamed = (text: string) =>
    [required?.name ?? '', ...useful].some(name => name && tellsOf(text, callings(name)))
  return {
    required,
    isHeld,
    useful,
    held: useful.filter(isHeld),
    heldAs: [...new Set(useful.map(inResume))].filter(text => text !== undefined),
    others: certificates.filter(text => text && !isAward(text) && !isNamed(text)),
  }
}

/** 心内科护士 is a 护士 and 高级会计 a 会计, but no 副店长 is a 店长. */
const isCalled = (title: string, { nameThree }: Job) =>
  title === nameThree || title.replace(/^(?:高级|资深|中级|初级)|^.{1,6}科/, '') === nameThree

/**
 * Whether somebody has the job now, or has had it. Words tell so, and may be wrong: they only decide which advice is
 * spared. Nobody is told so unless the very name of the job is their title.
 */
function timeInJob(job: Job, { today, experiences }: ReportFacts, isStudent: boolean) {
  const before = isStudent
    ? []
    : experiences.filter(one =>
        one.kind === 'work' && !isTraining(one.role) && !isHelping(one.role, job)
        && (one.role.includes(job.nameThree) || jobOf(one) === job))
  const isThere = before.some(({ end }) => !end)
  // The place may tell of another one: who is called 护士 at an animal hospital.
  const named = before.filter(one =>
    (jobOf(one) ?? job) === job && one.role.split(/[（(、/,，]/).some(title => isCalled(title.trim(), job)))
  const wasNamed = named.length > 0 && !isThere
  return {
    isThere,
    wasThere: before.length > 0 && !isThere,
    inJob: named.some(({ end }) => !end) ? '在岗' as const : wasNamed && '做过' as const,
    /** The last one has ended within a year: nothing has changed since. */
    hasJustLeft: wasNamed && named.some(({ end }) => monthsOf({ start: end, end: today }, today) <= 12),
  }
}

function interestsFor(job: Job, scores: ReportFacts['interests']) {
  return {
    letters: [...lettersOfJob(job)] as Interest[],
    order: ranked(scores),
    isFlat: isFlat(scores),
    highest: Math.max(...interests.map(letter => scores[letter])),
  }
}

/** How far students are from the end, by their months left. */
const stageOfStudent = ({ isPupil, graduation, monthsLeft }: ReturnType<typeof standingOf>) =>
  isPupil || !graduation || monthsLeft >= 24 ? '早' : monthsLeft >= 12 ? '中' : '末'

/** What the facts of a plan say about its goal. */
export function findingsOf(facts: ReportFacts) {
  const job = jobs.find(({ nameThree }) => nameThree === facts.job)!
  const plan = planFor(job)
  const standing = standingOf(facts)
  const { isStudent, degree } = standing
  const time = timeInJob(job, facts, isStudent)
  const { isThere, wasThere } = time
  const certificates = certificatesFor(job, plan, facts, degree)
  const { required, isHeld } = certificates
  const studies = studiesFor(job, facts.schooling, !!required?.isClosed)
  const work = workFor(job, plan, facts)
  // Who learned a trade at school, or none, has yet to study what a closed one asks for.
  const isElsewhere = studies ? studies.relation === '远' : !isStudent && !hasLearned(job, facts.schooling)
  // Colleges teach law, too, but lawyers have been to a university.
  const isCollege = required?.name === '法律职业资格' && degree === '大专'

  const skills = skillsFor(plan, facts)
  // Ten years of wiring are no beginning, however far the tables put an electrician from an engineer.
  const shownAtWork = skills.filter(({ shown }) => shown?.experience.kind === 'work').length
  // A courier with 手下14个快递员 has seen how a station runs, but no clerk has hired people for having an office.
  const leading = /(?:手下有?|带[领着了]?|管理?[着了]?)[\d一二三四五六七八九十两几]+多?[个名人位](?!月|微信|群)/
  const leads = ({ lines }: Experience) => lines.some(line => leading.test(line))
  // Whoever has sold in a shop has seen what its manager does.
  const isBeside = (one: Experience) => leads(one) || jobOf(one)?.nameTwo === job.nameTwo
  const knowsWork = shownAtWork > 0
    || work.some(({ experience, relation }) => relation === '同岗' || (relation === '沾边' && isBeside(experience)))
  // Who is a 护士 needn't be shown a ward before becoming 护士长, nor 人力资源专员 an office before 人力资源经理.
  const ofTrade = isStudent
    ? []
    : work.filter(({ experience }) => {
        const own = jobOf(experience)
        return own?.nameOne === job.nameOne && !isTraining(experience.role)
          && job.nameThree.includes(own.nameThree.replace(/(?:专员|工程师|代表|主管|经理)$/, ''))
      })
  const stageAtWork = () =>
    isThere || ofTrade.some(({ experience }) => !experience.end)
      ? '在'
      : time.inJob === '做过' ? '回' : knowsWork || !plan.stages.some(({ stage }) => stage === '外') ? '职' : '外'
  return {
    job,
    plan,
    ...standing,
    ...time,
    /** Whoever has done some of it at work may have done all, whatever they call it: they need no first lessons. */
    isNear: ofTrade.length > 0
      || (!isStudent && knowsWork
        && work.some(({ experience, relation }) => relation !== '不相关' && !isTraining(experience.role))),
    /** Public offices look at an exam before they look at anybody's resume. */
    isByExam: job.nameTwo === '机关与事业单位' && !standing.isPupil && !isThere && !wasThere,
    isBetweenJobs: !isStudent && work.every(({ experience }) => experience.end),
    /** What they have worked as, by the names that jobs have here. */
    hasBeen: new Set(work.map(({ experience }) => jobOf(experience)?.nameThree)),
    needed: degreeFor(job),
    isEducated: isEnoughFor(job, degree),
    studies,
    /** Whoever has had this very job has passed every gate, whatever they once studied. */
    isShut: !!required?.isClosed && (isElsewhere || isCollege) && !isHeld(required.name) && !isThere && !wasThere,
    skills,
    work,
    projects: projectsFor(plan, facts),
    activities: activitiesFor(plan, facts),
    certificates,
    interests: interestsFor(job, facts.interests),
    stage: isStudent ? stageOfStudent(standing) : stageAtWork(),
  }
}
export type Findings = ReturnType<typeof findingsOf>
