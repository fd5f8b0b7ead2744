import type { OrderTab } from '@domain/money/orders'
import { useNavigation } from '@/platform/pages'
import { stack } from '@/platform/stack'

const listPage = 'pages/user/member/memberList'

/** Returns a function that opens the user's orders in a tab. If the list is open already, it switches to that tab. */
export function useOrderList() {
  const { returnTo } = useNavigation()
  return (tab: OrderTab) => {
    const open = stack.findLast(({ route }) => route.path === listPage)
    if (open)
      open.query.tab = tab
    return returnTo(`/${listPage}`, { from: tab })
  }
}
