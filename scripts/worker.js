// Runs the server's second program from its sources, for `npm run dev` and the tests. Plain JavaScript: Node.js
// starts it.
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
// The next piece of work starts with the new code. The data, which may lie beside it, changes all the time.
vite.watcher.on('change', file => vite.environments.ssr.moduleGraph.getModulesByFile(file) && process.exit())
await vite.ssrLoadModule('/server/worker.ts')
