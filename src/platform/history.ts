import type { OpenPage } from './stack'
import { addressOf, locate } from './address'
import { endComposition } from './inputMethods'
import { pagesLeft } from './otherSites'
import { closeAndBack, openPage, restartAt } from './pages'
import { firstPage, isTab } from './routes'
import { newPage, onNavigation, stack } from './stack'
import { ifStorageAllowed } from './storage'

/**
 * Keeps the browser's address and history in step with the stack: entry n of the history is page n.
 * The stack leads, and the history follows once per change, because going back in it takes a moment.
 */
let depth = 0
/** The page by which the app was entered: going back from there leaves the app, as it does from a tab. */
let entrance: OpenPage | undefined
const leadsOut = (page: OpenPage) => !page.covers.size && (page === entrance || isTab(page.route.path))
/** Any other page that stands alone has a second entry, so that going back stays in the app. */
const isHeld = () => stack.length === 1 && !leadsOut(stack[0])
const wanted = () => stack.length - 1 + Number(isHeld())
let arrived: (() => void) | undefined
let following = false

/** The app's own entries alone: `history.go` also counts what was opened in a frame. Older browsers lack it. */
interface OwnEntries {
  currentEntry: { index: number }
  entries: () => { key: string }[]
  traverseTo: (key: string) => unknown
}

function travel(steps: number) {
  const { navigation } = window as { navigation?: OwnEntries }
  const entry = frames.length ? navigation?.entries()[navigation.currentEntry.index + steps] : undefined
  return new Promise<void>((done) => {
    arrived = done
    entry ? navigation!.traverseTo(entry.key) : history.go(steps)
  })
}

async function follow() {
  ifStorageAllowed(() => sessionStorage.setItem('stack', JSON.stringify(stack.map(addressOf))))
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
  history.replaceState({ depth, held: isHeld() }, '', addressOf(stack[depth] ?? stack[0]))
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
    return void (state?.held ? follow() : openPage(location.pathname + location.search))
  await endComposition()
  if (!await closeAndBack(steps))
    void follow()
}

/** Opens what the address names; after a reload also the pages below it, each when it is gone back to. */
export async function startAtAddress() {
  const { route, query } = locate(location.pathname + location.search)
  const left = pagesLeft(route, query)
  // Earlier entries are loaded anew by whoever goes back to them: the open pages get new ones. Before them lies the
  // other site.
  if (left)
    history.replaceState({ depth: 0, held: true }, '', left[0])
  const saved: string[] = left ?? JSON.parse(ifStorageAllowed(() => sessionStorage.getItem('stack')) ?? '[]')
  depth = history.state?.depth ?? 0
  if (route && (left || (depth > 0 && saved.length === depth + Number(!history.state.held)))) {
    for (const below of saved.slice(0, -1).map(one => locate(one)))
      stack.push(newPage(below.route!, below.query))
    void openPage(`/${route.path}`, query)
  }
  else {
    depth = 0
    // The plain address of the site brings its origin along, too.
    await restartAt(`/${route?.path ?? firstPage}`, query)
  }
  if (!history.state?.held)
    entrance = stack[0]
  onNavigation(follow)
  void follow()
  addEventListener('popstate', moved)
}
