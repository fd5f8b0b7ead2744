/*
 * Searches resumes, job preferences and profiles for each old place name and rewrites the fields
 * found. The search only preselects records: `renamed` decides what changes, by splitting the
 * field at 、 or commas and looking up each part.
 */
import type { Step } from '.'
import { Containing } from '../store'

/** Place names that were incomplete, outdated, or wrongly spelled in English, with the correct ones. */
const correctNames: Record<string, string> = {
  和田地: '和田',
  喀什地: '喀什',
  塔城地: '塔城',
  克孜勒: '克孜勒苏',
  黔东: '黔东南',
  伊犁哈萨克: '伊犁',
  襄樊: '襄阳',
  Xiangfan: 'Xiangyang',
  Bangbu: 'Bengbu',
  Liuan: 'Lu\'an',
  Leqing: 'Yueqing',
}

/** Corrects each name in a list such as "襄樊、武汉". */
const renamed = (places = '') => places.split(/([、,]\s*)/).map(place => correctNames[place] ?? place).join('')

export const change: Step = ({ profiles, store }) => {
  const basics = store.records('cvBasic')
  const items = store.records('resumeItem')
  const jobInfos = store.records('userJobInfo')
  const people = profiles.records
  for (const old of Object.keys(correctNames)) {
    // A longer name that merely contains an old one stays as it is: 黔东南 contains 黔东, but isn't a
    // key itself.
    const place = new Containing(old)
    for (const field of ['nowCityName', 'targetCityName', 'hometown'] as const)
      basics.find({ [field]: place }).forEach(basic => basics.updateQuietly(basic, { [field]: renamed(basic[field]) }))
    items.find({ city: place }).forEach(item => items.updateQuietly(item, { city: renamed(item.city) }))
    // Separators are kept along with their spaces, so "Xiangfan, Wuhan" becomes "Xiangyang,
    // Wuhan".
    jobInfos.find({ preferenceCity: place }).forEach(jobInfo =>
      jobInfos.updateQuietly(jobInfo, { preferenceCity: renamed(jobInfo.preferenceCity) }))
    people.find({ nowCityName: place })
      .forEach(person => people.updateQuietly(person, { nowCityName: renamed(person.nowCityName) }))
  }
}
