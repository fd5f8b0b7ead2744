import type { Plugin } from 'vite'
import type { Route } from '../src/platform/routes'
import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))
const id = '\0page-paths'

async function readPaths() {
  const { module } = await runnerImport<{ default: Route[] }>(folder('../src/platform/everyRoute.ts'), {
    configFile: false,
    logLevel: 'error',
    resolve: { alias: { '@domain': folder('../domain'), '@': folder('../src') } },
  })
  return module.default.map(route => route.path).join(' ')
}
let paths: string | undefined

/**
 * Provides the paths of all pages as `virtual:page-paths`. When the app starts, it only needs the complete routes of
 * the tabs, and the paths of all other pages.
 */
export const pagePaths: Plugin = {
  name: 'page-paths',
  async buildStart() {
    // The paths are read before the build. Later, a slow machine might need longer than Vite's timeout of a minute.
    if (this.environment.mode === 'build' && !this.environment.config.build.ssr)
      paths = await readPaths()
  },
  resolveId: name => name === 'virtual:page-paths' ? id : undefined,
  load: async name => name === id ? `export default ${JSON.stringify(paths ?? await readPaths())}.split(' ')` : undefined,
  hotUpdate({ file, modules }) {
    const paths = this.environment.moduleGraph.getModuleById(id)
    return paths && file.endsWith('/routes.ts') ? [...modules, paths] : undefined
  },
}
