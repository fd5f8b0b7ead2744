import type { Plugin, Rolldown } from 'vite'
import { fileURLToPath } from 'node:url'
import { createGenerator } from 'unocss'
import { normalizePath } from 'vite'
import config from '../uno.config.ts'

const source = (name: string) => normalizePath(fileURLToPath(new URL(`../src/${name}`, import.meta.url)))

type GetModule = Rolldown.GetModuleInfo

/** Returns modules with all their imports; `withDynamic` includes dynamic imports. Ignores the table of all routes. */
function neededBy(ids: readonly string[], getModule: GetModule, withDynamic = false) {
  const needed = new Set<string>()
  function add(id: string) {
    if (needed.has(id) || id === source('platform/everyRoute.ts'))
      return
    needed.add(id)
    const { importedIds = [], dynamicallyImportedIds = [] } = getModule(id) ?? {};
    [...importedIds, ...withDynamic ? dynamicallyImportedIds : []].forEach(add)
  }
  ids.forEach(add)
  return needed
}

const memoize = <Result>(make: (getModule: GetModule) => Result) => {
  let cached: Result | undefined
  return (getModule: GetModule) => cached ??= make(getModule)
}
const home = memoize(getModule => neededBy(['main.ts', 'pages/home/home.vue', 'platform/DialogHost.vue'].map(source), getModule))
const tabs = memoize(getModule => neededBy(getModule(source('pages/routes.ts'))?.dynamicallyImportedIds ?? [], getModule))
/**
 * The modules that at least 20 pages use. They share a chunk with the table of all routes. Modules that
 * import the sanitizer for rich text are left out, because the sanitizer alone is half as large as this chunk.
 */
const shared = memoize((getModule) => {
  const everyRoute = source('platform/everyRoute.ts')
  const richText = source('../domain/richText.ts')
  const pages = new Set(getModule(everyRoute)!.importedIds.flatMap(table => getModule(table)!.dynamicallyImportedIds))
  const useCounts = new Map<string, number>()
  pages.forEach(page => neededBy([page], getModule).forEach(id => useCounts.set(id, (useCounts.get(id) ?? 0) + 1)))
  const often = [...useCounts.keys()].filter(id => useCounts.get(id)! >= 20 && !neededBy([id], getModule).has(richText))
  return new Set([everyRoute, ...often])
})
/** Everything that can be shown before the other pages' routes are loaded: the tabs, and what opens on them. */
const initialModules = memoize(getModule => neededBy([source('main.ts')], getModule, true))

/**
 * Assigns modules to chunks. Everything for the home tab is in one file, as forty small ones would take a phone longer.
 * The styles of widgets that no tab shows are in a file for the other pages.
 */
export const firstChunks: Rolldown.CodeSplittingNameFunction = (id, graph) => {
  const getModule = (id: string) => graph.getModuleInfo(id)
  if (/vant.*css/.test(id))
    return initialModules(getModule).has(id) ? 'app' : 'styles'
  // `print.html` and `chat.html` use this chunk, too, so it must not start the app.
  if (id === source('main.ts'))
    return
  if (home(getModule).has(id) || id.includes('modulepreload-polyfill'))
    return 'app'
  if (shared(getModule).has(id))
    return 'parts'
  return tabs(getModule).has(id) && !id.includes('node_modules') ? 'tabs' : undefined
}

let initialCode = ''

/**
 * Puts the styles of the tabs into the head of the app, so that the first load doesn't contain those of other pages.
 */
export const firstStyles: Plugin = {
  name: 'first-styles',
  buildEnd() {
    const getModule = (id: string) => this.getModuleInfo(id)
    // The icons in `paper/header.ts` are only for printed resumes, which the tabs check but don't show.
    const shown = [...initialModules(getModule)].filter(id => !/node_modules|paper\/header/.test(id))
    initialCode = shown.map(id => getModule(id)?.code).join('\n')
  },
  transformIndexHtml: {
    order: 'post',
    async handler(_, { path, server }) {
      if (path !== '/index.html')
        return
      // In development, all styles are loaded at the start.
      if (server)
        return [{ tag: 'script', attrs: { type: 'module', src: '/src/styles.ts' }, injectTo: 'head' }]
      const { css } = await (await createGenerator(config)).generate(initialCode, { minify: true })
      return [{ tag: 'style', children: css, injectTo: 'head' }]
    },
  },
}

/**
 * Lists the files that all pages except the tabs need: the table of all routes, and shared modules. If such a page is
 * opened by a link, the server lets the browser preload them.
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
    const tabs = [...this.getModuleInfo(source('pages/routes.ts'))!.code!.matchAll(/path: ['"](.+?)['"]/g)].map(([, path]) => `/${path}`)
    this.emitFile({ type: 'asset', fileName: 'linked.json', source: JSON.stringify({ files, tabs }) })
  },
}
