import type { Plugin } from 'vite'
import { readFile, rename, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, gzip } from 'node:zlib'

const ways = { br: promisify(brotliCompress), gz: promisify(gzip) }

/** The scripts are compressed here, once: a hundred visitors at the same moment would wait for each other's. */
export const compressed: Plugin = {
  name: 'compressed',
  apply: (_, { command, isSsrBuild }) => command === 'build' && !isSsrBuild,
  async writeBundle({ dir = '' }, bundle) {
    await Promise.all(Object.keys(bundle).filter(name => /\.(?:js|css|html|svg)$/.test(name)).map(async (name) => {
      const file = join(dir, name)
      const content = await readFile(file)
      await Promise.all(Object.entries(ways).map(async ([end, compress]) => {
        // Half a copy, as a full disk leaves it, would be sent in place of the whole file.
        await writeFile(`${file}.${end}.part`, await compress(content))
        await rename(`${file}.${end}.part`, `${file}.${end}`)
      }))
    }))
  },
}
