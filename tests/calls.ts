import type { createServer } from '@server/app'

/** Returns a function that calls the API as the user with this token: by POST if there is a body, and else by GET. */
export function callsFrom(token: string, fetch: ReturnType<typeof createServer>['fetch'], address = '127.0.0.1') {
  return async (path: string, body?: object): Promise<any> => {
    const request = { method: body ? 'POST' : 'GET', headers: { token, 'x-forwarded-for': address }, body: body && JSON.stringify(body) }
    return (await fetch(new Request(`http://localhost/halvorin/${path}`, request))).json()
  }
}

/** Pays an order as a phone does: prepares the payment, and confirms it as the app of the payment channel would. */
export async function payFrom(post: ReturnType<typeof callsFrom>, { outTradeNo }: { outTradeNo: string }, path = 'alipay/appPay') {
  const prepared = await post(path, { outTradeNo })
  return prepared.code ? prepared : post('payment/confirm', { orderInfo: prepared.orderString })
}
