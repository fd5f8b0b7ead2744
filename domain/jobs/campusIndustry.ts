import { mainIndustry } from '../tables/industries'
import { campusIndustries } from './campus'

/** 政府/非盈利机构/其他 */
const others = 14

/** Where the calendar files a company of this industry. */
export function campusIndustryOf(industryName: string) {
  const main = mainIndustry(industryName)
  const found = campusIndustries.find(({ single }) => single?.includes(industryName))
    ?? campusIndustries.find(({ groups }) => groups?.includes(main))
  return found?.id ?? others
}
