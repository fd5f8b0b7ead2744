import type { OrderKind } from './orders'
import { useNavigation } from '@/platform/pages'
import { stack } from '@/platform/stack'

const list = 'pages/user/member/memberList'

/** Leads to one's orders of a kind, also where others were looked at in the list that is open below. */
export function useOrderList() {
  const { returnTo } = useNavigation()
  return (kind: OrderKind) => {
    const open = stack.findLast(({ route }) => route.path === list)
    if (open)
      open.query.tab = kind
    return returnTo(`/${list}`, { from: kind })
  }
}
