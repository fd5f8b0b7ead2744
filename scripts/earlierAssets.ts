import type { Plugin } from 'vite'
import { readdirSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'

const weeks = 7 * 24 * 3_600_000

/**
 * Whoever has the app open goes on with the parts that it knows by name, also after an upgrade. So a build leaves those
 * of earlier ones in place, for four weeks.
 */
export const earlierAssets: Plugin = {
  name: 'earlier-assets',
  apply: (_, { command, isSsrBuild }) => command === 'build' && !isSsrBuild,
  writeBundle({ dir = '' }) {
    const folder = join(dir, 'assets')
    for (const name of readdirSync(folder)) {
      if (statSync(join(folder, name)).mtimeMs < Date.now() - 4 * weeks)
        rmSync(join(folder, name))
    }
  },
}
