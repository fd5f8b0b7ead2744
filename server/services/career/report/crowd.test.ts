/*
 * Writes reports for a crowd of made-up people and checks two things: that each condition named in
 * the sentences or worries is met by somebody, and that nobody's report has gaps. The people come
 * from a seeded generator, so a failure can be repeated from the seed it prints. Conditions are
 * gathered from the outline first; one that the outline doesn't show counts as met if its sentence
 * turns up in a report.
 */
import type { Experience, ReportFacts } from './facts'
import { marked } from '@domain/marked'
import { interests } from '@domain/personality/scoring'
import { jobs } from '@domain/tables/jobs'
import { expect, it } from 'vitest'
import texts from '../texts/reportSentences.md?raw'
import { levels } from './facts'
import { outlineOf } from './outline'
import { rulesOf, sentencesOf } from './sentences'
import { writeReport } from './writer'

const worries = rulesOf('worry').slice(1)
/**
 * The repeated empty reasons make it likelier that somebody gives none. Each worry and health rule
 * adds a reason with its first word, so that it can be triggered.
 */
const reasons = [
  ...['', '', '', '想做自己喜欢的事', '爸妈说这个稳定', '不想天天对着铁门了'],
  ...worries.map(([, words]) => `我怕${words.split('、')[0]}`),
  ...sentencesOf('health').map(({ conditions: [words] }) => `最近${words.split('、')[0]}`),
]
const question = { question: '哪一个？', options: ['一', '二'], right: 1, explanation: '就是这样。' }

/** Somebody who wants a job, for each number another one. */
function somebody(seed: number): ReportFacts {
  // Without the added 1, seed 0 would keep the state at 0 and always pick the first choice.
  let state = seed + 1
  const one = <Thing>(...things: readonly Thing[]) => {
    // The product stays far below 2^53, so the remainder is exact. Each call moves the state on,
    // so adding or moving a call changes what is picked after it.
    state = state * 48271 % 2147483647
    return things[state % things.length]
  }
  const job = jobs[seed % jobs.length].nameThree
  const isStudent = one(true, false)
  const level = one(...levels.slice(0, 5))
  const major = ['初中', '高中'].includes(level) ? '' : one('历史学', '护理学', '法学', '软件工程', '行政管理')
  const end = isStudent ? one('2027-06', '2028-06', '2029-06') : '2015-06'
  const experience = (kind: Experience['kind'], ...roles: string[]): Experience => ({
    ...{ kind, place: '江城', role: one(...roles), start: '2016-01', end: one('', '2020-01', '2026-08') },
    lines: one([], ['带过5个人，写了30份报告，没有事故']),
  })
  // The job is listed twice to make it half of the choices for those at work.
  const work = () => isStudent ? experience('work', '实习生', `${job}实习生`) : experience('work', job, job, '普工', '会计')
  return {
    ...{ seed, job, isStudent, today: '2026-09-21', name: '', industry: '银行', goalMajor: '会计学', graduation: '' },
    schooling: one([], ...Array.from({ length: 4 }, () => [{ school: '江城学校', major, level, end }])),
    city: one('', '上海', '芜湖'),
    wish: one([], [1], [6, 9], [9, 90], [90]),
    experiences: [one([], [work()]), one([], [], [experience('project', '成员')]), one([], [experience('activity', '成员')])].flat(),
    skills: one([], ['写作']),
    certificates: [],
    resumeScore: 60,
    interests: Object.fromEntries(interests.map(interest => [interest, one(20, 50, 90)])) as ReportFacts['interests'],
    tests: ([1, 2, 3] as const).map(kind =>
      ({ kind, name: '', questions: [question, question], answers: one([1, 1], [1, 2], [2, 0]) })),
    reason: one(...reasons),
    effort: one('', '每天学一个小时，记了三本笔记', '在读函授本科'),
  }
}

it('somebody meets each condition of a sentence, and everybody has a whole report', () => {
  const met = new Set<string>()
  const said = new Set<string>()
  // Twice the number of jobs gives each job two people, with different seeds and so different
  // circumstances.
  const incomplete = Array.from({ length: 2 * jobs.length }, (_, seed) => somebody(seed)).filter((facts) => {
    const outline = outlineOf(facts)
    for (const condition of [...outline.conditions, ...outline.weighed])
      met.add(condition)
    const { content: { interests, parts, stages, tests, note }, advice } = writeReport(facts, outline)
    const told = [...advice.map(({ text }) => text), ...stages.map(({ items }) => items.join())]
    const more = [...parts, ...tests, interests].map(({ text }) => text)
    for (const text of [...told, ...more, note])
      said.add(text)
    // A stage without items joins to an empty text, so it counts as a gap just like empty advice.
    return !parts[0].text || !advice.length || told.includes('')
  })
  // What isn't known before a sentence is looked for shows by its being said.
  const isSaid = (text: string) => {
    // Only the wording before " / " is looked for, cut at its placeholders: “做{job}要证” needs “做”
    // and “要证” in the same text, in whatever order.
    const pieces = text.split(' / ')[0].split(/\{\w+\}/)
    return [...said].some(one => pieces.every(piece => one.includes(piece)))
  }
  const sentences = marked(texts, '#', '* ?').flatMap(section => section.below('*').map(({ fields }) => fields))
  // The last field of a row is the sentence itself, so the fields before it are the conditions.
  const wanted = [...worries.flatMap(([, , cases]) => cases.split('、')), ...sentences.flatMap(fields => fields.slice(0, -1))]
  const unmet = new Set(wanted.filter(condition => !met.has(condition)))
  for (const fields of sentences.filter(fields => fields.some(field => unmet.has(field)))) {
    if (isSaid(fields.at(-1)!))
      fields.forEach(condition => unmet.delete(condition))
  }
  expect([...unmet]).toEqual([])
  expect(incomplete.map(({ seed, job }) => `${seed} ${job}`)).toEqual([])
})
