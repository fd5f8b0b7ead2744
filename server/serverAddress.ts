import { isLocalhost } from './localhost'

/** Whether an address that may hold a password can be used. Nobody prints one. */
export function isServer(address: string, isOne: (url: URL) => boolean) {
  try {
    const url = new URL(address)
    const { hostname, username, password, pathname, search, hash } = url
    // The rest of a password with an unencoded / ? or # would stand behind the host.
    const isWhole = !pathname.includes('@') && !/^[^=]*@/.test(search) && !hash
    return isOne(url) && !!hostname && isWhole && !/[\r\n]/.test(decodeURIComponent(username + password))
  }
  catch {
    return false
  }
}

/** Codes and secrets travel there: only on this machine without being encrypted. */
export const isPrivate = ({ protocol, hostname }: URL) =>
  protocol === 'https:' || (protocol === 'http:' && isLocalhost(hostname))
