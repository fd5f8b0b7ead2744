import type { Plugin } from 'vite'
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const week = 7 * 24 * 3_600_000

/**
 * Keeps the assets of earlier builds for four weeks after they were replaced. Users who have the app open still load
 * them by their old names, and so does the running server during a build.
 */
export const earlierAssets: Plugin = {
  name: 'earlier-assets',
  apply: 'build',
  writeBundle({ dir = '' }, bundle) {
    const folder = join(dir, 'assets')
    const list = `${dir}-replaced.json`
    const previous: Record<string, number> = existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : {}
    const replaced: typeof previous = {}
    for (const name of readdirSync(folder)) {
      // A compressed copy is kept as long as its original.
      if (`assets/${name.replace(/\.(?:br|gz)$/, '')}` in bundle)
        continue
      const replacedAt = previous[name] ?? Date.now()
      if (replacedAt < Date.now() - 4 * week)
        rmSync(join(folder, name))
      else
        replaced[name] = replacedAt
    }
    writeFileSync(list, JSON.stringify(replaced))
  },
}
