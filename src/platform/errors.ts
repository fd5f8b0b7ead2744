import { message, toast } from './dialogs'

/** The fields of a loading page that say why the page has no content. */
interface LoadingPage {
  refusal?: string
  needsLogin?: boolean
}

/** The server has refused a request, with a message for the user. */
export class Refused extends Error {
  override name = 'Refused'

  /**
   * `page` is set if it was still loading: it then shows the message in place of its content. `reply` is the whole
   * response, which contains more data with some codes.
   */
  constructor(message: string, readonly code = 1, readonly page?: LoadingPage, readonly reply?: any) {
    super(message)
  }
}

/** A request got no usable response. The user sees a notice, unless it is `quiet`. */
export class ConnectionError extends Error {
  constructor(message: string, readonly status = 0, readonly quiet = false) {
    super(message)
  }
}

/** `fetch` that throws a `ConnectionError` when there is no connection. */
export function fetchOrFail(address: string, options?: RequestInit) {
  return fetch(address, options).catch((error) => {
    throw new ConnectionError(`${address} got no response: ${error}`)
  })
}

/** Ends an action without a message to the user, for example because the sign-in page has opened. */
export class Cancelled extends Error {
  override name = 'Cancelled'

  /** `page` is set if it was loading content that is only for signed-in users. */
  constructor(message: string, readonly page?: LoadingPage) {
    super(message)
  }
}

/** Handles every error that no page has caught. */
export function reportError(error: unknown) {
  if (error instanceof Cancelled) {
    if (error.page)
      error.page.needsLogin = true
    return console.info(error.message)
  }
  if (error instanceof Refused)
    return error.page ? void (error.page.refusal = error.message) : message(error.message)
  console.error(error)
  if (error instanceof ConnectionError && !error.quiet)
    toast(error.status < 500 ? '网络不给力，请稍后再试' : '服务异常，请稍后再试！')
}
