import { industries } from '../tables/industries'
import { campusIndustries } from './campus'

const mains = new Map(industries.map(({ name, main }) => [name, main]))

/** The main industry of a company. */
export const mainIndustry = (industryName: string) => mains.get(industryName) ?? ''

/** Where the calendar files a company of this industry. */
export function campusIndustryOf(industryName: string) {
  const main = mainIndustry(industryName)
  return (
    (
      campusIndustries.find(({ single }) => single?.includes(industryName))
      ?? campusIndustries.find(({ groups }) => groups?.includes(main))
    )?.id ?? 14
  )
}
