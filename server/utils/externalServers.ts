import { isLocalhost } from './localhost'

/** Checks the URL of an external server. It may contain a password, so never print it. */
export function isValidServerUrl(address: string, matches: (url: URL) => boolean) {
  try {
    const url = new URL(address)
    const { hostname, username, password, pathname, search, hash } = url
    // If a password contains an unencoded `/`, `?` or `#`, its rest ends up in the path, the query or the hash.
    const isComplete = !pathname.includes('@') && !/^[^=]*@/.test(search) && !hash
    return matches(url) && !!hostname && isComplete && !/[\r\n]/.test(decodeURIComponent(username + password))
  }
  catch {
    return false
  }
}

/** Whether codes and secrets may be sent there: by HTTPS, or to this machine. */
export const isEncryptedOrLocal = ({ protocol, hostname }: URL) =>
  protocol === 'https:' || (protocol === 'http:' && isLocalhost(hostname))
