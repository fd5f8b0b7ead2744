// Runs `server/worker.ts` from its source, for `npm run dev` and the tests. Plain JavaScript, as Node.js runs it
// directly.
import { resolve } from 'node:path'
import process from 'node:process'
import { createServer } from 'vite'

const vite = await createServer({
  configFile: false,
  logLevel: 'error',
  appType: 'custom',
  resolve: { alias: { '@domain': resolve('domain') } },
  server: { middlewareMode: true, ws: false, watch: process.env.VITEST ? null : {} },
  optimizeDeps: { noDiscovery: true },
})
// Ends after a change of the code, so that the next task uses the new one. Other files, such as the data, are ignored.
vite.watcher.on('change', file => vite.environments.ssr.moduleGraph.getModulesByFile(file) && process.exit())
await vite.ssrLoadModule('/server/worker.ts')
