import { isPaidBySchool } from '@domain/aiPayment'
import { priceNote } from '@domain/personality/tests'
import { computed, ref } from 'vue'
import { isLoggedIn } from '@/common/login'
import { http } from '@/common/service'
import { onShow } from '@/platform/pages'

/**
 * A note on the price of a test. Call `update` again when a student has named their school, which may pay for the
 * report. `homework` is the id in a link from a school.
 */
export function usePriceNote(homework = '') {
  const paidBySchool = ref(isLoggedIn() || homework ? undefined : false)
  async function update() {
    if (!isLoggedIn())
      return
    const options = await http.get('app/user/getUserHomepageAndPersonalityNumV2')
    // Users who can unlock the report for free see no price.
    const isFree = options.userEquityNum > 0 || (!!options.user.ifLifeMember && options.user.personalityNum > 0)
    paidBySchool.value = isPaidBySchool(options) || (isFree ? undefined : false)
  }
  onShow(update)
  const notes = { true: '答题免费，报告由学校付费', false: priceNote, undefined: '答题免费' }
  return { note: computed(() => notes[`${paidBySchool.value}`]), update }
}
