import type { Area } from './api'
import type { Settings } from './services'
import process from 'node:process'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { secureHeaders } from 'hono/secure-headers'
import { createApi } from './api'
import { checkProxy } from './http/proxy'
import { careerFiles } from './routes/careerFiles'
import { courseFiles } from './routes/courseFiles'
import { deskPages } from './routes/desk'
import { previewTags } from './routes/linkPreviews'
import { paymentNotifications } from './routes/paymentNotifications'
import { resumeFiles } from './routes/resumeFiles'
import { appFiles, nameOfBuild, storedFiles, templateFiles } from './routes/staticFiles'
import { createServices } from './services'
import { ownSteps, runMigrations } from './steps'

const areaFiles = import.meta.glob<Record<string, Area>>(['./areas/**/*.ts', '!./areas/**/*.test.ts'], { eager: true })
export const areas = Object.values(areaFiles).flatMap(file => Object.values(file))

// Dates are formatted, and days begin, in Beijing time, whatever time zone the machine has.
process.env.TZ = 'Asia/Shanghai'

/** Creates the server. `main.ts` makes it listen on a port; tests call its `fetch` directly. */
export function createServer(settings: Settings = {}) {
  const services = createServices(settings)
  // Migrations run before the areas are created, so that these never see records in an old format. What areas register,
  // such as the products of `sales.open`, isn't available to migrations.
  // Tests keep their records in memory. They don't include the operator's own data, as they rely on the sample data.
  runMigrations(services, settings.data ? ownSteps : {})

  // Some clients send doubled slashes, which count as one. `/desk/` is the same as `/desk`.
  const app = new Hono({ getPath: request => new URL(request.url).pathname.replace(/\/{2,}/g, '/').replace(/^\/desk\/$/, '/desk') })

  app.use(secureHeaders({
    // Only our own pages may frame the app. Computed sizes need inline styles; inline scripts are forbidden.
    contentSecurityPolicy: {
      defaultSrc: ['\'self\''],
      // Only the print page runs WebAssembly: it recognizes text in pictures (OCR).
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
    // The server itself speaks plain HTTP; HTTPS is up to the proxy.
    strictTransportSecurity: false,
  }))
  app.use(compress())
  // By default, proxies must not cache replies. `x-accel-expires` is for nginx proxies that ignore `cache-control`.
  // Files may be cached: their addresses are secret, and a proxy can serve ranges of a cached file.
  app.use(async (context, next) => {
    await next()
    const cacheControl = context.res.headers.get('cache-control')
    if (!cacheControl)
      context.header('cache-control', 'private, no-cache')
    if (!cacheControl?.startsWith('public') && !context.req.path.startsWith('/file/'))
      context.header('x-accel-expires', '0')
  })
  app.use(checkProxy(services.address))
  app.use(async (_, next) => {
    try {
      services.deadlines.runDue()
    }
    catch (fault) {
      // The request continues after this error: on a full disk, users must still be able to read.
      console.error('Deadlines can\'t be processed:', fault)
    }
    await next()
  })
  app.route('/', courseFiles(services))
  app.route('/', resumeFiles(services))
  app.route('/', careerFiles(services))
  const buildName = nameOfBuild()
  app.use('/halvorin/*', async (context, next) => {
    await next()
    // A page restored from the browser's history would otherwise get outdated replies, with an outdated `date` header.
    context.header('cache-control', 'no-store')
    if (buildName)
      context.header('build', buildName)
  })
  app.route('/halvorin', createApi(services, areas))
  for (const path of ['/images', '/file/images'])
    app.route(path, templateFiles(services))
  app.route('/file/images', storedFiles(services))
  if (services.chargeRefunds.isReal)
    app.route('/payments', paymentNotifications(services))
  app.route('/desk', deskPages(services))
  app.route('/', appFiles(previewTags(services)))

  services.printer.handleRequest = app.fetch
  services.aiTasks.refundInterrupted()
  return { fetch: app.fetch, services }
}
