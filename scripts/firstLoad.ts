import type { Plugin, Rolldown } from 'vite'
import { fileURLToPath } from 'node:url'
import { createGenerator } from 'unocss'
import { normalizePath } from 'vite'
import config from '../uno.config.ts'

const source = (name: string) => normalizePath(fileURLToPath(new URL(`../src/${name}`, import.meta.url)))

type Look = Rolldown.GetModuleInfo

/**
 * These modules and all that they import; `later` adds what they fetch while they run. Routes of other pages end it.
 */
function neededBy(ids: readonly string[], look: Look, later = false) {
  const needed = new Set<string>()
  function need(id: string) {
    if (needed.has(id) || id === source('platform/everyRoute.ts'))
      return
    needed.add(id)
    const { importedIds = [], dynamicallyImportedIds = [] } = look(id) ?? {};
    [...importedIds, ...later ? dynamicallyImportedIds : []].forEach(need)
  }
  ids.forEach(need)
  return needed
}

const once = <Result>(make: (look: Look) => Result) => {
  let made: Result | undefined
  return (look: Look) => made ??= make(look)
}
const home = once(look => neededBy(['main.ts', 'pages/index/index.vue', 'platform/DialogHost.vue'].map(source), look))
const tabs = once(look => neededBy(look(source('pages/routes.ts'))?.dynamicallyImportedIds ?? [], look))
/**
 * What many pages show comes at once with the rows of all pages. What cleans rich text weighs half of that, and comes
 * with those that show some.
 */
const parts = once((look) => {
  const everyRoute = source('platform/everyRoute.ts')
  const richText = source('../domain/richText.ts')
  const pages = new Set(look(everyRoute)!.importedIds.flatMap(table => look(table)!.dynamicallyImportedIds))
  const uses = new Map<string, number>()
  pages.forEach(page => neededBy([page], look).forEach(id => uses.set(id, (uses.get(id) ?? 0) + 1)))
  const shared = [...uses.keys()].filter(id => uses.get(id)! >= 20 && !neededBy([id], look).has(richText))
  return new Set([everyRoute, ...shared])
})
/** All that can show before the routes of the other pages have come: the tabs, and what opens on them. */
const beginning = once(look => neededBy([source('main.ts')], look, true))

/**
 * All that the home tab needs comes in one file: a phone waits longer for forty small ones than for their letters.
 * Styles of widgets that no tab shows come with those of the other pages.
 */
export const firstChunks: Rolldown.CodeSplittingNameFunction = (id, graph) => {
  const look = (id: string) => graph.getModuleInfo(id)
  if (/vant.*css/.test(id))
    return beginning(look).has(id) ? 'app' : 'styles'
  // Other pages than the app take from this file, too: it must not start the app.
  if (id === source('main.ts'))
    return
  if (home(look).has(id) || id.includes('modulepreload-polyfill'))
    return 'app'
  if (parts(look).has(id))
    return 'parts'
  return tabs(look).has(id) && !id.includes('node_modules') ? 'tabs' : undefined
}

let firstCode = ''

/** Writes the styles of the tabs into the head of the app, so that the first load doesn't grow with other pages. */
export const firstStyles: Plugin = {
  name: 'first-styles',
  buildEnd() {
    const look = (id: string) => this.getModuleInfo(id)
    firstCode = [...beginning(look)].filter(id => !id.includes('node_modules')).map(id => look(id)?.code).join('\n')
  },
  transformIndexHtml: {
    order: 'post',
    async handler(_, { path, server }) {
      if (path !== '/index.html')
        return
      // While one develops, all styles are there from the start.
      if (server)
        return [{ tag: 'script', attrs: { type: 'module', src: '/src/styles.ts' }, injectTo: 'head' }]
      const { css } = await (await createGenerator(config)).generate(firstCode, { minify: true })
      return [{ tag: 'style', children: css, injectTo: 'head' }]
    },
  },
}

/**
 * All pages but the tabs need the rows of all pages, with what many show. The server names these files beside a page
 * that is opened by a link, so that they come together with the app and not after it.
 */
export const linkedFiles: Plugin = {
  name: 'linked-files',
  enforce: 'post',
  apply: (_, { command, isSsrBuild }) => command === 'build' && !isSsrBuild,
  generateBundle(_, bundle) {
    const files = Object.values(bundle).flatMap(file =>
      file.type === 'chunk' && ['platform/everyRoute.ts', 'styles.ts'].some(name => file.moduleIds.includes(source(name)))
        ? [file.fileName, ...file.viteMetadata?.importedCss ?? []]
        : [])
    const tabs = this.getModuleInfo(source('pages/routes.ts'))!.dynamicallyImportedIds.map(id => id.slice(source('').length - 1).replace('.vue', ''))
    this.emitFile({ type: 'asset', fileName: 'linked.json', source: JSON.stringify({ files, tabs }) })
  },
}
