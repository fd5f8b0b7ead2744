import type { Plugin } from 'vite'
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const weeks = 7 * 24 * 3_600_000

/**
 * Whoever has the app open goes on with the parts that it knows by name, also after an upgrade, and so does the server
 * while the next one is built. So a build leaves those of earlier ones in place, for four weeks from the day on which
 * they were replaced.
 */
export const earlierAssets: Plugin = {
  name: 'earlier-assets',
  apply: 'build',
  writeBundle({ dir = '' }, bundle) {
    const folder = join(dir, 'assets')
    const list = `${dir}-replaced.json`
    const before: Record<string, number> = existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : {}
    const replaced: typeof before = {}
    for (const name of readdirSync(folder)) {
      // A compressed copy goes with what it was made from.
      if (`assets/${name.replace(/\.(?:br|gz)$/, '')}` in bundle)
        continue
      const day = before[name] ?? Date.now()
      if (day < Date.now() - 4 * weeks)
        rmSync(join(folder, name))
      else
        replaced[name] = day
    }
    writeFileSync(list, JSON.stringify(replaced))
  },
}
