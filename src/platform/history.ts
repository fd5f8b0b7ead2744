import type { OpenPage } from './stack'
import { addressOf, resolveAddress } from './address'
import { popSavedPages } from './externalSites'
import { endComposition } from './inputMethods'
import { closeAndBack, openPage, restartAt } from './pages'
import { firstPage, isTab } from './routes'
import { newPage, onNavigation, stack } from './stack'
import { ifStorageAllowed } from './storage'

// Keeps the browser's address and history in sync with the stack of pages: history entry n belongs to page n. The stack
// changes first. The history follows asynchronously, because going back in it takes a moment.

/** The index of the current history entry. */
let depth = 0
/** The first page that was opened. Going back from there leaves the app, as it does from a tab. */
let entryPage: OpenPage | undefined
const backLeavesApp = (page: OpenPage) => !page.popups.size && (page === entryPage || isTab(page.route.path))
/** Whether the only open page has a second history entry, so that going back doesn't leave the app. */
const hasExtraEntry = () => stack.length === 1 && !backLeavesApp(stack[0])
const targetDepth = () => stack.length - 1 + Number(hasExtraEntry())
/** Resolves the promise of `travel`, which waits for its `popstate` event. */
let onTravelled: (() => void) | undefined
let isSyncing = false

/** The Navigation API, which older browsers lack. Unlike `history.go`, it skips entries of pages within frames. */
interface Navigation {
  currentEntry: { index: number }
  entries: () => { key: string }[]
  traverseTo: (key: string) => unknown
}

function travel(steps: number) {
  const { navigation } = window as { navigation?: Navigation }
  const entry = frames.length ? navigation?.entries()[navigation.currentEntry.index + steps] : undefined
  return new Promise<void>((done) => {
    onTravelled = done
    entry ? navigation!.traverseTo(entry.key) : history.go(steps)
  })
}

async function syncHistory() {
  ifStorageAllowed(() => sessionStorage.setItem('stack', JSON.stringify(stack.map(addressOf))))
  if (isSyncing)
    return
  isSyncing = true
  while (depth > targetDepth()) {
    const steps = targetDepth() - depth
    await travel(steps)
    depth += steps
  }
  while (depth < targetDepth())
    history.pushState({ depth: ++depth }, '', addressOf(stack[depth] ?? stack[0]))
  // `held` marks the extra entry.
  history.replaceState({ depth, held: hasExtraEntry() }, '', addressOf(stack[depth] ?? stack[0]))
  isSyncing = false
}

async function handlePopState({ state }: PopStateEvent) {
  if (onTravelled) {
    onTravelled()
    onTravelled = undefined
    return
  }
  const steps = depth - (state?.depth ?? 0)
  depth -= steps
  if (steps <= 0)
    return void (state?.held ? syncHistory() : openPage(location.pathname + location.search))
  await endComposition()
  if (!await closeAndBack(steps))
    void syncHistory()
}

/** Opens the page that the address names. After a reload the pages below it are restored, too. */
export async function startAtAddress() {
  const { route, query } = resolveAddress(location.pathname + location.search)
  const pagesBefore = popSavedPages(route, query)
  // The user returns from another site. The restored pages get new history entries, which begin at this one.
  if (pagesBefore)
    history.replaceState({ depth: 0, held: true }, '', pagesBefore[0])
  const saved: string[] = pagesBefore ?? JSON.parse(ifStorageAllowed(() => sessionStorage.getItem('stack')) ?? '[]')
  depth = history.state?.depth ?? 0
  if (route && (pagesBefore || (depth > 0 && saved.length === depth + Number(!history.state.held)))) {
    for (const below of saved.slice(0, -1).map(address => resolveAddress(address)))
      stack.push(newPage(below.route!, below.query))
    void openPage(`/${route.path}`, query)
  }
  else {
    depth = 0
    // The query is kept even if no page has this path: it may say who shared the link.
    await restartAt(`/${route?.path ?? firstPage}`, query)
  }
  if (!history.state?.held)
    entryPage = stack[0]
  onNavigation(syncHistory)
  void syncHistory()
  addEventListener('popstate', handlePopState)
}
