import { mainIndustry } from '../tables/industries'
import { campusIndustries } from './campus'

/** 政府/非盈利机构/其他 */
const others = 14

/** The calendar's industry for an entry of the table of industries. */
export function campusIndustryOf(industryName: string) {
  const main = mainIndustry(industryName)
  const found = campusIndustries.find(({ single }) => single?.includes(industryName))
    ?? campusIndustries.find(({ groups }) => groups?.includes(main))
  return found?.id ?? others
}
