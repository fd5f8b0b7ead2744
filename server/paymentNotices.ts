import type { Services } from './services'
import { Hono } from 'hono'
import { receive } from './requests'

/** Where channels tell that somebody has paid. What can't be noted is answered so that it comes again. */
export function paymentNotices({ charges }: Services) {
  const app = new Hono()
  app.post('/:channel', async ({ req, json, text }) => {
    try {
      const { text: body } = await receive(req)
      await charges.hear(req.param('channel'), body, name => req.header(name))
      return text('success')
    }
    catch (fault) {
      console.warn(`A notification of ${req.param('channel')} wasn't taken: ${(fault as Error).message}`)
      return json({ code: 'FAIL', message: '没有收下' }, 400)
    }
  })
  return app
}
