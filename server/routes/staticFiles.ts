import type { Context } from 'hono'
import type { Services } from '../services'
import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs'
import { extname, join, normalize, sep } from 'node:path'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import { networkOf } from '../http/caller'
import { pictureWorkers } from '../services/pictureWorkers'
import { evaluationPoster } from '../services/posters'
import { silentWav } from '../services/questions/silentWav'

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
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.wav': 'audio/wav',
  '.aac': 'audio/aac',
  '.amr': 'audio/amr',
  '.weba': 'audio/webm',
  '.ogg': 'audio/ogg',
  '.webm': 'video/webm',
  '.mp4': 'video/mp4',
  '.txt': 'text/plain; charset=utf-8',
}

/** The file name for a `content-disposition` header. An unencoded ' (O'Neil) would end it. */
export const filenameParameter = (name: string) => `filename*=UTF-8''${encodeURIComponent(name).replaceAll('\'', '%27')}`

/** Serves a file, or the requested range of it: phones load audio and video in ranges. */
export function sendFile(context: Context, path: string, headers: Record<string, string>) {
  const { size } = statSync(path)
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(context.req.header('range') ?? '') ?? []
  // Doesn't open the file for HEAD requests, because nothing would read and close the stream.
  const stream = (options?: { start: number, end: number }) =>
    (context.req.method === 'HEAD' ? null : Readable.toWeb(createReadStream(path, options))) as ReadableStream
  if (!first && !last)
    return context.body(stream(), 200, { ...headers, 'accept-ranges': 'bytes', 'content-length': String(size) })
  // "-500" means the last 500 bytes.
  const start = first ? Number(first) : Math.max(size - Number(last), 0)
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  if (start > end)
    return context.body(null, 416, { 'content-range': `bytes */${size}` })
  return context.body(stream({ start, end }), 206, {
    ...headers,
    'accept-ranges': 'bytes',
    'content-range': `bytes ${start}-${end}/${size}`,
    'content-length': String(end - start + 1),
  })
}

const typeOf = (name: string) => types[extname(name).toLowerCase()] ?? 'application/octet-stream'

/** Serves pictures of resume templates, drawn on their first request, and silent recordings for sample interviews. */
export function templateFiles({ templatePictures }: Services) {
  const app = new Hono()
  app.get('/silence/:clip{\\d{1,2}\\.wav}', (context) => {
    const seconds = Number.parseInt(context.req.param('clip'))
    return context.body(new Uint8Array(silentWav(seconds)), 200, { 'content-type': 'audio/wav', 'cache-control': 'public, max-age=86400' })
  })
  app.get('/:url{template-.+}', async (context) => {
    const picture = await templatePictures.read(context.req.param('url'))
    return picture
      ? context.body(new Uint8Array(picture), 200, { 'content-type': 'image/webp', 'cache-control': 'public, max-age=86400' })
      : context.text('没有这个模板', 404)
  })
  return app
}

/** Serves uploaded and generated files. `?name=` sets the file name for the browser. */
export function storedFiles(services: Services) {
  const { address, ambassadors, covers, files, users } = services
  const app = new Hono()
  // The QR code of an ambassador's invitation.
  app.get('/ambassadorShareQrcode/:name{\\d+\\.jpg}', async (context) => {
    const user = users.get(Number.parseInt(context.req.param('name')))
    if (!user || !ambassadors.of(user))
      return context.text('文件不存在', 404)
    const link = `${address.baseUrlFor(context.req.url)}/pages/school-friend/shareFriendAmbassador?userId=${user.userDesId}`
    const code = await pictureWorkers.run(networkOf(context), 'qrCodePicture', link)
    return context.body(new Uint8Array(code), 200, { 'content-type': 'image/png', 'cache-control': 'private, max-age=86400' })
  })
  // A poster with a buyer's review of a tutor. Reviews are public on the tutor's page.
  app.get('/evaluationShare/:id/:name{\\d+\\.png}', async (context) => {
    const { evaluations, printer, tutors } = services
    const evaluation = evaluations.records.get(context.req.param('id'))
    const tutor = tutors.records.get(/^tutor-(\d+)$/.exec(evaluation?.about ?? '')?.[1])
    if (!evaluation?.userEvaluation || !tutor)
      return context.text('文件不存在', 404)
    const link = `${address.baseUrlFor(context.req.url)}/pages/tutor/tutorDetails?tutorId=${tutor.id}`
    const drawing = evaluationPoster(evaluations.shown(evaluation), tutors.shown(tutor), link)
    const drawn = await printer.drawing(drawing, networkOf(context))
    return context.body(new Uint8Array(drawn), 200, { 'content-type': 'image/png', 'cache-control': 'public, max-age=86400' })
  })
  app.get('/thumbnail/:path{.+}', async (context) => {
    const picture = await services.thumbnails.read(context.req.param('path'))
    return picture
      ? context.body(new Uint8Array(picture), 200, { 'content-type': 'image/jpeg', 'cache-control': 'private, max-age=86400' })
      : context.text('文件不存在', 404)
  })
  // Pictures in `public/images`: those of the sample data, and those that the operator has added.
  app.get('/:folder{[a-z]+}/:name{[\\w-]+\\.(?:svg|png|jpe?g|webp)}', (context, next) => {
    const path = join('public/images', context.req.param('folder'), context.req.param('name'))
    return existsSync(path) ? sendFile(context, path, { 'content-type': typeOf(path), 'cache-control': cacheControlFor('/images/') }) : next()
  })
  app.get('/:url{cover-[\\w-]+}', async (context) => {
    const cover = await covers.read(context.req.param('url').slice('cover-'.length)).catch(() => undefined)
    return cover
      ? context.body(new Uint8Array(cover), 200, { 'content-type': 'image/webp', 'cache-control': 'private, max-age=86400' })
      : context.text('文件不存在', 404)
  })
  // Some clients still add the folder in which the file once was.
  app.on('GET', ['/:url', '/:folder{images|temp_cv_pdf}/:url'], (context) => {
    const file = files.find(context.req.param('url'))
    if (!file)
      return context.text('文件不存在', 404)
    const name = context.req.query('name')
    return sendFile(context, files.path(file), {
      'content-type': typeOf(file.url),
      'cache-control': 'private, max-age=31536000, immutable',
      ...name && { 'content-disposition': `inline; ${filenameParameter(name)}` },
    })
  })
  return app
}

/** Names of assets contain a hash of their content, so they never need to be loaded again. */
function cacheControlFor(path: string) {
  if (path.startsWith('/assets/'))
    return 'public, max-age=31536000, immutable'
  return path.startsWith('/images/') ? 'public, max-age=86400' : 'no-cache'
}

/** The copy of a file that the build has compressed, if the browser accepts its encoding. */
function compressedFile({ req }: Context, file: string) {
  const accepted = req.header('accept-encoding')?.split(/[\s,;]+/) ?? []
  const encoding = [['br', 'br'], ['gzip', 'gz']].find(([name, end]) => accepted.includes(name) && existsSync(`${file}.${end}`))
  return { path: encoding ? `${file}.${encoding[1]}` : file, headers: { vary: 'accept-encoding', ...encoding && { 'content-encoding': encoding[0] } } }
}

/** Identifies the served build: the name of its main script changes with each build. */
export function nameOfBuild(folder = 'dist/app') {
  const page = join(folder, 'index.html')
  return existsSync(page) ? /<script type="module"[^>]* src="([^"]+)"/.exec(readFileSync(page, 'utf8'))?.[1] : undefined
}

/**
 * A `link` header that makes the browser preload the files shared by most pages, while the app itself still loads. The
 * pages of the tab bar don't need these files, and get no header.
 */
function preloadsOf(folder: string) {
  const list = join(folder, 'linked.json')
  const { files, tabs }: Record<string, string[]> = existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : { files: [], tabs: [] }
  const link = files
    .map(file => `</${file}>; rel=${file.endsWith('.js') ? 'modulepreload' : 'preload; as=style'}; crossorigin`)
    .join(', ')
  return (path: string): Record<string, string> =>
    link && path.startsWith('/pages/') && !tabs.includes(path) ? { link } : {}
}

/**
 * Serves the built app. Paths without a file extension are pages: they get `index.html`, with the tags from
 * `headTagsOf` in its head.
 */
export function appFiles(headTagsOf = (_url: string) => '', folder = 'dist/app') {
  const app = new Hono()
  const page = join(folder, 'index.html')
  const preloadHeaders = preloadsOf(folder)
  app.get('*', (context) => {
    // The path stays URL-encoded, so it can't leave the folder.
    const path = normalize(context.req.path).replaceAll(sep, '/')
    const file = extname(path) ? join(folder, path) : page
    if (!statSync(file, { throwIfNoEntry: false })?.isFile())
      return file === page ? context.text('请先运行 npm start', 503) : context.text('没有这个文件', 404)
    const headTags = file === page && headTagsOf(context.req.url)
    if (headTags) {
      const head = '<title>'
      return context.html(readFileSync(page, 'utf8').replace(head, () => headTags + head), 200, {
        'cache-control': cacheControlFor(path),
        ...preloadHeaders(path),
      })
    }
    const { path: servedPath, headers } = compressedFile(context, file)
    return sendFile(context, servedPath, {
      'content-type': typeOf(file),
      'cache-control': cacheControlFor(path),
      ...headers,
      ...file === page && preloadHeaders(path),
    })
  })
  return app
}
