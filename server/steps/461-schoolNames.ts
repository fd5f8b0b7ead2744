import type { Step } from '.'
import { departmentIn } from '@domain/schools/partners'

/** Renames the field `teacher` of links to `userName`. `departmentNature` was a name, and is now a number. */
export const change: Step = ({ resumeLinks, schoolPartners }) => {
  for (const link of resumeLinks.records.find()) {
    const { teacher = link.userName } = link as { teacher?: string }
    resumeLinks.records.updateQuietly(link, { userName: teacher })
  }
  for (const partner of schoolPartners.records.find())
    schoolPartners.records.updateQuietly(partner, { departmentNature: departmentIn(String(partner.departmentNature)) })
}
