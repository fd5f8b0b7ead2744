import { hasModel } from '@domain/promotion/commissions'
import { promoterStates } from '@domain/promotion/promoters'
import { http } from '@/common/service'
import { useNavigation } from '@/platform/pages'

/** Returns the promoter's application. Other users are redirected to the step that they have to do first. */
export function usePromoter() {
  const { replacePage } = useNavigation()
  return async () => {
    const { entity } = await http.get('app/kol/kolapply/infoByUserId')
    if (entity?.applyState === promoterStates.approved && hasModel(entity.chareModel))
      return entity
    await replacePage(entity?.applyState === promoterStates.approved ? '/pages/kol/chooseModel' : '/pages/kol/join')
    return undefined
  }
}
