/*
 * Converts stored career reports to the current shape of their content. Demands, the reason for
 * the goal and some other texts become titled parts after the existing ones, advice without a name
 * becomes a first stage, and interests, tests and stages are rebuilt with fewer fields. Reports
 * without `written` are skipped.
 */
import type { ReportContent, ReportPart } from '@domain/career/report'
import type { Step } from '.'

interface Demand { name: string, state: 'shown' | 'named' | 'missing', place: string, line: string, next: string, by: string }

/** The former content of a report, with fields that no longer exist. */
type OldContent = Omit<ReportContent, 'interests' | 'tests' | 'stages' | 'talk'> & {
  interests: { wanted: { name: string }[], all: ReportContent['interests']['all'], text?: string }
  demands?: Demand[]
  tests: { name: string, right: number, question?: string, text?: string }[]
  stages: { title: string, until?: string, items: string[] }[]
  check?: string
  talk: ReportContent['talk'] & { reason?: string, worry?: string, ways?: string[] }
}

const stateTexts = { shown: '简历里有', named: '写了名字', missing: '补上或写明' }
/**
 * Empty pieces are left out, and `next` loses its final 。 because ； may follow. The name Excel
 * with the state `named`, the next step "写个例子。" and `by` 周五 gives "Excel（写了名字）写个例子；周五补".
 */
const demandText = ({ name, state, place, line, next, by }: Demand) =>
  `${name}（${stateTexts[state]}）${[place, line, next.replace(/。$/, ''), by && `${by}补`].filter(Boolean).join('；')}`

/** Moves texts from fields that no longer exist to `parts`, so that reports that were paid for keep them. */
export const change: Step = ({ store }) => {
  const reports = store.records('careerReport')
  for (const report of reports.find()) {
    if (!report.written)
      continue
    const { written: { scores, advice } } = report
    // The fields named here are missing from the rest `content`, so `demands` and `check` aren't
    // written back. `interests.wanted` must still hold objects, as strings would turn into
    // undefined below.
    const { interests, demands = [], tests, stages, check = '', talk: { reason, worry, ways, ...talk }, ...content }
      = report.written.content as unknown as OldContent
    const part = (title: string, text = '', items: string[] = []): ReportPart => ({ title, text, items })
    // Parts with neither text nor items are dropped at the end, so a report without demands gets
    // no heading about 0样.
    const parts = [
      ...content.parts,
      part('为什么选这个目标', reason && `“${reason}”`),
      part(`${content.job}要的${demands.length}样`, '', demands.map(demandText)),
      part(`兴趣和${content.job}`, interests.text),
      part('答题以后', '', tests.flatMap(({ question = '', text }) => text ? question + text : [])),
      part('到时候回头看', check),
    ].filter(({ text, items }) => text || items.length)
    // Becomes the stage 先做 before all others, which is omitted if there is no such advice. Named
    // advice stays in `advice`.
    const generalAdvice = advice.filter(({ name }) => !name).map(({ text }) => text)
    reports.updateQuietly(report, {
      written: {
        scores,
        content: {
          ...content,
          parts,
          interests: { wanted: interests.wanted.map(({ name }) => name), all: interests.all },
          tests: tests.map(({ name, right }) => ({ name, right })),
          stages: [
            ...generalAdvice.length ? [{ title: '先做', items: generalAdvice }] : [],
            ...stages.map(({ title, until, items }) => ({ title, items: until ? [`到${until}。`, ...items] : items })),
          ],
          talk,
        },
        advice: advice.filter(({ name }) => name),
      },
    })
  }
}
