import type { Plugin, ViteDevServer } from 'vite'
import { getRequestListener } from '@hono/node-server'

/** `npm run dev`: the API beside the live pages, anew after each change of its code. */
export function api(): Plugin {
  return {
    name: 'velto-api',
    apply: (_, { command }) => command === 'serve' && !process.env.VITEST,
    configureServer(vite: ViteDevServer) {
      let code: any
      let running: any
      vite.middlewares.use(async (request, response, next) => {
        if (!/^\/(?:halvorin|file|desk|look)(?:\/|$|\?)/.test(request.url ?? ''))
          return next()
        try {
          const current = await vite.ssrLoadModule('/server/app.ts')
          if (current !== code) {
            running?.services.store.close()
            running?.services.printer.close()
            running = current.createServer({ data: process.env.DATA ?? 'data', site: vite.resolvedUrls?.local[0] })
            code = current
          }
        }
        catch (fault) {
          console.error(fault)
          response.statusCode = 500
          return response.end(String(fault))
        }
        // Pictures of the app are taken without a sign-in: `scripts/look.ts` asks here for a login.
        if (request.url!.startsWith('/look?tel=')) {
          const { users, sessions } = running.services
          const tel = request.url!.slice('/look?tel='.length)
          return response.end(sessions.start(users.by({ tel }) ?? users.create({ tel })))
        }
        return getRequestListener(running.fetch, { overrideGlobalObjects: false })(request, response)
      })
    },
  }
}
