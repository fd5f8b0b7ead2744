/*
 * Starts one HTTP server on localhost and mounts the simulated services on it. Both payment
 * services and the cashier work on one context with the keys, charges, faults and notifications,
 * so a trade created through a payment page can also be found, paid and listed from outside. A
 * caller can import the start function and use the object it returns, or run the file as a script
 * and use `/pay`, `/faults` and `/ledger` for the same actions. The server must listen before the
 * services are built, because its port is part of the URL they are given.
 */
import type { AddressInfo } from 'node:net'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { alipay } from './gateways/alipay'
import { appId } from './gateways/alipayRequests'
import { Charges, hasEnded } from './gateways/charges'
import { replyWith } from './gateways/context'
import { Faults } from './gateways/faults'
import { keysIn } from './gateways/keys'
import { Notifications } from './gateways/notifications'
import { account, secret, appId as wechatApp } from './gateways/officialAccount'
import { wechatCashier } from './gateways/wechatCashier'
import { apiKey, wechatPay } from './gateways/wechatPay'
import { merchant } from './gateways/wechatPayRequests'

/**
 * Simulates Alipay, WeChat Pay and the official account, with the same strict checks. Payments can thus be tried
 * without a contract. `keys` is the folder of the keys, which are created if it is empty.
 */
export async function startGateways({ port = 0, keys: folder = mkdtempSync(join(tmpdir(), 'keys-')) } = {}) {
  const app = new Hono()
  const server = serve({ fetch: app.fetch, port, hostname: 'localhost' })
  // With port 0, the system picks a free port, which is known only after `listening`. From here to
  // the last route there must be no `await`: a request in between would find no route, and Hono
  // accepts no new routes after its first match.
  await new Promise((resolve, reject) => server.once('listening', resolve).once('error', reject))
  const host = `localhost:${(server.address() as AddressInfo).port}`
  const url = `http://${host}`

  const keys = keysIn(folder, merchant)
  const charges = new Charges()
  const faults = new Faults()
  const notifications = new Notifications(faults)
  const context = { url, keys, charges, faults, notifications, respond: replyWith(faults) }
  const officialAccount = account(url)
  const alipaySimulation = alipay(context)
  const wechatSimulation = wechatPay(context)
  const cashier = wechatCashier(context, wechatSimulation, officialAccount)

  const ledger = () => charges.list().map(({ number, channel, kind, amount, state, refunds }) => ({
    number,
    channel,
    kind,
    amount,
    state,
    refunds: refunds.map(({ number, amount, state }) => ({ number, amount, state })),
  }))

  /** Pays a charge, which is given by its payment URL or its number. For Alipay, returns where the buyer goes next. */
  function pay(charge: string) {
    // The order matters: an Alipay payment URL also contains `://`, so it must be recognized
    // before the general test for a URL. What is no URL at all is taken as a charge number.
    if (charge.includes('/gateway.do?'))
      return alipaySimulation.payAddress(charge)
    if (charge.includes('://'))
      return cashier.payAddress(charge)
    const found = charges.find({ number: charge, state: 'open' })
    if (!found || hasEnded(found))
      throw new Error('没有可付款的订单。支付宝的交易在打开付款页后才有。')
    return (found.channel === 'alipay' ? alipaySimulation : wechatSimulation).pay(found)
  }

  for (const part of [officialAccount, alipaySimulation, wechatSimulation, cashier])
    app.route('/', part.app)
  // The bundled browser has no Chinese font.
  app.get('/fonts/*', serveStatic({ root: 'node_modules/@fontsource/noto-sans-sc', rewriteRequestPath: path => path.slice(6) }))
  app.get('/ledger', ({ json }) => json(ledger()))
  // Paying an Alipay trade by its number gives no next address, so `next` is undefined and the
  // reply is `{}`. A payment that throws is answered with 409 and its message.
  app.post('/pay', async ({ req, json }) => {
    const { charge } = await req.json()
    try {
      return json({ next: pay(String(charge)) })
    }
    catch (fault) {
      return json({ message: (fault as Error).message }, 409)
    }
  })
  app.post('/faults', async ({ req, json }) => {
    try {
      faults.add(await req.json())
      return json({})
    }
    catch (fault) {
      return json({ message: (fault as Error).message }, 400)
    }
  })
  app.delete('/faults', ({ json }) => {
    faults.clear()
    return json({})
  })

  // `fail` and `clear` are handed out without their object, so `Faults` has to define them in a
  // way that works when detached. `KEYS` is made absolute, so the server can run in another
  // folder.
  return {
    url,
    /** The environment variables for the server. */
    settings: {
      ALIPAY: `http://${appId}@${host}/gateway.do`,
      WECHAT_PAY: `http://${merchant}:${apiKey}@${host}`,
      WECHAT: `http://${wechatApp}:${secret}@${host}`,
      KEYS: resolve(folder),
    },
    keys,
    pay,
    ledger,
    fail: faults.add,
    clear: faults.clear,
    close() {
      notifications.close()
      server.close()
    },
  }
}

// Holds only if the file is run directly, so an import starts nothing.
if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  // `parseArgs` returns text, hence the conversion of the port. The default folder is fixed, so
  // later runs find the same keys, unlike the temporary folder of `startGateways`.
  const { values: { port, keys } } = parseArgs({
    options: { port: { type: 'string', default: '9100' }, keys: { type: 'string', default: 'data/keys' } },
  })
  const { settings } = await startGateways({ port: Number(port), keys }).catch((fault) => {
    console.error(fault.code === 'EADDRINUSE' ? `Port ${port} is taken. Name another one with --port.` : fault.message)
    process.exit(1)
  })
  // One line of `NAME=value` pairs, which can be put in front of a command.
  console.log(Object.entries(settings).map(setting => setting.join('=')).join(' '))
}
