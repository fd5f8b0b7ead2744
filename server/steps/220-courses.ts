/*
 * Turns one Markdown text into courses with chapters and lessons. Each course is stored first,
 * because its evaluations refer to it by the new id; they are gathered from all courses and added
 * in a single call at the end. A banner that links to the course page follows.
 */
import type { Step } from '.'
import { parseOutline } from '@domain/outline'
import courseTexts from './texts/courses.md?raw'
import { evaluationsOf } from './texts/evaluations'

/** Adds courses with sample evaluations. Only the tables of contents are stored, not the texts of the lessons. */
export const fill: Step = (services) => {
  const { store, courses, evaluations } = services
  // The text is parsed twice: here for the nesting of chapters and lessons, and below for the
  // lines that describe the course itself. The two results are matched by index, so both must
  // contain the same courses in the same order.
  const outlines = parseOutline(courseTexts, '# ## *', '> = + ! ?')
  const samples = parseOutline(courseTexts, '#', '## * > = + ! ?').flatMap(({ fields, below }, index) => {
    const [name, courseName, teacher, price, priceMember, industry, segment, tags] = fields
    // Each course needs a line with ">", as destructuring a missing entry throws.
    const [{ fields: [subtitle], text: introduction }] = below('>')
    const { id } = courses.add({
      name,
      courseName,
      subtitle,
      introduction,
      teacher,
      price: Number(price),
      priceMember: Number(priceMember),
      industry,
      segment,
      courseTags: tags.split(','),
      suits: below('=').map(line => line.fields[0]),
      gains: below('+').map(line => line.fields[0]),
      questions: below('?').map(({ fields: [question, answer] }) => ({ question, answer })),
      onlineCourseContentsList: outlines[index].below('##').map(chapter => ({
        directoryName: chapter.fields[0],
        onlineCourseContentsList: chapter.below('*').map(({ fields: [directoryName, minutes, sample], text: summary }) =>
          ({ id: 0, directoryName, summary, minutes: Number(minutes), ifSample: sample ? 1 : 0 })),
      })),
      courseCoverImg: `course/${name}.svg`,
      clicks: 0,
    })
    return evaluationsOf(services, `course-${id}`, below('!'))
  })
  evaluations.addSamples(samples)
  store.records('banner').insert({ location: 101, ruleId: 0, imgUrl: 'banner/course.svg', jumpUrlType: 1, jumpUrl: '/pages/course/home', title: '先看一课，再决定' })
}
