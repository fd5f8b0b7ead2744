import type { AxisKey, AxisName, ReportAdvice, ReportAxis, ReportContent, ReportPart } from '@domain/career/report'
import type { ReportFacts } from './facts'
import type { Findings } from './findings'
import type { Known } from './sentences'
import { many, reportAxes } from '@domain/career/report'
import { interestOf } from '../../personality/report'
import { leadsFor } from '../leads'
import { jobEntries } from '../library'
import { calendar, examFor, monthName, stagesOf } from './calendar'
import { demandsOf, lessonOf } from './demands'
import { findingsOf, hasFigure, isTraining } from './findings'
import { learning, sizeOf, waysTitle } from './rules'
import { bestWork, gainsOf, rightOf, scoresOf, spanOf } from './scores'
import { allOf, rulesOf, sentence } from './sentences'
import { changeIn, payRange, talkOf } from './talk'
import { healthIn, worryIn } from './worries'

export interface WrittenReport { scores: Record<AxisKey, number>, content: ReportContent, advice: ReportAdvice[] }

const listed = (names: string[]) => names.join('、')

/** What somebody wrote, as far as it can be quoted: its first sentence, up to a comma where it is long. */
function quoted(text: string) {
  const [first = ''] = text.split(/[。！？!?\n；;]/).map(part => part.trim()).filter(Boolean)
  const parts = first.split('，')
  while (parts.join('，').length > 60 && parts.length > 1)
    parts.pop()
  const quote = parts.join('，')
  return quote.length < 6 || quote.length > 60 || /^(?:没有?|暂无|无)/.test(quote) ? '' : quote
}

/** A line of a resume, or the part of it that counts something. */
function proofIn(line: string) {
  if (line.length <= 70)
    return line
  const parts = line.split(/[。；;]/).map(part => part.trim()).filter(Boolean)
  return parts.find(part => hasFigure(part) && part.length <= 90) ?? parts.find(part => part.length <= 90) ?? ''
}

/** What the wish says to the usual pay. */
function payFacts([from, to = from]: number[], pay: string | undefined, isSeasoned: boolean) {
  const range = payRange(pay)
  if (!from || !range)
    return from ? '' : '没填'
  return from >= range[1] ? (isSeasoned ? '有经验' : '偏高') : (from + to) / 2 < range[0] ? '偏低' : '合适'
}

function interestsOf({ interests: scores }: ReportFacts, { interests: { letters, order, isFlat, highest } }: Findings) {
  const name = (letter: string) => interestOf(letter).name
  const shared = letters.find(letter => order.slice(0, 2).includes(letter))
  const wanted = letters.find(letter => letter !== order[0] && letter !== shared) ?? letters[0]
  const hasAll = letters.every(letter => order.slice(0, 2).includes(letter))
  const isNearAll = letters.every(letter => scores[letter] >= 0.9 * highest)
  return {
    fact: isFlat ? '差别不大' : order[0] === letters[0] ? '一致' : hasAll ? '都有' : isNearAll ? '都合拍' : shared ? '有交集' : '没有交集',
    wantedLetter: wanted,
    known: { interest: name(order[0]), shared: shared && name(shared), wanted: wanted && name(wanted) },
    shown: letters.map(letter => ({ name: name(letter), score: scores[letter], rank: order.indexOf(letter) + 1 })),
    all: order.map(letter => ({ name: name(letter), score: scores[letter] })),
  }
}

const mean = (axes: ReportAxis[]) => axes.reduce((sum, { score }) => sum + score, 0) / axes.length

/** What can be raised most: three scores at most, and no high one while another is low. */
function lowest(axes: ReportAxis[], { isEducated, isPupil, isThere, wasThere, certificates }: Findings) {
  const isSettled = ({ key, score }: ReportAxis) =>
    (key === 'eduCompSc' && isEducated)
    || (key === 'certSc' && (isPupil || score >= 60 || ((isThere || wasThere) && !certificates.required)))
    || (key === 'internCompSc' && isPupil)
  const open = axes.filter(axis => !isSettled(axis)).sort((a, b) => a.score - b.score)
  return open.filter(({ score }, index) => !index || score < 80).slice(0, 3)
}

/** Writes the report of a plan by rules, over its user's own facts alone. */
export function writeReport(facts: ReportFacts): WrittenReport {
  const { seed, job, tests, city, wish } = facts
  const findings = findingsOf(facts)
  const { isStudent, isPupil, isShut, isThere, wasThere, hasBeen, stage, studies, degree, needed } = findings
  const { skills, projects, activities, plan } = findings
  const scores = scoresOf(facts, findings)
  const gains = gainsOf(findings, scores)
  const work = bestWork(findings)
  const change = work?.experience.lines.find(changeIn)
  const interests = interestsOf(facts, findings)
  const dates = calendar(facts, findings)
  const entry = jobEntries().get(job)
  const pay = entry?.pay[sizeOf(city)]
  const right = tests.map(rightOf)
  const wrongs = tests.reduce((sum, { questions }, index) => sum + questions.length - right[index], 0)

  const used = skills.filter(({ shown }) => shown)
  const missing = skills.filter(({ shown, listed }) => !shown && !listed)
  const { required, isHeld, useful, held } = findings.certificates
  const isCertified = !!required && isHeld(required.name)
  const certificate
    = required && !isCertified ? required.name : isCertified ? required.name : useful.find(name => !held.includes(name))
  const exam = certificate && !isCertified ? examFor(certificate, findings, dates) : undefined
  const neighbours = plan.neighbours.filter(({ name }) => name !== job && !hasBeen.has(name))
  const leads = neighbours.length && !isShut
    ? neighbours
    : leadsFor({ major: isStudent ? studies?.major ?? '' : '', industry: facts.industry, job, interest: findings.interests.order[0], isBeginner: !work || work.relation === '不相关', hasBeen: [...hasBeen] }).slice(0, 2).map(({ name, reason }) => ({ name, text: reason }))

  const isFar = studies?.relation === '远' && !isShut && !isThere && !wasThere
  const base = new Set([
    isStudent ? '在校生' : '职场人',
    stage,
    degree,
    !degree ? '没写学历' : findings.isEducated ? '学历够' : '学历不够',
    !needed && '不看学历',
    findings.job.nameOne,
    findings.job.nameTwo,
    isShut ? '有门槛' : isFar ? '跨专业' : studies?.relation,
    isShut && '考不了',
    interests.fact,
    ...findings.interests.letters.slice(0, 2).map(letter => interestOf(letter).name),
    !findings.interests.letters.includes(findings.interests.order[0]) && '用不上',
    work?.relation ?? '没有',
    change && '有变化',
    work && !work.proof && '没写事',
    work && !hasFigure(work.proof) && '没数字',
    !work && !projects.length && !activities.length && '没事可讲',
    findings.hasJustLeft && !isThere && '刚离开',
    isPupil && '高中生',
    isPupil && findings.monthsLeft < 12 && '今年高考',
    required?.isClosed && '限专业',
    dates.soon === '下学期' && '假期',
    projects.length ? '有项目' : '无项目',
    projects[0]?.isRelated && '项目相关',
    activities.length && '有活动',
    used.length && '有底子',
    missing.length === 0 ? '齐全' : missing.length === skills.length ? '没写' : '缺一些',
    findings.isBetweenJobs && '待业',
    isShut ? '' : isCertified ? '已有' : required ? required.when === '上岗前' || isStudent ? '必须' : '以后必须' : useful.length ? '加分' : '不需要',
    exam?.from,
    certificate,
    isThere ? '在岗' : wasThere ? '做过' : work?.relation === '同岗' && (isTraining(work.experience.role) ? '实习过' : '换岗'),
    right[0] >= Math.max(...right.slice(1)) + 2 && '专业更熟',
  ].filter(fact => typeof fact === 'string' && fact !== '')) as Set<string>

  const worry = worryIn(facts, base)
  const isSeasoned = work?.relation === '同岗' && work.months >= 24 && !isTraining(work.experience.role)
  const wishFact = payFacts(wish, pay, isSeasoned)
  const left = findings.monthsLeft
  // Nobody is asked to tell an interviewer of a misfortune.
  const [[others], [misfortunes]] = rulesOf('supplement').map(fields => fields.map(field => field.split('、')))
  // Whoever has a wish of their own isn't led by others, whatever these say.
  const isLed = (reason: string) => others.some(word => reason.includes(word))
    && !reason.split(/[，,]/).some(part => /想|喜欢|爱/.test(part) && !others.some(word => part.includes(word)))
  const isMisfortune = misfortunes.some(word => quoted(facts.reason).includes(word))
  const known: Known = {
    job,
    major: studies?.major,
    need: needed,
    degree,
    wrongs: wrongs || undefined,
    ...interests.known,
    have: listed(used.slice(0, 3).map(({ name }) => name)),
    missing: listed(missing.slice(0, 2).map(({ name }) => name)),
    skill: missing[0]?.name,
    learn: missing[0] && learning(missing[0].name, isStudent),
    proof: work && proofIn(work.proof),
    place: work?.experience.place,
    change,
    role: work?.experience.role,
    months: work && spanOf(work.months),
    project: projects[0]?.experience.place,
    projectproof: projects[0] && proofIn(projects[0].proof),
    activity: activities[0]?.experience.place,
    activityproof: activities[0] && proofIn(activities[0].proof),
    certificate,
    certto: gains.certSc,
    lead: leads[0]?.name,
    city,
    pay,
    wish: wish.length ? `${[...new Set(wish)].join('-')}K` : '',
    bad: entry?.drawback,
    left: left >= 24 ? `${many(Math.floor(left / 12))}年多` : left >= 12 ? '一年多' : left > 0 ? `${many(left)}个月` : '',
    date: monthName(dates.check),
    reason: isMisfortune || (worry && facts.reason.includes(worry.said) && quoted(facts.reason).includes(worry.said.slice(0, 6))) ? '' : quoted(facts.reason),
    effort: quoted(facts.effort),
    register: exam?.register && monthName(exam.register),
    exam: exam?.exam && monthName(exam.exam),
    rule: exam?.rule,
  }
  const say = (section: string, more: (string | false | undefined)[] = [], values: Known = {}) => sentence(section, [...base, ...more.filter(one => typeof one === 'string')], { ...known, ...values }, seed)
  known.examline = certificate && say('examline', [exam ? exam.from : '没有统一日期'])

  // What matters most decides how it begins, one more step, and when to look back.
  const worryIsTrue = !!worry?.isTrue && worry.canTry
  const matters: Record<string, boolean> = {
    有门槛: isShut,
    学历不够: base.has('学历不够'),
    兴趣不合: scores.careePerSc.score < 60,
    跨专业: isFar,
    担心属实: worryIsTrue,
    薪资偏高: wishFact === '偏高',
    了解不够: scores.cogSc.score < 60,
    刚起步: scores.profSkillSc.score < 40 && scores.internCompSc.score < 40,
    顺路: true,
  }
  const [order] = rulesOf('verdict')
  const first = order[0].split('、').find(name => matters[name])!
  const neutral = [...base].filter(fact => !(fact in matters))
  const lead = (section: string) =>
    sentence(section, [...neutral, first, ...(worry?.isTrue ? [worry.name] : [])], known, seed)

  // Plans are for those who study a trade or work in one: all others find more steps instead.
  const other = isPupil ? (base.has('今年高考') ? '今年高考' : '高中生') : wasThere ? (base.has('刚离开') ? '刚离开' : '做过') : findings.isBetweenJobs && '待业'
  const steps = other
    ? allOf('step', new Set([...neutral, first]), known).filter(({ conditions }) => conditions.includes(other)).map(({ text }) => text)
    : [lead('step')]

  const levelOf = (score: number) => score >= 80 ? '高' : score >= 60 ? '中' : '低'
  const axes = reportAxes.map(({ key, name }): ReportAxis => {
    const { score, counted } = scores[key]
    // Here 中 is a level.
    const facts = [...base].filter(fact => fact !== '中')
    return { key, name, score, counted, said: sentence('axis', [...facts, name, levelOf(score)], known, seed) }
  })

  const ways = worry?.isTrue ? allOf('ways', new Set([...base, worry.name]), known).filter(({ conditions }) => conditions.includes(worry.name)).map(({ text }) => text) : []
  const health = healthIn(facts)
  const supplement = health
    ? ''
    : say('supplement', [
        known.reason ? '写了原因' : '',
        isLed(String(known.reason)) && '别人的理由',
        known.effort ? '写了努力' : '',
        !facts.reason && !facts.effort && '跳过',
      ])
  const isAgainst = !isThere && !wasThere && (matters.兴趣不合 || interests.fact === '没有交集')
  const part = (title: string, texts: string[], items: string[] = []): ReportPart => ({ title, text: texts.filter(Boolean).join(''), items })
  const answer = worry ? say('worry', [worry.name, worry.isTrue ? '属实' : '不属实', first === '顺路' && '顺路', !!ways.length && '有去处']) : ''
  // What to do about it follows the first sentence.
  const way = answer.slice(answer.indexOf('。') + 1).replace(/。$/, '')
  const parts = [
    part('先说结论', [lead('verdict')]),
    part('合适的地方', [say('evidence'), say('value'), supplement]),
    part('不合的地方', [answer || say('bad'), health]),
    part(worry && ways.length ? waysTitle(worry.name) : '', [], ways),
    part('收入', [isShut || !pay ? '' : say('pay', [wishFact])]),
    part('也可以看看', [], leads.map(({ name, text }) => `${name}：${text.replace(/。$/, '')}。`)),
  ].filter(({ text, items }) => text || items.length)

  return {
    scores: Object.fromEntries(axes.map(({ key, score }) => [key, score])) as WrittenReport['scores'],
    content: {
      date: facts.today,
      owner: { userName: facts.name, schoolName: facts.schooling[0]?.school ?? '', degree },
      job,
      major: facts.goalMajor,
      industry: facts.industry,
      axes,
      demands: demandsOf(findings, dates.soon, exam?.exam ? `${known.register}前后报名，${known.exam}考试` : exam?.rule ?? `${required?.isClosed ? '对口专业才能报考，' : ''}报名时间看官方公告`),
      demandNote: facts.isEnglish ? '这份简历是英文的，按中文说法查找会漏掉一些。' : '',
      interests: { wanted: interests.shown, all: interests.all, text: say('interest') + (isAgainst && interests.wantedLetter ? sentence('try', [interests.wantedLetter], known, seed) : '') },
      parts,
      stages: stagesOf(findings, dates, steps.map(step => step.split(' / ')), exam?.exam && !isThere && !wasThere && !(isPupil && !required) && (required ? !required.isClosed || studies?.relation !== '远' : scores.certSc.score < 60) ? { at: exam.exam, text: sentence('examline', ['排进日历'], known, seed) } : undefined),
      check: lead('check'),
      tests: tests.map((test, index) => ({ name: `${['专业', '行业', '职位'][test.kind - 1]}·${test.name}`, right: rightOf(test), ...lesson(test, worry?.words ?? [], seed + index) })),
      closing: say('closing', [mean(axes) < 50 && '分数偏低', mean(axes) >= 80 && ['末', '职'].includes(stage) && '分数偏高']),
      note: sentence('note', ['说明'], {}, 0),
      talk: talkOf(facts, findings, { worry: worry?.said ?? '', ways: [...ways, ...(way && !ways.length ? [way] : leads.map(({ name }) => `也看看${name}`))], reason: String(known.reason ?? '') }),
    },
    advice: isShut
      ? allOf('suggest', base, known).filter(({ conditions }) => conditions.includes('有门槛')).map(({ text }) => ({ name: '', score: 0, text }))
      : lowest(axes, findings).map(({ name, score, key }) => ({ name, score, text: say('suggest', [name]) + gain(name, score, gains[key]) })),
  }

  function lesson(test: ReportFacts['tests'][number], words: string[], seed: number) {
    const wrong = lessonOf(test, words, seed)
    const values = wrong && {
      chosen: wrong.chosen,
      right: wrong.options[wrong.right - 1],
      why: wrong.explanation,
      question: wrong.question,
    }
    const text = sentence('wrong', [wrong ? ['专业', '行业', '职位'][test.kind - 1] : '全对'], { ...values }, seed)
    // What was answered says nothing without its question.
    return { question: wrong && !text.includes(wrong.question) ? wrong.question : '', text }
  }
  function gain(name: AxisName, from: number, to?: number) {
    if (name === '证书资质' && (isThere || wasThere))
      return ''
    return name === '专业技能' || (to && to > from) ? sentence('gain', [...base, name], { from, to, step: gains.profSkillSc }, seed) : ''
  }
}
