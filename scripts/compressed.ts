import type { Plugin } from 'vite'
import { readFile, rename, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, gzip } from 'node:zlib'

const compressors = { br: promisify(brotliCompress), gz: promisify(gzip) }

/** Compresses the built files once. Compressing them for each visitor would slow down the server. */
export const compressed: Plugin = {
  name: 'compressed',
  apply: (_, { command, isSsrBuild }) => command === 'build' && !isSsrBuild,
  async writeBundle({ dir = '' }, bundle) {
    await Promise.all(Object.keys(bundle).filter(name => /\.(?:js|css|html|svg)$/.test(name)).map(async (name) => {
      const file = join(dir, name)
      const content = await readFile(file)
      await Promise.all(Object.entries(compressors).map(async ([end, compress]) => {
        // Written under another name first, so that an incomplete copy is never served, such as after a full disk.
        await writeFile(`${file}.${end}.part`, await compress(content))
        await rename(`${file}.${end}.part`, `${file}.${end}`)
      }))
    }))
  },
}
