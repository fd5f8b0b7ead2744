import type { TutorWithdrawInfo } from '@domain/records'
import { ref } from 'vue'
import { onShow } from '@/platform/pages'
import { http } from '../service'

/** The earnings, loaded whenever the page appears. If this fails, the rest of the page still opens. */
export function useEarnings() {
  const earnings = ref<TutorWithdrawInfo>()
  onShow(async () => {
    earnings.value = (await http.get('app/tutor/tutorwithdrawinfo/getWithdrawInfo')).tutorWithdrawInfoEntity
  })
  return earnings
}
