/** The site that serves the app, the API and the files. `VITE_SITE` sets another one when the app is built. */
const site: string = import.meta.env.VITE_SITE ?? globalThis.location?.origin ?? ''

/** Base address of the API. */
export const host = `${site}/halvorin`
/** Base address of uploaded files. */
export const FILE_URL = `${site}/file/images/`
/** Base address of the pictures in `public/images`. */
export const CDN_FILE_URL = `${site}/images/`
/** Base address of links that users share. */
export const WEIXIN_SHARE_HOST = site
export const WEIXIN_JUMP_HOST = encodeURIComponent(site)
export const WEIXIN_APPID: string = import.meta.env.VITE_WEIXIN_APPID ?? ''

export * from './apiPaths'
