import type { Context } from 'hono'
import type { Services } from './services'
import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs'
import { extname, join, normalize, sep } from 'node:path'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import { networkOf } from './caller'
import { painter } from './services/painter'
import { evaluationPoster } from './services/posters'
import { silence } from './services/questions/recordings'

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

/** The name of a file as browsers read it beside it: an ' in O'Neil would end it. */
export const fileNamed = (name: string) => `filename*=UTF-8''${encodeURIComponent(name).replaceAll('\'', '%27')}`

/** A file, or the part of it that is asked for: phones play recordings and films piece by piece. */
export function handOut(context: Context, path: string, headers: Record<string, string>) {
  const { size } = statSync(path)
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(context.req.header('range') ?? '') ?? []
  // Whoever asks only whether it is there reads nothing: a file that is opened for them would stay open.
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

/** Pictures of templates, drawn when they are first asked for. */
export function templateFiles({ pictures }: Services) {
  const app = new Hono()
  app.get('/silence/:clip{\\d{1,2}\\.wav}', (context) => {
    const seconds = Number.parseInt(context.req.param('clip'))
    return context.body(new Uint8Array(silence(seconds)), 200, { 'content-type': 'audio/wav', 'cache-control': 'public, max-age=86400' })
  })
  app.get('/:url{template-.+}', async (context) => {
    const picture = await pictures.read(context.req.param('url'))
    return picture
      ? context.body(new Uint8Array(picture), 200, { 'content-type': 'image/webp', 'cache-control': 'public, max-age=86400' })
      : context.text('没有这个模板', 404)
  })
  return app
}

/** Uploaded and rendered files. `?name=` hands a file out under that name. */
export function storedFiles(services: Services) {
  const { address, ambassadors, covers, files, users } = services
  const app = new Hono()
  // Where an ambassador's invitation leads, to be scanned.
  app.get('/ambassadorShareQrcode/:name{\\d+\\.jpg}', async (context) => {
    const user = users.get(Number.parseInt(context.req.param('name')))
    if (!user || !ambassadors.of(user))
      return context.text('文件不存在', 404)
    const link = `${address.of(context.req.url)}/pages/school-friend/shareFriendAmbassador?userId=${user.userDesId}`
    const code = await painter.run(networkOf(context), 'codePicture', link)
    return context.body(new Uint8Array(code), 200, { 'content-type': 'image/png', 'cache-control': 'private, max-age=86400' })
  })
  // What a buyer has said about a tutor, as a poster: tutors' pages show it to everybody.
  app.get('/evaluationShare/:id/:name{\\d+\\.png}', async (context) => {
    const { evaluations, printer, tutors } = services
    const evaluation = evaluations.records.get(context.req.param('id'))
    const tutor = tutors.records.get(/^tutor-(\d+)$/.exec(evaluation?.about ?? '')?.[1])
    if (!evaluation?.userEvaluation || !tutor)
      return context.text('文件不存在', 404)
    const link = `${address.of(context.req.url)}/pages/tutor/tutorDetails?tutorId=${tutor.id}`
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
  // Pictures of the sample data, and of an operator's own companies, come with the app.
  app.get('/:folder{[a-z]+}/:name{[\\w-]+\\.(?:svg|png|jpe?g|webp)}', (context, next) => {
    const path = join('public/images', context.req.param('folder'), context.req.param('name'))
    return existsSync(path) ? handOut(context, path, { 'content-type': typeOf(path), 'cache-control': keptFor('/images/') }) : next()
  })
  app.get('/:url{cover-[\\w-]+}', async (context) => {
    const cover = await covers.read(context.req.param('url').slice('cover-'.length)).catch(() => undefined)
    return cover
      ? context.body(new Uint8Array(cover), 200, { 'content-type': 'image/webp', 'cache-control': 'private, max-age=86400' })
      : context.text('文件不存在', 404)
  })
  // Some callers name the folder in which the file once stood.
  app.on('GET', ['/:url', '/:folder{images|temp_cv_pdf}/:url'], (context) => {
    const file = files.find(context.req.param('url'))
    if (!file)
      return context.text('文件不存在', 404)
    const name = context.req.query('name')
    return handOut(context, files.path(file), {
      'content-type': typeOf(file.url),
      'cache-control': 'private, max-age=31536000, immutable',
      ...name && { 'content-disposition': `inline; ${fileNamed(name)}` },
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

/** A file as the build has compressed it, for a browser that reads that. */
function compressed({ req }: Context, file: string) {
  const read = req.header('accept-encoding')?.split(/[\s,;]+/) ?? []
  const way = [['br', 'br'], ['gzip', 'gz']].find(([name, end]) => read.includes(name) && existsSync(`${file}.${end}`))
  return { path: way ? `${file}.${way[1]}` : file, headers: { vary: 'accept-encoding', ...way && { 'content-encoding': way[0] } } }
}

/** What the app that is served here calls itself: the name of its first script changes with each build. */
export function nameOfBuild(folder = 'dist/app') {
  const page = join(folder, 'index.html')
  return existsSync(page) ? /<script type="module"[^>]* src="([^"]+)"/.exec(readFileSync(page, 'utf8'))?.[1] : undefined
}

/**
 * What a page that was opened by a link needs beside the app, as a header that lets the browser fetch both at once. The
 * tabs do without.
 */
function fetchedAhead(folder: string) {
  const list = join(folder, 'linked.json')
  const { files, tabs }: Record<string, string[]> = existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : { files: [], tabs: [] }
  const link = files
    .map(file => `</${file}>; rel=${file.endsWith('.js') ? 'modulepreload' : 'preload; as=style'}; crossorigin`)
    .join(', ')
  return (path: string): Record<string, string> =>
    link && path.startsWith('/pages/') && !tabs.includes(path) ? { link } : {}
}

/** The built app. Every address that is no file is one of its pages, whose head may have lines of its own. */
export function appFiles(linesOf = (_url: string) => '', folder = 'dist/app') {
  const app = new Hono()
  const page = join(folder, 'index.html')
  const ahead = fetchedAhead(folder)
  app.get('*', (context) => {
    // Never decoded, so no address leads out of the folder.
    const path = normalize(context.req.path).replaceAll(sep, '/')
    const file = extname(path) ? join(folder, path) : page
    if (!statSync(file, { throwIfNoEntry: false })?.isFile())
      return file === page ? context.text('请先运行 npm start', 503) : context.text('没有这个文件', 404)
    const lines = file === page && linesOf(context.req.url)
    if (lines) {
      const head = '<title>'
      return context.html(readFileSync(page, 'utf8').replace(head, () => lines + head), 200, { 'cache-control': keptFor(path), ...ahead(path) })
    }
    const { path: sent, headers } = compressed(context, file)
    return handOut(context, sent, {
      'content-type': typeOf(file),
      'cache-control': keptFor(path),
      ...headers,
      ...file === page && ahead(path),
    })
  })
  return app
}
