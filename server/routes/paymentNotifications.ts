import type { Services } from '../services'
import { Hono } from 'hono'
import { receive } from '../http/requests'

/** Receives payment notifications of Alipay and WeChat Pay. After an error status they send them again. */
export function paymentNotifications({ charges }: Services) {
  const app = new Hono()
  app.post('/:channel', async ({ req, json, text }) => {
    try {
      const { text: body } = await receive(req)
      await charges.handleNotification(req.param('channel'), body, name => req.header(name))
      return text('success')
    }
    catch (fault) {
      console.warn(`A notification of ${req.param('channel')} wasn't accepted: ${(fault as Error).message}`)
      return json({ code: 'FAIL', message: '没有收下' }, 400)
    }
  })
  return app
}
