/*
 * Builds the sections of a subject's page and derives three outputs from them: the page itself, a
 * video script and a printable industry report. Each goes from a subject through the section
 * builder for its kind, which joins encyclopedia entries with table data and leaves gaps where
 * there is no entry. The callers drop those gaps, so builders needn't check for them. The page
 * works without an entry, whereas the script and the report need one and otherwise yield
 * undefined.
 */
import type { SubjectLink, SubjectSection } from '@domain/calls/career'
import type { CareerSubject } from './library'
import { subjectKinds } from '@domain/career/subjects'
import { createStory } from '@domain/courses/story'
import reportTexts from '@domain/personality/content/reportTexts.json'
import { escapeHtml } from '@domain/richText'
import { industries } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { Refusal } from '../../refusals'
import { findIcons } from '../courses/drawings'
import { jobDataOf, ownJobDataOf } from '../professions/jobData'
import {
  closestWithEntry,
  hasEntry,
  industryEntries,
  jobEntries,
  majorEntries,
  payRemark,
  similarSubjects,
  subjectNamed,
  subjectOf,
  subjectsOf,
} from './library'

/**
 * Names that match no subject of this kind are dropped, so an entry may mention a name that has no
 * page. Order and duplicates stay as given.
 */
const linksTo = (kind: SubjectLink['kind'], names: string[]): SubjectLink[] =>
  names.flatMap((name) => {
    const subject = subjectNamed(kind, name)
    return subject ? { kind, id: subject.id, name } : []
  })
const toLinks = (subjects: CareerSubject[]) => subjects.map(({ kind, id, name }) => ({ kind, id, name }))
const interestNames = (letters: string) =>
  [...letters].map(letter => reportTexts.interests.find(({ id }) => id === letter)!.demand)

/** Similar majors, industries or jobs. Those with an encyclopedia entry come first. */
const neighbours = (subject: CareerSubject) => {
  // Filtering twice keeps the order of similarSubjects within both groups. The cut to eight comes
  // last, so subjects without an entry only fill places that are left over.
  const near = similarSubjects(subject)
  return toLinks([...near.filter(hasEntry), ...near.filter(other => !hasEntry(other))].slice(0, 8))
}

function jobSections(subject: CareerSubject): SubjectSection[] {
  const { id, name } = subject
  const entry = jobEntries().get(name)
  // Ids count from 1 in table order, so job 1 is jobs[0]. Reordering the table or leaving a gap in
  // the ids would show another job's data.
  const { duties, tools, certificates } = jobDataOf(jobs[id - 1])
  // If the table lists no duties for this job, the page shows the duties of the whole group of jobs.
  const groupLabel = ownJobDataOf(jobs[id - 1]) ? '' : '这类工作'
  // The position in `pay` decides the label: index 0 is 一线城市, index 2 is 中小城市. An empty value
  // becomes 很少招.
  const pay = entry?.pay.map((value, index) => ({ name: ['一线城市', '大城市', '中小城市'][index], value: value || '很少招' })) ?? []
  return [
    { title: '平常的一天', text: entry?.day },
    { title: `${groupLabel}常做的事`, words: duties },
    { title: '要有什么本事', text: entry?.needs },
    { title: '怎么入行', text: entry?.entry },
    { title: '起薪', facts: pay, remark: payRemark },
    { title: '往后走', facts: entry && [{ name: '三年以后', value: entry.after3 }, { name: '十年以后', value: entry.after10 }] },
    { title: '先想清楚', text: entry?.drawback },
    { title: `${groupLabel}常用的工具`, words: tools },
    { title: '用得上的证书', words: certificates },
    { title: '看重的兴趣', words: entry && interestNames(entry.letters) },
    { title: '常招的专业', links: linksTo(subjectKinds.major, entry?.majors ?? []) },
    { title: '相近的职位', links: neighbours(subject) },
  ]
}

function majorSections(subject: CareerSubject): SubjectSection[] {
  const { name } = subject
  const entry = majorEntries().get(name)
  // Jobs for this major, without internships and part-time jobs, which graduates don't look for.
  const hiring = subjectsOf(subjectKinds.job)
    .filter(job => !job.parents.some(group => /(?:实习|兼职)$/.test(group)) && jobEntries().get(job.name)?.majors.includes(name))
    .map(({ name }) => name)
  // 毕业后常做 merges both directions: jobs that the major's entry lists, then jobs whose own entries
  // name this major. The Set removes names found in both, and the second source gives links even
  // if the major has no entry.
  return [
    { title: '学什么', text: entry?.learns },
    { title: '主要课程', words: entry?.courses },
    { title: '难在哪里', text: entry?.hard },
    { title: '接着读', text: entry?.further },
    { title: '合得来的兴趣', words: entry && interestNames(entry.letters) },
    { title: '毕业后常做', links: linksTo(subjectKinds.job, [...new Set([...entry?.jobs ?? [], ...hiring])]) },
    { title: '常去的行业', links: linksTo(subjectKinds.industry, entry?.industries ?? []) },
    { title: '相近的专业', links: neighbours(subject) },
  ]
}

function industrySections(subject: CareerSubject): SubjectSection[] {
  // A main industry has no parent, so `main` is undefined and its last two sections stay empty.
  const { name, parents: [main] } = subject
  const entry = industryEntries().get(name)
  const below = industries.filter(industry => industry.main === name)
  return [
    { title: '靠什么赚钱或运转', text: entry?.business },
    { title: '招人的单位', text: entry?.employers },
    { title: '正在发生的变化', text: entry?.changes },
    { title: '新人该知道的', text: entry?.advice },
    { title: '谁在这里上班', links: linksTo(subjectKinds.job, entry?.jobs ?? []) },
    { title: '往下细分', links: below.map(({ id, name }) => ({ kind: subjectKinds.industry, id, name })) },
    { title: '所在的大类', links: linksTo(subjectKinds.industry, main ? [main] : []) },
    { title: '相邻的行业', links: main ? neighbours(subject) : [] },
  ]
}

/**
 * The keys are the numeric kinds of subjects, so they must agree with subjectKinds.
 */
const sectionsOf = { 1: majorSections, 2: industrySections, 3: jobSections }
/**
 * A remark alone doesn't keep a section: without an entry, 起薪 still carries payRemark, but its
 * facts are empty and it goes.
 */
const isFilled = ({ text, words, facts, links }: SubjectSection) =>
  !!text || [words, facts, links].some(list => list?.length)

/**
 * The encyclopedia's page about a major, an industry or a job. If there is no entry yet, the page says so and links to
 * the most similar subject.
 */
export function subjectPage(kind: CareerSubject['kind'], id: number) {
  const subject = subjectOf(kind, id)
  if (!subject)
    throw new Refusal('内容不存在或已删除', 404)
  const missing: SubjectSection = {
    title: '还没有专门的介绍',
    text: `“${subject.name}”的介绍还没写。可以先看最相近的：`,
    links: hasEntry(subject) ? [] : toLinks([closestWithEntry(subject)]),
  }
  // The subject's own video comes first if it has an entry. The addresses use the requested kind
  // for similar subjects too, which relies on those being of the same kind.
  return {
    ...subject,
    /** The video about this subject, and those about similar subjects. */
    videos: [subject, ...similarSubjects(subject)].filter(hasEntry).slice(0, 3).map(({ id, name }) => ({ name, url: `/file/career/${kind}-${id}.mp4` })),
    sections: [...hasEntry(subject) ? [] : [missing], ...sectionsOf[kind](subject).filter(isFilled)],
  }
}

/** The script of the video about a subject, from the texts of its page. */
export function videoStory(kind: CareerSubject['kind'], id: number) {
  const subject = subjectOf(kind, id)
  if (!subject || !hasEntry(subject))
    return undefined
  // Only sections with text become lines of the script; words, facts and links are left out.
  const lines = sectionsOf[kind](subject).filter(({ text }) => text).map(({ title, text }) => `- ${title}：${text}`)
  return createStory(`一分钟认识${subject.name}`, lines.join('\n'), findIcons, id)
}

const reportTitle = (name: string) => `${name}行业研究报告`
export const reportLinks = (industry: CareerSubject) =>
  hasEntry(industry) ? [{ linkName: reportTitle(industry.name) }] : []

/** A printable report on an industry, from its page and those of its jobs. */
export function industryReport(title: string) {
  // The title is not parsed but compared with the title built for each entry, so reportLinks and
  // this search must keep sharing reportTitle.
  const entry = [...industryEntries().values()].find(({ name }) => reportTitle(name) === title)
  if (!entry)
    return undefined
  const paragraphs = (subject: CareerSubject) =>
    sectionsOf[subject.kind](subject).flatMap(({ title, text, facts = [] }) => {
      // Facts are joined into one sentence, without their own full stops: 三年以后 with “带新人。” and
      // 十年以后 with “当主管。” give 三年以后带新人；十年以后当主管. Sections that have only words or links come out
      // empty and are skipped.
      const content = text ?? facts.map(({ name, value }) => `${name}${value.replace(/。$/, '')}`).join('；')
      return content ? `<p><b>${title}</b>：${escapeHtml(content)}</p>` : []
    }).join('')
  const jobs = entry.jobs.flatMap(name => subjectNamed(subjectKinds.job, name) ?? [])
  // A job without an entry still gets its heading, but no paragraphs. The remark on pay stands
  // once at the end, because `paragraphs` ignores remarks.
  return `<h1>${title}</h1>${paragraphs(subjectNamed(subjectKinds.industry, entry.name)!)}${jobs.map(job => `<h2>${job.name}</h2>${paragraphs(job)}`).join('')}<p>${payRemark}</p>`
}
