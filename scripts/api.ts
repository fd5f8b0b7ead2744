import type { Plugin, ViteDevServer } from 'vite'
import type { User } from '../domain/records'
import type { Services } from '../server/services'
import { getRequestListener } from '@hono/node-server'

/** The names that `npm run look -- --as` accepts besides phone numbers. The first two are from the sample data. */
const people: Record<string, Partial<User> & Pick<User, 'tel'>> = {
  member: { tel: '13800000035', ifLifeMember: 1 },
  tutor: { tel: '13800000036' },
  promoter: { tel: '13800000003', nickName: '陈大使' },
  partner: { tel: '13800000004', nickName: '合作院校学生' },
}

/** Serves the API in `npm run dev`, and restarts it after each change of its code. */
export function api(): Plugin {
  return {
    name: 'velto-api',
    apply: (_, { command }) => command === 'serve' && !process.env.VITEST,
    configureServer(vite: ViteDevServer) {
      let loadedModule: any
      let server: any
      vite.httpServer?.on('upgrade', (request, ...rest) => request.url?.startsWith('/halvorin') && server?.services.live.acceptConnection(request, ...rest))
      vite.middlewares.use(async (request, response, next) => {
        if (!/^\/(?:halvorin|file|desk|look|images\/template-[^/]+)(?:\/|$|\?)/.test(request.url ?? ''))
          return next()
        try {
          const module = await vite.ssrLoadModule('/server/app.ts')
          if (module !== loadedModule) {
            server?.services.store.close()
            server?.services.printer.close()
            server = module.createServer({ data: process.env.DATA ?? 'data', site: vite.resolvedUrls?.local[0] })
            loadedModule = module
          }
        }
        catch (fault) {
          console.error(fault)
          response.statusCode = 500
          return response.end(String(fault))
        }
        // `scripts/look.ts` gets a session token here, as it can't sign in itself.
        if (request.url!.startsWith('/look?as=')) {
          // Imported before anything is looked up, as another request may run meanwhile.
          const { fillWithExamples } = await vite.ssrLoadModule('/tests/examples/index.ts')
          const { aiPoints, personalityTests, users, sessions } = server.services as Services
          const name = request.url!.slice('/look?as='.length)
          const person = people[name] ?? { tel: name }
          const user = users.by({ tel: person.tel }) ?? users.create(person)
          // Users from `people` get example content for every page.
          const isNew = !personalityTests.records.count({ key: `interests-${user.id}` })
          if (name in people && isNew) {
            users.records.update(user.id, person)
            fillWithExamples(server.services, user)
          }
          // Users from `people` get AI points to try paid features.
          if (name in people && aiPoints.balance(user) < 100)
            aiPoints.add(user, 100, '试用')
          return response.end(sessions.start(user))
        }
        return getRequestListener(server.fetch, { overrideGlobalObjects: false })(request, response)
      })
    },
  }
}
