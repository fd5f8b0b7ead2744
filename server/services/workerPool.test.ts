// @vitest-environment node
import { EventEmitter } from 'node:events'
import JSZip from 'jszip'
import { expect, it, vi } from 'vitest'
import { createServices } from '.'
import { workerStartTimeout } from '../limits'
import { importResume } from './resumes/importer'
import { WorkerPool } from './workerPool'
import { WorkQueue } from './workQueue'

const user = { id: 1 }
const { files } = createServices()
const path = (bytes: Buffer) => files.path(files.save(bytes, 'a', user))
const limits = { concurrency: 1, maxPerCaller: 2, time: 10_000, memory: 700_000_000 }
const resume = Buffer.from('周宁\n13512345678\n教育背景\n2018.09-2022.06 江南大学')

/** A small Word document that unpacks to 40 million characters. */
async function bomb() {
  const zip = new JSZip()
  zip.file('word/document.xml', ' '.repeat(40_000_000))
  return zip.generateAsync({ type: 'nodebuffer', compression: 'DEFLATE' })
}

it('a file with too much text is refused, and so is an unreadable one', async () => {
  await expect(importResume(path(await bomb()), 'a.docx', user)).rejects.toThrow('内容太多')
  await expect(importResume(path(Buffer.alloc(2_000_000, 'a')), 'a.txt', user)).rejects.toThrow('内容太多')
  await expect(importResume(path(Buffer.from('PK broken')), 'a.docx', user)).rejects.toThrow('无法打开')
  expect(await importResume(path(resume), 'a.txt', user)).toMatchObject({ basic: { name: '周宁' } })
})

it.each([
  ['time', { time: 1 }],
  ['memory', { memory: 1 }],
])('a task that needs too much %s is aborted, and the next one works', async (_, less) => {
  const endless = path(Buffer.alloc(900_000, 'a'))
  const apart = new WorkerPool({ ...limits, ...less }, '太复杂')
  await expect(apart.run('one', 'readResume', endless, 'a.txt')).rejects.toThrow('太复杂')
  Object.assign(apart, { limits })
  expect(await apart.run('one', 'readResume', path(resume), 'a.txt')).toMatchObject({ basic: { name: '周宁' } })
})

it.each([
  ['while it loads', 0, workerStartTimeout],
  ['once everything for its work is loaded', 1, limits.time],
])('a worker that hangs %s is killed in time', async (_, answers, time) => {
  vi.useFakeTimers()
  const kill = vi.fn()
  const helper = Object.assign(new EventEmitter(), { send: vi.fn(), kill })
  const apart = new WorkerPool(limits, '太复杂')
  Object.assign(apart, { idle: [helper] })
  const reading = apart.run('one', 'readResume', 'a', 'a.txt')
  for (let answer = 0; answer < answers; answer++) {
    await vi.advanceTimersByTimeAsync(limits.time * 2)
    helper.emit('message', {})
  }
  await vi.advanceTimersByTimeAsync(time - 1)
  expect(kill).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(kill).toHaveBeenCalled()
  helper.emit('exit')
  await expect(reading).rejects.toThrow('太复杂')
  vi.useRealTimers()
})

it('callers take turns, and their waiting jobs are limited', async () => {
  const line = new WorkQueue({ concurrency: 1, maxPerCaller: 3 })
  const done: string[] = []
  const ask = (caller: string) => line.run(caller, async () => void done.push(caller))
  const asked = ['a', 'a', 'a', 'b', 'c', 'b'].map(ask)
  await expect(ask('a')).rejects.toThrow('太频繁')
  await Promise.all(asked)
  expect(done.join('')).toBe('aabcab')
  await ask('a')
})
