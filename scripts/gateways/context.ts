import type { HttpBindings } from '@hono/node-server'
import type { Context } from 'hono'
import type { Charges } from './charges'
import type { Call, Faults } from './faults'
import type { Keys } from './keys'
import type { Notifications } from './notifications'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'

/** What the simulations of Alipay and WeChat Pay share. */
export interface GatewayContext {
  url: string
  keys: Keys
  charges: Charges
  faults: Faults
  notifications: Notifications
  respond: ReturnType<typeof replyWith>
}

export const isWechat = ({ req }: Context) => /MicroMessenger/i.test(req.header('User-Agent') ?? '')

/** Processes a call and sends the reply, unless a fault delays or drops it. */
export const replyWith = (faults: Faults) => async (context: Context, call: Call, createReply: () => Response) => {
  const fault = faults.take('answer', call)
  const response = createReply()
  if (fault === 'lost') {
    (context.env as HttpBindings).outgoing.destroy()
    return RESPONSE_ALREADY_SENT
  }
  if (fault)
    await faults.hold(fault)
  return response
}
