import type { Area } from './api'
import type { Settings } from './services'
import process from 'node:process'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { secureHeaders } from 'hono/secure-headers'
import { createApi } from './api'
import { courseFiles } from './courseFiles'
import { deskPages } from './desk'
import { cardLines } from './linkCards'
import { paymentNotices } from './paymentNotices'
import { checkProxy } from './proxy'
import { resumeFiles } from './resumeFiles'
import { createServices } from './services'
import { ownSteps, takeAllSteps } from './steps'
import { subjectFiles } from './subjectFiles'
import { appFiles, nameOfBuild, storedFiles, templateFiles } from './web'

const files = import.meta.glob<Record<string, Area>>(['./areas/**/*.ts', '!./areas/**/*.test.ts'], { eager: true })
export const areas = Object.values(files).flatMap(file => Object.values(file))

// Dates are written, and days begin, by the clock in Beijing: the users' own, also where the machine keeps another.
process.env.TZ = 'Asia/Shanghai'

/** The whole server, to be asked through `fetch`: with a port around it, or straight from a test. */
export function createServer(settings: Settings = {}) {
  const services = createServices(settings)
  // Pages write their paths with and without a leading "/": doubled ones count as one. The desk's may end in one.
  const app = new Hono({ getPath: request => new URL(request.url).pathname.replace(/\/{2,}/g, '/').replace(/^\/desk\/$/, '/desk') })

  app.use(secureHeaders({
    // The app may be shown inside its own pages only. Styles carry computed sizes, scripts are never inline.
    contentSecurityPolicy: {
      defaultSrc: ['\'self\''],
      // The page for printing alone reads pictures of resumes, by compiled code (WebAssembly).
      scriptSrc: ['\'self\'', ({ req }) => req.path === '/print.html' ? '\'wasm-unsafe-eval\'' : ''],
      styleSrc: ['\'self\'', '\'unsafe-inline\''],
      fontSrc: ['\'self\'', 'data:'],
      imgSrc: ['\'self\'', 'data:', 'blob:'],
      mediaSrc: ['\'self\'', 'blob:', 'https:'],
      frameSrc: ['\'self\'', 'http:', 'https:'],
      frameAncestors: ['\'self\''],
      objectSrc: ['\'none\''],
      baseUri: ['\'self\''],
      formAction: ['\'self\''],
    },
    referrerPolicy: 'same-origin',
    // Served by http on this machine: nothing to enforce.
    strictTransportSecurity: false,
  }))
  app.use(compress())
  // What isn't public is for its caller alone. Some proxies are set up to keep it all the same, and heed this alone.
  // Files have secret addresses, and of one that was kept a phone gets the parts that it asks for.
  app.use(async (context, next) => {
    await next()
    const kept = context.res.headers.get('cache-control')
    if (!kept)
      context.header('cache-control', 'private, no-cache')
    if (!kept?.startsWith('public') && !context.req.path.startsWith('/file/'))
      context.header('x-accel-expires', '0')
  })
  app.use(checkProxy(services.address))
  app.use(async (_, next) => {
    try {
      services.deadlines.pass()
    }
    catch (fault) {
      // On a full disk everybody can still read.
      console.error('What is due can\'t be noted:', fault)
    }
    await next()
  })
  app.route('/', courseFiles(services))
  app.route('/', resumeFiles(services))
  app.route('/', subjectFiles(services))
  const build = nameOfBuild()
  app.use('/halvorin/*', async (context, next) => {
    await next()
    // A page that is opened again from the browser's history would get old answers, and the time of then.
    context.header('cache-control', 'no-store')
    if (build)
      context.header('build', build)
  })
  app.route('/halvorin', createApi(services, areas))
  for (const place of ['/images', '/file/images'])
    app.route(place, templateFiles(services))
  app.route('/file/images', storedFiles(services))
  if (services.refunds.isReal)
    app.route('/payments', paymentNotices(services))
  app.route('/desk', deskPages(services))
  app.route('/', appFiles(cardLines(services)))

  services.printer.ask = app.fetch

  // Tests, whose records live in memory, are written for the samples.
  takeAllSteps(services, settings.data ? ownSteps : {})
  return { fetch: app.fetch, services }
}
