import { mainIndustry } from '../tables/industries'
import { campusIndustries } from './campus'

/** The id of 政府/非盈利机构/其他 in `campusIndustries`. */
const others = 14

/** Finds the id in `campusIndustries` to which an industry such as 新能源汽车 belongs. */
export function campusIndustryOf(industryName: string) {
  const main = mainIndustry(industryName)
  const found = campusIndustries.find(({ single }) => single?.includes(industryName))
    ?? campusIndustries.find(({ groups }) => groups?.includes(main))
  return found?.id ?? others
}
