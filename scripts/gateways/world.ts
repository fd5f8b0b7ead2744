import type { HttpBindings } from '@hono/node-server'
import type { Context } from 'hono'
import type { Charges } from './charges'
import type { Call, Faults } from './faults'
import type { Keys } from './keys'
import type { Notices } from './notices'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'

/** What both channels of payment share. */
export interface World {
  url: string
  keys: Keys
  charges: Charges
  faults: Faults
  notices: Notices
  answering: ReturnType<typeof answeringWith>
}

export const isWechat = ({ req }: Context) => /MicroMessenger/i.test(req.header('User-Agent') ?? '')

/** Does what a call asks for, and answers, unless the answer is to be lost or late. */
export const answeringWith = (faults: Faults) => async (context: Context, call: Call, act: () => Response) => {
  const fault = faults.take('answer', call)
  const response = act()
  if (fault === 'lost') {
    (context.env as HttpBindings).outgoing.destroy()
    return RESPONSE_ALREADY_SENT
  }
  if (fault)
    await faults.hold(fault)
  return response
}
