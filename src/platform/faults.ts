import { message, toast } from './dialogs'

/** Whatever asks the server for something, and can show what came instead. */
interface Asker {
  refusal?: string
  needsLogin?: boolean
}

/** The server's "no", with a reason that the user is meant to read. */
export class Refused extends Error {
  override name = 'Refused'

  /**
   * `page` asked for this to show something at all, and has nothing to show now. Where a code says how it goes on,
   * `reply` holds what came with it.
   */
  constructor(message: string, readonly code = 1, readonly page?: Asker, readonly reply?: any) {
    super(message)
  }
}

/** A request that got no usable answer. The user hears of it; whatever was typed stays. */
export class ConnectionFault extends Error {
  constructor(message: string, readonly status = 0, readonly quiet = false) {
    super(message)
  }
}

/** `fetch`, which tells of a lost connection as every request does. */
export function fetchOrFail(address: string, options?: RequestInit) {
  return fetch(address, options).catch((fault) => {
    throw new ConnectionFault(`${address} got no answer: ${fault}`)
  })
}

/** An action that ended because something else went on, such as signing in. Nothing to report. */
export class Cancelled extends Error {
  override name = 'Cancelled'

  /** `page` was loading, and shows this to members alone. */
  constructor(message: string, readonly page?: Asker) {
    super(message)
  }
}

/** The one place where failures end that no page has handled. */
export function reportError(fault: unknown) {
  if (fault instanceof Cancelled) {
    if (fault.page)
      fault.page.needsLogin = true
    return console.info(fault.message)
  }
  if (fault instanceof Refused)
    return fault.page ? void (fault.page.refusal = fault.message) : message(fault.message)
  console.error(fault)
  if (fault instanceof ConnectionFault && !fault.quiet)
    toast(fault.status < 500 ? '网络不给力，请稍后再试' : '服务异常，请稍后再试！')
}
