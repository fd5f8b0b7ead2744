/** A request that got no usable answer. The user hears of it; whatever was typed stays. */
export class ConnectionFault extends Error {
  constructor(message: string, readonly status = 0, readonly quiet = false) {
    super(message)
  }
}

/** `fetch`, which tells of a lost connection as every request does. */
export function reach(address: string, options?: RequestInit) {
  return fetch(address, options).catch((fault) => {
    throw new ConnectionFault(`${address} got no answer: ${fault}`)
  })
}

/** An action that ended because something else went on, such as signing in. Nothing to report. */
export class Cancelled extends Error {}

let tell = (_text: string) => {}
export const onFault = (say: typeof tell) => tell = say

/** The one place where failures end that no page has handled. */
export function report(fault: unknown, text?: string) {
  if (fault instanceof Cancelled)
    return console.info(fault.message)
  console.error(fault)
  if (text)
    tell(text)
  else if (fault instanceof ConnectionFault && !fault.quiet)
    tell('网络不给力，请稍后再试')
}
