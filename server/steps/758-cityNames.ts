/*
 * Replaces old city names using the table `names`. Fields with one city must equal the old name,
 * while comma-separated preferences are compared city by city. No new name is also a key, so
 * running it again changes nothing.
 */
import type { Step } from '.'

/** Places that the choice of cities called by half a name, or by one of former times. */
const names: Record<string, string> = {
  和田地: '和田',
  喀什地: '喀什',
  塔城地: '塔城',
  克孜勒: '克孜勒苏',
  黔东: '黔东南',
  伊犁哈萨克: '伊犁',
  襄樊: '襄阳',
}

export const change: Step = ({ store }) => {
  const basics = store.records('cvBasic')
  const items = store.records('resumeItem')
  for (const [old, name] of Object.entries(names)) {
    basics.find({ nowCityName: old }).forEach(basic => basics.note(basic, { nowCityName: name }))
    basics.find({ targetCityName: old }).forEach(basic => basics.note(basic, { targetCityName: name }))
    items.find({ city: old }).forEach(item => items.note(item, { city: name }))
  }
  const wishes = store.records('userJobInfo')
  for (const wish of wishes.find()) {
    // Only whole entries match: "襄樊,武汉" becomes "襄阳,武汉".
    const preferenceCity = wish.preferenceCity.split(',').map(city => names[city] ?? city).join(',')
    if (preferenceCity !== wish.preferenceCity)
      wishes.note(wish, { preferenceCity })
  }
}
