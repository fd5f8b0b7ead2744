import type { OrderKind } from './orders'
import { useNavigation } from '@/platform/pages'
import { stack } from '@/platform/stack'

const listPage = 'pages/user/member/memberList'

/** Returns a function that opens the user's orders of a kind. If the list is open already, it switches to that kind. */
export function useOrderList() {
  const { returnTo } = useNavigation()
  return (kind: OrderKind) => {
    const open = stack.findLast(({ route }) => route.path === listPage)
    if (open)
      open.query.tab = kind
    return returnTo(`/${listPage}`, { from: kind })
  }
}
