import type { CareerPlan } from '@domain/records'
import { shallowRef } from 'vue'
import { http } from '@/common/service'
import { onShow, useQuery } from '@/platform/pages'

/**
 * Loads the career plan whose id is in the page's address, again each time the page is shown. `then` loads what depends
 * on the plan. A page with a form passes `read` from `useDraft`.
 */
export function useCareerPlan(
  then?: (plan: CareerPlan) => unknown,
  read = async (request: () => Promise<CareerPlan>, show: (plan: CareerPlan) => unknown) => show(await request()),
) {
  const { careerId = '' } = useQuery()
  const plan = shallowRef<CareerPlan>()
  const load = () => read(
    async () => (await http.get('app/career/getCareerInfoById', { id: careerId })).careerUserInfo,
    (found) => {
      plan.value = found
      return then?.(found)
    },
  )
  onShow(load)
  return { careerId, plan, load }
}
