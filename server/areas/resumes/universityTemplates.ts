/*
 * Serves school templates for browsing and lets users store a theme of their own for a school.
 * Browsing reads the fixed tables of schools and regions, and the catalogue turns each school into
 * templates for the caller. A custom theme takes two steps: a background is uploaded first, and
 * its address is then saved with the school name. Saving returns a random key, by which guests can
 * read the theme later.
 */
import type { Region, StoredTheme } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { randomBytes } from 'node:crypto'
import { regions } from '@domain/tables/regions'
import { groupBy } from '@domain/tables/rows'
import { schools } from '@domain/tables/schools'
import { Refusal } from '../../refusals'
import { pictures } from '../../services/files'
import { paginate } from '../../utils/pagination'

/**
 * Leaves out schools of the level 专科 from browsing by region and from the random choice. The list
 * for choosing a school still has them, as it uses the map below.
 */
const universities = schools.filter(({ level }) => level !== '专科')
const schoolsOf = new Map(groupBy(schools, 'province'))

/**
 * Merges the record kind into the store's types, which lets the store hand out typed records under
 * this name.
 */
declare module '../../store' {
  interface Kinds {
    universityDress: StoredTheme
  }
}

/** Templates with the colours and badge of a school, and those that users make for a missing school. */
export const universityTemplates: Area = ({ get, post, guest, waiting }, { store, resumes, files, catalogue }) => {
  const themes = store.records('universityDress')

  guest.get('app/tmplmall/queryUniversityTmplListByRegion', ({ user, query }) => {
    // An unknown or absent region has no provinces here, and the filter below then lets all
    // universities through.
    const { provinces } = regions.find(({ region }) => region === query.region) ?? {}
    const inRegion = universities.filter(({ province }) => !provinces || provinces.includes(province))
    return { page: paginate(inRegion, query, school => catalogue.schoolTemplate(school, user)) }
  })

  const ofSchool = ({ user, query }: GuestCall<'app/tmplmall/queryUniversityTmplListByUniversityId'>) => {
    // Ids count from one, so school 1 is at index 0. An id outside the table gives undefined and
    // is refused.
    const school = schools[query.schoolId - 1]
    if (!school)
      throw new Refusal('没有找到这所高校')
    return {
      page: paginate(catalogue.schoolTemplates(user, school), query),
      schoolInfo: { id: school.id, schoolName: school.name },
    }
  }
  get('app/tmplmall/queryUniversityTmplListByUniversityIdLogin', ofSchool)
  guest.get('app/tmplmall/queryUniversityTmplListByUniversityId', ofSchool)
  guest.get('app/tmplmall/getBasicsUniversityTmplList', ({ user }) => ({ universityTmplList: catalogue.schoolTemplates(user) }))

  guest.get('tmplmall/getUniversityTmplHomeByRand', ({ user, query }) => {
    // The slice is a copy, so removing schools from it below doesn't shorten the shared list.
    const candidates = universities.slice(0, 100)
    // Pagination only decides how many to draw. Each draw removes its school from the candidates,
    // so none comes twice: with 100 candidates, the first index is from 0 to 99 and the second
    // from 0 to 98.
    const chosen = Array.from(
      { length: paginate(candidates, query).records.length },
      () => candidates.splice(Math.floor(Math.random() * candidates.length), 1)[0],
    )
    return { universityTmplHomeList: chosen.map(school => catalogue.schoolTemplate(school, user)) }
  })

  get('common/schoolinfo/getSchoolListByRegionAndProvince', ({ user }) => {
    const resumeIds = resumes.records.find({ userId: user.id, delFlag: 1 }).map(({ id }) => id)
    const entries = resumeIds.length ? resumes.entries.find({ resumeId: resumeIds, section: 'education', delFlag: 1 }) : []
    // Entries marked as borrowed don't count as schools that the user attended.
    const attendedSchools = entries.filter(({ borrowed }) => !borrowed).map(({ schoolName }) => schoolName)
    return {
      regionList: regions.map(({ region, provinces }): Region => {
        const schoolInfoProvinceList = provinces.map(province => ({
          province,
          schoolInfoList: (schoolsOf.get(province) ?? []).map(({ id, name }) => ({
            id,
            schoolName: name,
            ifChoose: attendedSchools.includes(name),
          })),
        }))
        // The number is the sum over the region's provinces: two provinces with 3 and 5 schools
        // give 8.
        return {
          region,
          num: schoolInfoProvinceList.flatMap(({ schoolInfoList }) => schoolInfoList).length,
          schoolInfoProvinceList,
        }
      }),
    }
  })

  waiting.post('app/upload/uploadUniversityBg', async ({ user, files: { file } }) => {
    const { url } = await files.accept(file, user, pictures)
    // One picture fills both backgrounds until the user uploads another for either.
    return { universityBg1: url, universityBg2: url }
  })

  post('app/upload/saveUniversityTmplTemp', ({ user, body: { schoolName, universityMotto, ...backgrounds } }) => {
    if (!schoolName)
      throw new Refusal('请先输入学校名称')
    // Stores the address of the file that was found for this user, not the text that was sent. An
    // address without such a file ends in the refusal below.
    const [universityTmplBg1, universityTmplBg2] = [backgrounds.universityTmplBg1, backgrounds.universityTmplBg2].map(
      url => files.find(url, user)?.url,
    )
    if (!universityTmplBg1 || !universityTmplBg2)
      throw new Refusal('请先添加背景图片')
    // Twelve random bytes give a key of 16 characters. It goes out as the template's id, so
    // clients never get the record's own id.
    const { key } = themes.insert({
      userId: user.id,
      key: randomBytes(12).toString('base64url'),
      schoolName,
      universityMotto,
      universityTmplBg1,
      universityTmplBg2,
    })
    return { universityTmplTemp: { id: key } }
  })

  guest.get('app/tmplmall/getCustomTmplInfo', ({ query }) => {
    const theme = themes.first({ key: query.id })
    if (!theme)
      throw new Refusal('没有找到这个高校模板')
    // Picks the fields by name, which keeps the creator's user id out of this guest route.
    const { key, schoolName, universityMotto, universityTmplBg1, universityTmplBg2 } = theme
    return { universityTmplTemp: { id: key, schoolName, universityMotto, universityTmplBg1, universityTmplBg2 } }
  })
}
