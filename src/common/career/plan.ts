import type { CareerPlan } from '@domain/records'
import { shallowRef } from 'vue'
import { http } from '@/common/service'
import { onShow, useQuery } from '@/platform/pages'

/**
 * The career plan in the page's address, which is loaded again whenever the page is shown. `then` loads what depends on
 * it. A page with a form passes `read` from `useDraft`.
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
