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

/** The folder with what a file of the browser package holds, unpacked once for each version. */
async function unpacked(file: string, cache: string) {
  const source = join(dirname(createRequire(import.meta.url).resolve('@sparticuz/chromium')), '../..')
  const { version } = JSON.parse(readFileSync(join(source, 'package.json'), 'utf8'))
  const name = file.split('.')[0]
  const folder = resolve(cache, version, name)
  if (existsSync(folder))
    return folder
  const part = `${folder}-${process.pid}`
  mkdirSync(part, { recursive: true })
  // An earlier version takes 200 MB, and nobody starts it again. What can't be removed stays.
  const earlier = readdirSync(cache).filter(one => one !== version)
  await Promise.allSettled(earlier.map(one => rm(join(cache, one), { recursive: true })))
  try {
    await pipeline(
      createReadStream(join(source, 'bin', file)),
      createBrotliDecompress(),
      file.includes('.tar.') ? extract(part) : createWriteStream(join(part, name), { mode: 0o755 }),
    )
    // Never takes the place of a folder with something in it: another process may have been first, and runs from there.
    renameSync(part, folder)
  }
  catch (fault) {
    // On a full disk nobody could write any more for the half of it.
    rmSync(part, { recursive: true, force: true })
    if (!existsSync(folder))
      throw fault
  }
  return folder
}

/**
 * Settings for the fonts that come with the package. Without any font a browser draws no text at all, not even in those
 * that a page brings along; and with these alone, files look the same whatever the machine has.
 */
async function fontSettings(cache: string) {
  const folder = await unpacked('fonts.tar.br', cache)
  // The package's own settings name folders of another machine.
  const file = join(folder, 'these.conf')
  const part = `${file}-${process.pid}`
  // Today's browsers would else round how wide each letter is, also on paper.
  const unrounded = '<match target="font"><edit name="hinting"><bool>false</bool></edit></match>'
  writeFileSync(part, `<fontconfig><dir prefix="relative">fonts</dir>${unrounded}</fontconfig>`)
  renameSync(part, file)
  return file
}

/**
 * Starts a browser without a window: the machine's own, or the one that came with `npm install`. It is unpacked into
 * `cache`, where whoever runs this may write.
 */
export async function startBrowser(cache = 'node_modules/.cache/browser'): Promise<Browser> {
  if (!canPrint())
    throw new Error(noBrowser)
  const args = ['--font-render-hinting=none', '--disable-gpu', '--disable-background-networking', '--disable-component-update', '--disable-sync']
  const env: Record<string, string | undefined> = { ...process.env, FONTCONFIG_FILE: await fontSettings(cache) }
  const installed = installedBrowser()
  if (installed)
    return chromium.launch({ executablePath: installed, args, env })

  const executablePath = join(await unpacked('chromium.br', cache), 'chromium')
  try {
    return await chromium.launch({ executablePath, args, env })
  }
  catch {
    // A minimal system lacks the libraries that a browser needs; the package brings them too.
    const libraries = await unpacked('al2023.tar.br', cache)
    return chromium.launch({ executablePath, args, env: { ...env, LD_LIBRARY_PATH: [join(libraries, 'lib'), env.LD_LIBRARY_PATH].filter(Boolean).join(':') } })
  }
}
