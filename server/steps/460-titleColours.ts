import type { Step } from '.'
import { titleColours } from '@domain/resumes/paper/titleColours'

/** Title colours of resumes were stored as "#2864B7", and now as their position in `titleColours`, starting at 1. */
export const change: Step = ({ resumes }) => {
  const fields = Object.keys(titleColours) as (keyof typeof titleColours)[]
  for (const resume of resumes.records.find()) {
    const positions = fields.map((field) => {
      const index = titleColours[field].findIndex(colour => colour === String(resume[field]).toUpperCase())
      return [field, Math.max(index, 0) + 1]
    })
    resumes.records.updateQuietly(resume, { ...Object.fromEntries(positions), titleBackgroundColor: 1 })
  }
}
