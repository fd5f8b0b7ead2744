import type { Plugin, ViteDevServer } from 'vite'
import type { User } from '../domain/records'
import { getRequestListener } from '@hono/node-server'

/**
 * Whom pictures can be taken as, beside any phone number. The first two are samples who have done much with each
 * other.
 */
const people: Record<string, Partial<User>> = {
  member: { tel: '13800000035', ifLifeMember: 1 },
  tutor: { tel: '13800000036' },
  promoter: { tel: '13800000003', nickName: '陈大使' },
  partner: { tel: '13800000004', nickName: '合作院校学生' },
}

/** `npm run dev`: the API beside the live pages, anew after each change of its code. */
export function api(): Plugin {
  return {
    name: 'velto-api',
    apply: (_, { command }) => command === 'serve' && !process.env.VITEST,
    configureServer(vite: ViteDevServer) {
      let code: any
      let running: any
      vite.httpServer?.on('upgrade', (request, ...rest) => request.url?.startsWith('/halvorin') && running?.services.live.enter(request, ...rest))
      vite.middlewares.use(async (request, response, next) => {
        if (!/^\/(?:halvorin|file|desk|look|images\/template-[^/]+)(?:\/|$|\?)/.test(request.url ?? ''))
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
        if (request.url!.startsWith('/look?as=')) {
          // Before anything is looked up: another picture may be taken at the same moment.
          const { fillWithExamples } = await vite.ssrLoadModule('/tests/examples/index.ts')
          const { aiPoints, personality, users, sessions } = running.services
          const name = request.url!.slice('/look?as='.length)
          const person = people[name] ?? { tel: name }
          const user = users.by({ tel: person.tel }) ?? users.create(person)
          // Their pages have something to show.
          const isNew = !personality.records.count({ key: `interests-${user.id}` })
          if (name in people && isNew) {
            users.records.update(user.id, person)
            fillWithExamples(running.services, user)
          }
          // They can try what costs something.
          if (name in people && aiPoints.balance(user) < 100)
            aiPoints.add(user, 100, '试用')
          return response.end(sessions.start(user))
        }
        return getRequestListener(running.fetch, { overrideGlobalObjects: false })(request, response)
      })
    },
  }
}
