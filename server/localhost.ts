/** Whether a machine calls itself so. Any web site can have its own name lead here, but none of these. */
export const isLocalhost = (host: string) => /^(?:localhost|127\.[\d.]+|\[?::1\]?)$/i.test(host)
