import { mainIndustry } from '../tables/industries'
import { campusIndustries } from './campus'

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
