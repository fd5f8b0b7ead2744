/**
 * Whether a host name always means the machine itself. Any web site can point its own name to 127.0.0.1, but not these
 * names.
 */
export const isLocalhost = (host: string) => /^(?:localhost|127\.[\d.]+|\[?::1\]?)$/i.test(host)
