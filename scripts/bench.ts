import type { Browser, Page, Request } from 'playwright-core'
import type { ArticleInfo } from '../domain/records'
import type { Kinds } from '../server/store'
import { execSync, spawn } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { startBrowser } from '../server/services/browser'
import { Store } from '../server/store'

/** Measures what users notice. Builds the app, and tests it through a browser and by requests. */
const PORT = '8199'
const site = `http://localhost:${PORT}`
const DATA = mkdtempSync(join(tmpdir(), 'bench-'))

execSync('npm run --silent build')
const start = () => spawn('node', ['dist/server/main.js'], { env: { ...process.env, PORT, DATA }, stdio: 'ignore' })
let server = start()
const browser = await startBrowser()

async function waitForServer() {
  while (!await fetch(site).catch(() => undefined))
    await new Promise(later => setTimeout(later, 100))
}

async function bench(name: string, unit: string, measure: () => Promise<number>) {
  console.log(`${name.padEnd(58)} ${(await measure()).toFixed(1).padStart(8)} ${unit}`)
}

/** Reads the first page of 100,000 sorted records, and all of them to compare. */
async function records() {
  const store = new Store()
  const articles = store.records('articleInfo')
  const many = 100_000
  store.transaction(() => {
    for (let number = 0; number < many; number++)
      articles.insert({ userId: number % 999, title: `第${number}篇`, content: '字'.repeat(300), status: number % 9 ? 1 : 0, views: number % 777 } as ArticleInfo)
  })
  const first = () => articles.page({ status: 1 }, {}, { by: 'views' })
  first()
  await bench('First page of 100,000 records', 'ms', () => time(async () => first()))
  await bench('All of them, to compare', 'ms', () => time(async () => articles.find({ status: 1 })))
  store.close()
}

/**
 * The size of what a first visit loads until the page can be used, compressed, in kB. What is preloaded afterwards
 * doesn't count.
 */
async function firstLoad() {
  const names = new Set<string>()
  const note = (request: Request) => void names.add(new URL(request.url()).pathname)
  await visit(browser, '/', page => page.on('request', note), page => page.off('request', note))
  const files = readdirSync('dist/app/assets').filter(name => /\.(?:js|css)$/.test(name) && names.has(`/assets/${name}`) && !/^(?:fonts|\d00)-/.test(name))
  return ['index.html', ...files.map(name => `assets/${name}`)].reduce((sum, name) => sum + gzipSync(readFileSync(`dist/app/${name}`)).length, 0) / 1000
}

/**
 * Opens a page for the first time, and returns the milliseconds until it is painted. The loading spinner doesn't count.
 */
async function visit(
  browser: Browser,
  path: string,
  prepare: (page: Page) => unknown = () => {},
  onceUsable: (page: Page) => unknown = () => {},
) {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  const page = await context.newPage()
  await prepare(page)
  await page.goto(site + path)
  await page.locator('.tab-bar').waitFor()
  await page.locator('[data-page] .page-body > * > *').first().waitFor()
  onceUsable(page)
  await page.waitForLoadState('networkidle')
  const painted = await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime)
  await context.close()
  return painted
}

/** Simulates a cheap phone with a slow connection. Android has Chinese fonts, so none are loaded. */
async function simulateSlowPhone(page: Page) {
  const session = await page.context().newCDPSession(page)
  const { userAgent } = await session.send('Browser.getVersion')
  await session.send('Emulation.setUserAgentOverride', { userAgent: userAgent.replace('X11; Linux x86_64', 'Linux; Android 10') })
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await session.send('Network.emulateNetworkConditions', { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 90_000 })
}

/** The memory that opening and closing fifty pages leaves in use, in MB. */
async function memoryOfClosedPages() {
  const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
  const session = await page.context().newCDPSession(page)
  await page.goto(site)
  async function visits(count: number) {
    for (let visit = 0; visit < count; visit++) {
      await page.getByText('全部模板').click()
      await page.getByLabel('返回').click()
      await page.locator('.tab-bar').waitFor()
    }
    await session.send('HeapProfiler.collectGarbage')
    return (await session.send('Runtime.getHeapUsage')).usedSize / 1e6
  }
  const before = await visits(5)
  const after = await visits(50)
  await page.close()
  return after - before
}

async function requestsPerSecond(path: string) {
  const until = performance.now() + 2000
  let answered = 0
  await Promise.all(Array.from({ length: 16 }, async () => {
    while (performance.now() < until) {
      await (await fetch(site + path)).text()
      answered++
    }
  }))
  return answered / 2
}

let token = ''
const request = async (path: string) => (await fetch(`${site}/halvorin/${path}`, { headers: { token } })).json()

/** Signs in. The code is shown at the desk. */
async function signIn(tel: string) {
  await request(`app/user/getLoginSMSVerificationCode?tel=${tel}`)
  const desk = await (await fetch(`${site}/desk`)).text()
  const [smsCode] = /\b\d{6}\b/.exec(desk.split(`发给 ${tel}`)[1])!
  token = (await request(`app/user/userLoginAndRegisterByPhone?tel=${tel}&smsCode=${smsCode}`)).token
}

async function time(work: () => Promise<unknown>) {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/** The memory of the server and its printing browser, in MB. */
function memory() {
  const processes = execSync('ps -A -o pid=,ppid=,rss=').toString().trim().split('\n').map(line => line.trim().split(/\s+/).map(Number))
  const processIds = new Set([server.pid])
  for (const [pid, parent] of processes)
    processIds.has(parent) && processIds.add(pid)
  return processes.reduce((sum, [pid,, size]) => processIds.has(pid) ? sum + size / 1000 : sum, 0)
}

/** The time from tapping "PDF" until the file is downloaded. */
async function timeToDownload(resumeId: number) {
  const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
  await page.addInitScript(token => localStorage.setItem('velto.token', JSON.stringify(token)), token)
  await page.goto(`${site}/pages/cv/downCvV3?resumeId=${resumeId}`)
  await page.getByText('PDF', { exact: true }).click()
  // The resume still contains sample texts, so the app asks for confirmation.
  const confirm = page.getByText('仍要下载')
  await confirm.waitFor()
  await page.waitForLoadState('networkidle')
  const taken = await time(() => Promise.all([page.waitForEvent('download'), confirm.click()]))
  await page.close()
  return taken
}

async function printing() {
  const { id } = await request('app/cv/addResume?tmplId=780&lang=0')
  const print = () => request(`app/ignore/toPdf/resumeToPdfApp/V3/${id}`)
  const four = () => Promise.all([print(), print(), print(), print()])
  await bench('First PDF, browser started for it', 'ms', () => time(print))
  await bench('Next PDF', 'ms', () => time(print))
  await bench('Four PDFs at once', 'ms', () => time(four))
  await bench('From the tap on "PDF" to the file', 'ms', () => timeToDownload(id))
  const printHundred = async () => {
    for (let count = 0; count < 100; count += 4)
      await four()
    return memory()
  }
  const before = await printHundred()
  await bench('Memory that another hundred PDFs leave behind', 'MB', async () => await printHundred() - before)
}

/** The time from a keystroke in the city picker until the results are painted; the slowest of several. */
async function typing() {
  const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
  await page.goto(`${site}/pages/onlinecv/expect/expectCity`)
  const slowest = await page.getByPlaceholder('搜索城市').evaluate(async (input: HTMLInputElement) => {
    const times: number[] = []
    for (const text of ['州', '广州', '', '县', '阿城', '']) {
      const start = performance.now()
      input.value = text
      input.dispatchEvent(new Event('input', { bubbles: true }))
      await new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
      times.push(performance.now() - start)
    }
    return Math.max(...times)
  })
  await page.close()
  return slowest
}

/** The time from tapping 简历模板 until all visible pictures are loaded, on a first visit. */
async function timeToTemplates() {
  const page = await browser.newPage({ viewport: { width: 375, height: 812 }, deviceScaleFactor: 2 })
  await page.goto(site, { waitUntil: 'networkidle' })
  const taken = await time(async () => {
    await page.getByText('简历模板', { exact: true }).first().click()
    await page.waitForFunction(() => {
      const inSight = [...document.querySelectorAll<HTMLImageElement>('[data-page$=tmplMallNoGeneral] img')].filter(
        image => image.getBoundingClientRect().top < innerHeight,
      )
      return inSight.length && inSight.every(image => image.naturalWidth)
    }, undefined, { polling: 10 })
  })
  await page.close()
  return taken
}

/** The kinds of the sample data to copy, with the fields that refer to other copied records. */
const samples = {
  user: [],
  userHomepage: ['userId'],
  tutorInfo: ['userId'],
  serviceOffer: ['tutorId'],
  serviceItem: ['tutorId', 'userId', 'orderId'],
  memberOrder: ['userId'],
  employer: [],
  position: ['companyId'],
  articleInfo: ['userId'],
  questionInfo: ['userId'],
  questionReply: ['questionId', 'userId'],
  post: ['linkId', 'questionId', 'userId'],
} satisfies Partial<Record<keyof Kinds, string[]>>

/** Copies the sample data many times. Each copy has its own users, companies and questions. */
function copySamples(times: number) {
  const store = new Store(join(DATA, 'velto.db'))
  store.transaction(() => {
    for (const [kind, fields] of Object.entries(samples)) {
      const shiftedIds = fields.map(field => `, '$.${field}', (data ->> '${field}') + n * 1000`).join('')
      store.run(`
        with copies as (select value as n from generate_series(1, ${times}))
        insert into "${kind}" (id, data) select id + n * 1000, json_set(data${shiftedIds}) from "${kind}", copies where id < 1000`)
    }
  })
  store.close()
}

/** Measures lists and searches in a database with 100,000 answers and 5,000 tutors. */
async function benchLargeDatabase() {
  server.kill()
  await new Promise(ended => server.once('exit', ended))
  copySamples(500)
  server = start()
  await waitForServer()
  for (const [name, path] of [
    ['tutors', 'app/tutor/tutorinfo/getRecommendTutorList'],
    ['positions', 'app/recruitment/companyjobs/queryJobListByParams?limit=10'],
    ['people', 'user/userhomepage/queryUserListBySearch?keywords=小'],
    ['orders', 'app/member/getMyMemberOrderPage'],
  ]) {
    await request(path)
    await bench(`After years: first page of ${name}`, 'ms', () => time(() => request(path)))
  }
}

try {
  await waitForServer()
  await signIn('13800000000')
  await bench('First load: page, scripts and styles, compressed', 'kB', firstLoad)
  await bench('Home tab shows', 'ms', () => visit(browser, '/'))
  await bench('Home tab shows on a cheap phone with a slow connection', 'ms', () => visit(browser, '/', simulateSlowPhone))
  await bench('Memory that fifty pages leave behind', 'MB', memoryOfClosedPages)
  await records()
  await bench('Requests answered', '/s', () => requestsPerSecond('/halvorin/app/common/getVeltoConfigInfo'))
  await bench('Typing among all cities', 'ms', typing)
  await printing()
  await bench('First screen of templates, with its pictures', 'ms', timeToTemplates)
  await benchLargeDatabase()
}
finally {
  await browser.close()
  server.kill()
  rmSync(DATA, { recursive: true, force: true })
}
