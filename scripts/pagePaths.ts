import type { Plugin } from 'vite'
import type { Route } from '../src/platform/routes'
import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))
const id = '\0page-paths'

/** `virtual:page-paths` names every page. That is all the app must know of most of them when it starts. */
export const pagePaths: Plugin = {
  name: 'page-paths',
  resolveId: name => name === 'virtual:page-paths' ? id : undefined,
  async load(name) {
    if (name !== id)
      return
    const { module } = await runnerImport<{ default: Route[] }>(folder('../src/platform/everyRoute.ts'), {
      configFile: false,
      logLevel: 'error',
      resolve: { alias: { '@domain': folder('../domain'), '@': folder('../src') } },
    })
    return `export default ${JSON.stringify(module.default.map(route => route.path).join(' '))}.split(' ')`
  },
  hotUpdate({ file, modules }) {
    const paths = this.environment.moduleGraph.getModuleById(id)
    return paths && file.endsWith('/routes.ts') ? [...modules, paths] : undefined
  },
}
