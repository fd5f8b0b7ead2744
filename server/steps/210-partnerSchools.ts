/*
 * Reads schools from a Markdown text and stores each with its students and two homework records,
 * which need the id of the school inserted before them.
 */
import type { Step } from '.'
import text from './texts/schools.md?raw'

/** Adds sample partner schools with their students. Each school sets both personality tests as homework. */
export const fill: Step = ({ schoolStudents, store }) => {
  for (const school of text.trim().split(/^# /m).slice(1)) {
    const [head, ...lines] = school.trim().split('\n')
    const [schoolName, schoolAbbr] = head.split(' | ')
    const { id: schoolId } = store.records('partnerSchool').insert({ schoolName, schoolAbbr })
    // Set by a line with "*" and kept for the "-" lines below it. Students listed before the first
    // class get an empty class name.
    let className = ''
    for (const line of lines) {
      const [first, userName] = line.slice(2).split(' | ')
      if (line.startsWith('*'))
        className = first
      else if (line.startsWith('-'))
        schoolStudents.enrol({ schoolId, studentId: first, userName, className })
    }
    for (const linkId of [1, 2] as const)
      store.records('personalityHomework').insert({ schoolId, linkId, classNames: [] })
  }
}
