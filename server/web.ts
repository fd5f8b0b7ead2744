import type { Services } from './services'
import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs'
import { extname, join, normalize } from 'node:path'
import { Readable } from 'node:stream'
import { Hono } from 'hono'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain; charset=utf-8',
}

const typeOf = (name: string) => types[extname(name).toLowerCase()] ?? 'application/octet-stream'

/** Uploaded and rendered files. `?name=` hands a file out under that name. */
export function storedFiles({ files, pictures }: Services) {
  const app = new Hono()
  // Pictures of the sample data come with the app.
  app.get('/:folder{sample|banner|badge}/:name', context => context.redirect(`/images/${context.req.param('folder')}/${encodeURIComponent(context.req.param('name'))}`, 301))
  app.get('/:url{template-.+}', async (context) => {
    const picture = await pictures.read(context.req.param('url'))
    return picture
      ? context.body(new Uint8Array(picture), 200, { 'content-type': 'image/webp', 'cache-control': 'public, max-age=86400' })
      : context.text('没有这个模板', 404)
  })
  app.get('/:url', (context) => {
    const file = files.find(context.req.param('url'))
    if (!file)
      return context.text('文件不存在', 404)
    const name = context.req.query('name')
    const bytes = files.read(file)
    return context.body(new Uint8Array(bytes), 200, {
      'content-type': typeOf(file.url),
      'cache-control': 'private, max-age=31536000, immutable',
      ...name && { 'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}` },
    })
  })
  return app
}

/** The names of assets change with what is in them; pictures may be a day old. */
function keptFor(path: string) {
  if (path.startsWith('/assets/'))
    return 'public, max-age=31536000, immutable'
  return path.startsWith('/images/') ? 'public, max-age=86400' : 'no-cache'
}

/** The built app. Every address that is no file is one of its pages. */
export function appFiles(folder = 'dist/app') {
  const app = new Hono()
  const page = join(folder, 'index.html')
  app.get('*', (context) => {
    // Never decoded, so no address leads out of the folder.
    const path = normalize(context.req.path)
    const file = join(folder, path)
    if (extname(path)) {
      if (!existsSync(file) || !statSync(file).isFile())
        return context.text('没有这个文件', 404)
      return context.body(Readable.toWeb(createReadStream(file)) as ReadableStream, 200, {
        'content-type': typeOf(path),
        'cache-control': keptFor(path),
      })
    }
    return existsSync(page) ? context.html(readFileSync(page, 'utf8'), 200, { 'cache-control': 'no-cache' }) : context.text('请先运行 npm start', 503)
  })
  return app
}
