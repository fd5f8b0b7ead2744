import { isPaidBySchool } from '@domain/making'
import { priceNote } from '@domain/personality/tests'
import { computed, ref } from 'vue'
import { isLoggedIn } from '@/common/login'
import { http } from '@/common/service'
import { onShow } from '@/platform/pages'

/**
 * What a test costs. `look` again once a student has shown which school they are at: that may pay for them, and for
 * a guest who has come by its `homework`.
 */
export function usePriceNote(homework = '') {
  const paidBySchool = ref(isLoggedIn() || homework ? undefined : false)
  async function look() {
    if (!isLoggedIn())
      return
    const means = await http.get('app/user/getUserHomepageAndPersonalityNumV2')
    // Whoever has a right of their own, or a lifetime member's, is told no price.
    const ownsOne = means.userEquityNum > 0 || (!!means.user.ifLifeMember && means.user.personalityNum > 0)
    paidBySchool.value = isPaidBySchool(means) || (ownsOne ? undefined : false)
  }
  onShow(look)
  const notes = { true: '答题免费，报告由学校付费', false: priceNote, undefined: '答题免费' }
  return { note: computed(() => notes[`${paidBySchool.value}`]), look }
}
