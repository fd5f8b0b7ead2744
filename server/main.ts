import { accessSync, constants, mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { formatLongDate } from '@domain/dates'
import { createServer } from './app'
import { listen } from './http/listen'
import { canPrint, noBrowser } from './services/installedBrowser'
import { modelWriters } from './services/model/writers'
import { channelsOf } from './services/money/channels/settings'
import { isOfficialAccount } from './services/people/officialAccount'
import { isMailServer, isSmsServer } from './services/postman'
import { removeSampleData, removeSamplePhoneNumbers } from './steps/noSamples'
import { lockData } from './utils/dataLock'
import { isLocalhost } from './utils/localhost'

const { PORT = '8080', HOST = 'localhost', DATA = 'data' } = process.env
const address = process.env.SITE?.replace(/(?<!\/)\/+$/, '')
const { SMTP = '', SMS = '', WECHAT = '', MODEL = '', MODEL_NAME = '', MODEL_KEY = '' } = process.env

// Adds the time to every log line.
for (const level of ['log', 'info', 'warn', 'error'] as const) {
  const log = console[level]
  console[level] = (...values) => log(formatLongDate(new Date()), ...values)
}

function stop(reason: string): never {
  console.error(reason)
  process.exit(1)
}

const port = Number(PORT)
if (!Number.isInteger(port) || port < 0 || port > 65535)
  stop(`PORT must be a number up to 65535, not "${PORT}".`)

if (address && !(/^https?:\/\/[^\s/@]+$/.test(address) && URL.canParse(address)))
  stop('SITE must look like https://velto.example: the address that users know, without a path.')

if (SMTP && !isMailServer(SMTP))
  stop('SMTP must look like smtps://user:password@host, with characters such as / # ? % in name and password URL-encoded.')

if (SMS && !isSmsServer(SMS))
  stop('SMS must look like https://user:password@host/path, with characters such as / # ? % in name and password URL-encoded.')

if (WECHAT && !isOfficialAccount(WECHAT))
  stop('WECHAT must look like https://wx1234567890abcdef:secret@api.weixin.qq.com, with the app id and the secret of your official account.')

function readPaymentChannels() {
  try {
    return channelsOf({ ...process.env, SITE: address })
  }
  catch (fault) {
    stop((fault as Error).message)
  }
}
const channels = readPaymentChannels()

// Checked here, because the error messages of `fetch` would contain a malformed address or key.
const isModelUrl = /^https?:\/\/[^\s@]+$/.test(MODEL) && URL.canParse(MODEL)
if (MODEL && !(isModelUrl && MODEL_NAME && /^[\x21-\x7E]*$/.test(MODEL_KEY)))
  stop('MODEL must look like https://host/v1, with its MODEL_NAME and, where the server asks for one, its MODEL_KEY.')
const writers = MODEL ? modelWriters({ url: MODEL, name: MODEL_NAME, key: MODEL_KEY }) : undefined

const { SAMPLES = 'yes' } = process.env
if (!['yes', 'no'].includes(SAMPLES))
  stop(`SAMPLES must be yes or no, not "${SAMPLES}".`)

const data = resolve(DATA)
try {
  mkdirSync(data, { recursive: true })
  accessSync(data, constants.W_OK)
}
catch {
  stop(`The data folder ${data} can't be written. Name another one with DATA.`)
}

function stopWithDatabaseError(fault: unknown): never {
  const { code = '', message } = fault as { code?: string, message: string }
  if (!code.startsWith('SQLITE_'))
    throw fault
  // Restoring a backup loses the latest changes, so only a corrupt database justifies it.
  const advice = /^SQLITE_(?:CORRUPT|NOTADB)/.test(code)
    ? 'Restore your last backup, as docs/running.md describes'
    : 'No data is lost: check whether the disk is full, and whether this user may write there'
  stop(`The database in ${data} can't be opened: ${message}. ${advice}.`)
}

function lockFolder() {
  try {
    return lockData(data)
  }
  catch (fault) {
    if ((fault as { code?: string }).code === 'SQLITE_BUSY')
      stop(`Another server already uses the data folder ${data}. Stop it first, or set DATA to another folder.`)
    stopWithDatabaseError(fault)
  }
}
// The lock on the data folder, held until the process ends.
const lock = lockFolder()

function start() {
  try {
    return createServer({ data, address, smtp: SMTP, sms: SMS, wechat: WECHAT, channels, writers })
  }
  catch (fault) {
    stopWithDatabaseError(fault)
  }
}

const { fetch, services } = start()
if (SAMPLES === 'no')
  removeSampleData(services)
if (SMS || SAMPLES === 'no')
  removeSamplePhoneNumbers(services)
services.deadlines.heartbeat()
// Deadlines are due even if no request comes in.
setInterval(() => {
  services.deadlines.heartbeat()
  services.deadlines.runDue()
}, 60_000)

/**
 * Refuses unknown host names. Otherwise a web site could point its own name to this machine, and read the app through a
 * visitor's browser (DNS rebinding).
 */
function checkHost(request: Request, env: object) {
  // Ports aren't compared, as some proxies drop them and others add one.
  const { hostname, pathname, search } = new URL(request.url)
  if (!isLocalhost(HOST) || isLocalhost(hostname) || (address && hostname === new URL(address).hostname))
    return fetch(request, env)
  const reason = address
    ? `请打开 ${address}${pathname}${search}\n\nFor the administrator: this request was sent to ${hostname}, which isn't the address in SITE. A proxy must pass on the Host header.`
    : `This server only accepts requests from this machine, at http://${HOST}:${PORT}. To allow others, set SITE.`
  return new Response(reason, { status: 421 })
}

const server = listen({ fetch: checkHost, port, hostname: HOST }, services.live.acceptConnection, ({ port }) => {
  console.log(`Ready: http://${HOST}:${port}`)
  // Fills the caches, so that the first visitors needn't wait.
  services.positions.find()
  services.tutorMarket.experiencedFirst({ jobs: [] })
  services.campus.find({})
  if (canPrint())
    services.catalogue.drawPictures().catch(fault => console.warn(`No pictures of templates: ${fault.message}`))
  else
    console.warn(noBrowser)
})
server.on('error', (fault: NodeJS.ErrnoException) => stop(fault.code === 'EADDRINUSE'
  ? `Port ${PORT} is taken. Name another one with PORT.`
  : `Can't start at ${HOST}:${PORT}: ${fault.message}`))

// An error in one request must not stop the server. Transactions ensure that no change is stored only in part.
for (const event of ['uncaughtException', 'unhandledRejection'])
  process.on(event, fault => console.error(`${event}:`, fault))

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    server.close()
    try {
      services.store.close()
      lock.close()
    }
    finally {
      // The process must end even if closing the database fails, e.g. on a full disk.
      process.exit(0)
    }
  })
}
