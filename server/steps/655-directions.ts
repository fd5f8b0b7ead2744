import type { Step } from '.'
import { subjectNamed } from '../services/career/library'

/** Majors that their schools give a direction, as "汉语言文学（师范）", can be looked up and tested. */
export const change: Step = ({ careers: { tests } }) => {
  for (const major of tests.find({ linkType: 1, linkId: 0 }))
    tests.updateQuietly(major, { linkId: subjectNamed(1, major.linkName)?.id ?? 0 })
}
