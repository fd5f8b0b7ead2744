import type { Step } from '.'
import { Containing } from '../store'

/** Places that bore half a name, one of former times, or in English one that is read differently. */
const names: Record<string, string> = {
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

/** Several places stand in one text: 襄樊、武汉. */
const renamed = (places = '') => places.split(/([、,]\s*)/).map(place => names[place] ?? place).join('')

export const change: Step = ({ profiles, store }) => {
  const basics = store.records('cvBasic')
  const items = store.records('resumeItem')
  const wishes = store.records('userJobInfo')
  const people = profiles.records
  for (const old of Object.keys(names)) {
    const place = new Containing(old)
    for (const field of ['nowCityName', 'targetCityName', 'hometown'] as const)
      basics.find({ [field]: place }).forEach(basic => basics.updateQuietly(basic, { [field]: renamed(basic[field]) }))
    items.find({ city: place }).forEach(item => items.updateQuietly(item, { city: renamed(item.city) }))
    wishes.find({ preferenceCity: place }).forEach(wish =>
      wishes.updateQuietly(wish, { preferenceCity: renamed(wish.preferenceCity) }))
    people.find({ nowCityName: place })
      .forEach(one => people.updateQuietly(one, { nowCityName: renamed(one.nowCityName) }))
  }
}
