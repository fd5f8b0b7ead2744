/*
 * Adds up the gzipped sizes of the built start page and the assets it names, and keeps them below
 * 120,000 bytes.
 */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { expect, it } from 'vitest'

it('the app begins with less than 120 kB, however many pages it has', () => {
  const page = readFileSync('dist/app/index.html', 'utf8')
  const files = [...page.matchAll(/(?:src|href)="(\/assets\/[^"]+)"/g)].map(([, path]) => readFileSync(`dist/app${path}`))
  expect(files.length).toBeGreaterThan(1)
  expect([page, ...files].reduce((sum, file) => sum + gzipSync(file).length, 0) / 1000).toBeLessThan(120)
})
