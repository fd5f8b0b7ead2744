import type { Browser } from 'playwright-core'
import { createReadStream, createWriteStream, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname, join, resolve } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { createBrotliDecompress } from 'node:zlib'
import { chromium } from 'playwright-core'
import { extract } from 'tar-fs'
import { canPrint, installedBrowser, noBrowser } from './installedBrowser'

/** Unpacks a file of the browser package, once for each version, and returns its folder. */
async function unpack(file: string, cache: string) {
  const source = join(dirname(createRequire(import.meta.url).resolve('@sparticuz/chromium')), '../..')
  const { version } = JSON.parse(readFileSync(join(source, 'package.json'), 'utf8'))
  const name = file.split('.')[0]
  const folder = resolve(cache, version, name)
  if (existsSync(folder))
    return folder
  const partialFolder = `${folder}-${process.pid}`
  mkdirSync(partialFolder, { recursive: true })
  // Deletes earlier versions, which take 200 MB each. Files that can't be deleted stay.
  const oldVersions = readdirSync(cache).filter(entry => entry !== version)
  await Promise.allSettled(oldVersions.map(entry => rm(join(cache, entry), { recursive: true })))
  try {
    await pipeline(
      createReadStream(join(source, 'bin', file)),
      createBrotliDecompress(),
      file.includes('.tar.') ? extract(partialFolder) : createWriteStream(join(partialFolder, name), { mode: 0o755 }),
    )
    // `renameSync` fails if the folder already exists: another process may have unpacked it first, and uses it.
    renameSync(partialFolder, folder)
  }
  catch (fault) {
    // Deletes the incomplete files, which take up to 200 MB.
    rmSync(partialFolder, { recursive: true, force: true })
    if (!existsSync(folder))
      throw fault
  }
  return folder
}

/**
 * Font settings for the browser: only the package's own fonts, so that files look the same on every machine. Without
 * any system font, browsers don't draw text at all, not even in web fonts.
 */
async function fontSettings(cache: string) {
  const folder = await unpack('fonts.tar.br', cache)
  // The package's own settings contain paths of another machine.
  const file = join(folder, 'these.conf')
  const partialFile = `${file}-${process.pid}`
  // Without this setting, current browsers round the width of each letter, even in print.
  const unrounded = '<match target="font"><edit name="hinting"><bool>false</bool></edit></match>'
  writeFileSync(partialFile, `<fontconfig><dir prefix="relative">fonts</dir>${unrounded}</fontconfig>`)
  renameSync(partialFile, file)
  return file
}

/**
 * Starts a headless browser: an installed one, or else the one that comes with `npm install`. That one is unpacked into
 * `cache`, which must be writable.
 */
export async function startBrowser(cache = 'node_modules/.cache/browser'): Promise<Browser> {
  if (!canPrint())
    throw new Error(noBrowser)
  const args = ['--font-render-hinting=none', '--disable-gpu', '--disable-background-networking', '--disable-component-update', '--disable-sync']
  const env: Record<string, string | undefined> = { ...process.env, FONTCONFIG_FILE: await fontSettings(cache) }
  const installed = installedBrowser()
  if (installed)
    return chromium.launch({ executablePath: installed, args, env })

  const executablePath = join(await unpack('chromium.br', cache), 'chromium')
  try {
    return await chromium.launch({ executablePath, args, env })
  }
  catch {
    // A minimal system lacks some libraries that the browser needs. The browser package contains them.
    const libraries = await unpack('al2023.tar.br', cache)
    return chromium.launch({ executablePath, args, env: { ...env, LD_LIBRARY_PATH: [join(libraries, 'lib'), env.LD_LIBRARY_PATH].filter(Boolean).join(':') } })
  }
}
