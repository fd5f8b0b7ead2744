import type { createServer } from '@server/app'

/** Calls the server without a page, for whom the token stands, from that address. What there is to say is posted. */
export function callsFrom(token: string, fetch: ReturnType<typeof createServer>['fetch'], address = '127.0.0.1') {
  return async (path: string, body?: object): Promise<any> => {
    const request = { method: body ? 'POST' : 'GET', headers: { token, 'x-forwarded-for': address }, body: body && JSON.stringify(body) }
    return (await fetch(new Request(`http://localhost/halvorin/${path}`, request))).json()
  }
}

/** Pays as a phone does: a channel prepares it, and the phone hands that over to the channel's own app. */
export async function payFrom(post: ReturnType<typeof callsFrom>, { outTradeNo }: { outTradeNo: string }, path = 'alipay/appPay') {
  const prepared = await post(path, { outTradeNo })
  return prepared.code ? prepared : post('payment/confirm', { orderInfo: prepared.orderString })
}
