import { industries } from '../tables/industries'
import { campusIndustries } from './campus'

const mains = new Map(industries.map(({ name, main }) => [name, main]))

/** Where the calendar files a company of this industry. */
export function campusIndustryOf(industryName: string) {
  const main = mains.get(industryName) ?? ''
  return (campusIndustries.find(({ single }) => single?.includes(industryName)) ?? campusIndustries.find(({ groups }) => groups?.includes(main)))?.id ?? 14
}
