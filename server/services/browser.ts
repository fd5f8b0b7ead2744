import type { Browser } from 'playwright-core'
import { createReadStream, createWriteStream, existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { createRequire } from 'node:module'
import { delimiter, dirname, join, resolve } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { createBrotliDecompress } from 'node:zlib'
import { chromium } from 'playwright-core'
import { extract } from 'tar-fs'

const names = ['google-chrome', 'google-chrome-stable', 'chromium', 'chromium-browser', 'chrome', 'chrome.exe', 'msedge.exe']
const places = ['/Applications/Google Chrome.app/Contents/MacOS/Google Chrome', 'C:/Program Files/Google/Chrome/Application/chrome.exe']

/** A browser that the machine has, if any. `CHROME` names one that stands elsewhere. */
function installedBrowser() {
  const folders = process.env.PATH?.split(delimiter) ?? []
  return [process.env.CHROME ?? '', ...folders.flatMap(folder => names.map(name => join(folder, name))), ...places].find(path => path && existsSync(path))
}

/** Unpacks a file of the browser package once. Several processes may do it at the same time. */
async function unpacked(file: string) {
  const home = resolve('node_modules/.cache/browser')
  const target = join(home, file.split('.')[0])
  if (existsSync(target))
    return target
  mkdirSync(home, { recursive: true })
  const part = `${target}-${process.pid}`
  const source = createReadStream(join(dirname(createRequire(import.meta.url).resolve('@sparticuz/chromium')), '../../bin', file))
  await pipeline(source, createBrotliDecompress(), file.includes('.tar.') ? extract(part) : createWriteStream(part, { mode: 0o755 }))
  try {
    renameSync(part, target)
  }
  catch {
    // Another process was first.
    rmSync(part, { recursive: true, force: true })
  }
  return target
}

/** Starts a browser without a window: the machine's own, or the one that came with `npm install`. */
export async function startBrowser(): Promise<Browser> {
  const args = ['--font-render-hinting=none', '--disable-gpu', '--disable-background-networking', '--disable-component-update', '--disable-sync']
  const installed = installedBrowser()
  if (installed)
    return chromium.launch({ executablePath: installed, args })

  const executablePath = await unpacked('chromium.br')
  const fonts: Record<string, string> = existsSync('/etc/fonts/fonts.conf') ? {} : { FONTCONFIG_PATH: await unpacked('fonts.tar.br') }
  const env = { ...process.env as Record<string, string>, ...fonts }
  try {
    return await chromium.launch({ executablePath, args, env })
  }
  catch {
    // A minimal system lacks the libraries that a browser needs; the package brings them too.
    const libraries = await unpacked('al2023.tar.br')
    return chromium.launch({ executablePath, args, env: { ...env, LD_LIBRARY_PATH: [join(libraries, 'lib'), env.LD_LIBRARY_PATH].filter(Boolean).join(':') } })
  }
}
