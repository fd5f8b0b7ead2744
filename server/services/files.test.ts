import { existsSync } from 'node:fs'
import { expect, it } from 'vitest'
import { createServices } from '.'

it('a temporary file can be downloaded for a day', () => {
  let time = new Date('2027-03-01T10:00:00+08:00')
  const { files } = createServices({ now: () => time })
  const lend = (id: number) => files.storeTemporary(new Uint8Array(1), '简历.pdf', { id })
  const [first, path] = [lend(1)].flatMap(file => [file.url, files.path(file)])
  time = new Date('2027-03-02T09:59:59+08:00')
  lend(2)
  expect([files.find(first)?.url, existsSync(path)]).toEqual([first, true])
  time = new Date('2027-03-02T10:00:01+08:00')
  lend(2)
  expect([files.find(first), existsSync(path)]).toEqual([undefined, false])
})
