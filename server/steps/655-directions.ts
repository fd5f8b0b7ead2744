import type { Step } from '.'
import { subjectNamed } from '../services/career/library'

/**
 * Majors with an addition, such as "汉语言文学（师范）", weren't found in the table of majors and got the `linkId` 0.
 * Looks them up again, now also without the addition.
 */
export const change: Step = ({ careerPlans: { tests } }) => {
  for (const major of tests.find({ linkType: 1, linkId: 0 }))
    tests.updateQuietly(major, { linkId: subjectNamed(1, major.linkName)?.id ?? 0 })
}
