import { hasModel } from '@domain/promotion/commissions'
import { http } from '@/common/service'
import { useNavigation } from '@/platform/pages'

/** The application of a promoter who may enter the centre. Everybody else is led to what comes first. */
export function usePromoter() {
  const { replacePage } = useNavigation()
  return async () => {
    const { entity } = await http.get('app/kol/kolapply/infoByUserId')
    if (entity?.applyState === 3 && hasModel(entity.chareModel))
      return entity
    await replacePage(entity?.applyState === 3 ? '/pages/kol/chooseModel' : '/pages/kol/join')
    return undefined
  }
}
