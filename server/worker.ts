/*
 * Runs long tasks in a process of its own, which its parent drives by messages. Each message names
 * a task, whose loader imports the modules and returns the function to run. One outcome goes back
 * per message, without an id, so overlapping requests couldn't be told apart. A separate thread
 * kills the process if it outgrows its memory or loses its parent.
 */
import type { PrintedResume } from './services/resumes/printer'
import type { PageLayout } from './services/resumes/word/pageLayout'
import { readFile } from 'node:fs/promises'
import process from 'node:process'
import { Worker } from 'node:worker_threads'
import { Refusal } from './refusals'

/** Tasks that run in worker processes, since they take long. */
const tasks = {
  readResume: async () => {
    // Only the first import is used here. The others put their libraries into the module cache, so
    // that a request without `args` already pays for loading them.
    const [{ readResume }] = await Promise.all([
      import('./services/resumes/importer/resume'),
      import('mammoth'),
      import('unpdf').then(({ getResolvedPDFJS }) => getResolvedPDFJS()),
    ])
    return async (file: string | Uint8Array, name: string) =>
      readResume(typeof file === 'string' ? await readFile(file) : Buffer.from(file), name)
  },
  writeWord: async () => {
    const [{ createWordFile }, { fallbackLayout }, { resumeTree }] = await Promise.all([
      import('./services/resumes/word/document'),
      import('./services/resumes/word/fallbackLayout'),
      import('@domain/resumes/paper/tree'),
    ])
    return ({ resume, basic }: PrintedResume, layout?: PageLayout) => {
      const tree = resumeTree(resume, basic, { mode: 'print' })!
      return createWordFile(tree, layout ?? fallbackLayout(tree))
    }
  },
  drawPuzzle: async () => (await import('./services/people/puzzlePicture')).drawPuzzle,
  qrCodePicture: async () => (await import('./services/posters')).qrCodePicture,
}
export type WorkerTasks = { [Name in keyof typeof tasks]: Awaited<ReturnType<typeof tasks[Name]>> }

/** Without `args`, the worker only loads what the task needs. */
export interface TaskRequest { task: keyof WorkerTasks, args?: unknown[] }
export interface TaskResult { result?: unknown, refusal?: string, fault?: unknown }

const send = (outcome: TaskResult) => process.send!(outcome)

process.on('message', async ({ task, args }: TaskRequest) => {
  try {
    const run = await tasks[task]() as (...args: unknown[]) => unknown
    // An empty `args` array still runs the task; only a missing one stops after loading.
    send(args ? { result: await run(...args) } : {})
  }
  catch (fault) {
    // An error's class doesn't survive the way between processes, so a refusal travels as its text
    // in a field of its own.
    send(fault instanceof Refusal ? { refusal: fault.message } : { fault })
  }
})

// A watchdog thread, which works even during an endless loop. It ends the process if it needs too much memory, or if
// the server is gone.
const [maxMemory] = process.argv.slice(2).map(Number)
/**
 * Compares bytes, and the parent's id as it was at the start: an orphan gets another parent.
 * Without the memory argument the comparison is false, and the first check kills the process.
 */
const isAllowed = `process.memoryUsage().rss < ${maxMemory} && process.ppid === ${process.ppid}`
// In a thread, `process.exit` would end just that thread, hence the signal.
new Worker(`setInterval(() => ${isAllowed} || process.kill(process.pid, 'SIGKILL'), 50)`, { eval: true }).unref()
process.on('disconnect', () => process.exit())

// Tells the parent that the message handler is in place.
send({})
