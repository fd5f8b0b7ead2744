import { addressOf, locate } from './address'
import { closeAndBack, openPage, restartAt } from './pages'
import { firstPage } from './routes'
import { newPage, onNavigation, stack } from './stack'

/**
 * Keeps the browser's address and history in step with the stack: entry n of the history is page n.
 * The stack leads, and the history follows once per change, because going back in it takes a moment.
 */
let depth = 0
/** A page that stands alone has a second entry while something covers it: going back from there stays in the app. */
const isCovered = () => stack.length === 1 && stack[0].covers.size > 0
const wanted = () => stack.length - 1 + Number(isCovered())
let arrived: (() => void) | undefined
let following = false

function travel(steps: number) {
  return new Promise<void>((done) => {
    arrived = done
    history.go(steps)
  })
}

async function follow() {
  sessionStorage.setItem('stack', JSON.stringify(stack.map(addressOf)))
  if (following)
    return
  following = true
  while (depth > wanted()) {
    const steps = wanted() - depth
    await travel(steps)
    depth += steps
  }
  while (depth < wanted())
    history.pushState({ depth: ++depth }, '', addressOf(stack[depth] ?? stack[0]))
  history.replaceState({ depth, covered: isCovered() }, '', addressOf(stack[depth] ?? stack[0]))
  following = false
}

async function moved({ state }: PopStateEvent) {
  if (arrived) {
    arrived()
    arrived = undefined
    return
  }
  const steps = depth - (state?.depth ?? 0)
  depth -= steps
  if (steps <= 0)
    return void (state?.covered ? follow() : openPage(location.pathname + location.search))
  if (!await closeAndBack(steps))
    void follow()
}

/** Opens what the address names; after a reload also the pages below it, each when it is gone back to. */
export async function startAtAddress() {
  const { route, query } = locate(location.pathname + location.search)
  const saved: string[] = JSON.parse(sessionStorage.getItem('stack') ?? '[]')
  depth = history.state?.depth ?? 0
  if (route && depth > 0 && saved.length === depth + Number(!history.state.covered)) {
    for (const below of saved.slice(0, -1).map(one => locate(one)))
      stack.push(newPage(below.route!, below.query))
    void openPage(`/${route.path}`, query)
  }
  else {
    depth = 0
    await restartAt(`/${route?.path ?? firstPage}`, route && query)
  }
  onNavigation(follow)
  void follow()
  addEventListener('popstate', moved)
}
