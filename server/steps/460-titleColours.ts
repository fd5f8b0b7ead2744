import type { Step } from '.'
import { titleColours } from '@domain/resumes/paper/titleColours'

/** Colours of titles are kept by their place in the palette. */
export const change: Step = ({ resumes }) => {
  const fields = Object.keys(titleColours) as (keyof typeof titleColours)[]
  for (const resume of resumes.records.find()) {
    const places = fields.map((field) => {
      const place = titleColours[field].findIndex(colour => colour === String(resume[field]).toUpperCase())
      return [field, Math.max(place, 0) + 1]
    })
    resumes.records.updateQuietly(resume, { ...Object.fromEntries(places), titleBackgroundColor: 1 })
  }
}
