import type { ReportChapter, StoredTest } from '@domain/records'
import holland from '@domain/personality/content/hollandTypes.json'
import interestDepth from '@domain/personality/content/interestsInDepth.json'
import typeDepth from '@domain/personality/content/typesInDepth.json'
import { interests, isFlat } from '@domain/personality/scoring'
import { fillPlaceholders, reportVersionIds, testKinds } from '@domain/personality/tests'

/** The user's current job, or the last one. */
export interface LatestWork { place?: string, role: string, isOver: boolean, earlier?: string[] }

export interface TestFacts extends Pick<StoredTest, 'linkId' | 'result' | 'jobName' | 'workYear' | 'largeModelId'> {
  /** The scores of the interests, in the Holland test. */
  scores?: Record<string, number>
  /** Facts from the chosen resume. */
  resume?: {
    isPupil?: boolean
    isLastYear?: boolean
    majors?: string[]
    work?: LatestWork
  }
}

export const isDetailed = ({ largeModelId }: Pick<TestFacts, 'largeModelId'>) => largeModelId === reportVersionIds.detailed

export const htmlParagraph = (...sentences: string[]) => `<p>${sentences.join('')}</p>`
export const htmlList = (entries: string[]) => `<ul>${entries.map(entry => `<li>${entry}</li>`).join('')}</ul>`
const part = (heading: string, html: string) => `<h3>${heading}</h3>${html}`

function typeChapters(facts: TestFacts): ReportChapter[] {
  const { headings, interviewNote, limits, types } = typeDepth
  const type = types.find(({ personalityType }) => personalityType === facts.result)!
  const chapters: ReportChapter[] = [
    { name: headings.team, html: htmlParagraph(type.team) },
    { name: headings.misread, html: htmlParagraph(type.misread) },
    { name: headings.interview, html: htmlList(type.interview) + htmlParagraph(interviewNote) },
  ]
  if (isDetailed(facts)) {
    chapters.push(
      { name: headings.ask, html: htmlParagraph(type.ask) },
      { name: headings.pressure, html: htmlParagraph(type.pressure) },
      { name: headings.tasks, html: type.tasks.map(({ task, relief }) => part(task, htmlParagraph(relief))).join('') },
      { name: headings.firstMonths, html: htmlList(type.firstMonths) },
      { name: headings.tellBoss, html: htmlParagraph(type.tellBoss) },
    )
  }
  return [{ name: '怎样读下面的内容', html: htmlParagraph(limits) }, ...chapters]
}

function interestChapters(facts: TestFacts): ReportChapter[] {
  const { headings, resumeNote, limits, close, flat, pairs } = interestDepth
  const scores = interests.map(interest => facts.scores![interest])
  const average = scores.reduce((sum, score) => sum + score, 0) / scores.length
  const [first, second] = facts.result
  const texts = isFlat(facts.scores!)
    ? flat.find(({ id }) => id === (average >= 60 ? 'high' : average < 35 ? 'low' : 'middle'))!
    : pairs.find(({ id }) => id === first + second)!
  const gap = facts.scores![first] - facts.scores![second]
  const isClose = texts.id === first + second && gap < 5
  const nameOf = (interest: string) => holland.types.find(({ id }) => id === interest)!.name
  const reversed = pairs.find(({ id }) => id === second + first)!
  const chapters: ReportChapter[] = [
    {
      name: headings.text,
      html: htmlParagraph(texts.text) + (isClose
        ? htmlParagraph(fillPlaceholders(close, { gap, first: nameOf(first), second: nameOf(second) }))
        + part(`${nameOf(second)}在前`, htmlParagraph(reversed.text))
        : ''),
    },
    { name: headings.work, html: texts.work.map(({ kind, jobs, reason }) => part(kind, htmlParagraph(`${jobs.join('、')}。${reason}`))).join('') },
    { name: headings.sign, html: htmlParagraph(texts.sign) },
  ]
  if (isDetailed(facts)) {
    const { course, activity, person } = texts.thisMonth
    chapters.push(
      { name: headings.clash, html: htmlParagraph(texts.clash) },
      {
        name: headings.thisMonth,
        html:
          part(headings.course, htmlParagraph(course))
          + part(headings.activity, htmlParagraph(activity))
          + part(headings.person, htmlParagraph(person)),
      },
      {
        name: headings.resume,
        html: htmlParagraph(texts.resume)
          + htmlParagraph(resumeNote)
          + part(headings.resumeTip, htmlParagraph(texts.resumeTip)),
      },
    )
  }
  return [{ name: '怎样读下面的内容', html: htmlParagraph(limits) }, ...chapters]
}

/** The chapters of a report, which come after its analyses. The detailed version has more chapters. */
export const chapters = (facts: TestFacts) =>
  facts.linkId === testKinds.mbti ? typeChapters(facts) : interestChapters(facts)
