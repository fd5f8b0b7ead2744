import type { Printed } from './services/resumes/printer'
import type { Scenery } from './services/resumes/word/scenery'
import { readFile } from 'node:fs/promises'
import process from 'node:process'
import { Worker } from 'node:worker_threads'
import { Refusal } from './refusals'

/** What the server has done in a process of its own, since it takes long or nobody knows how long. */
const works = {
  readResume: async () => {
    const [{ readResume }] = await Promise.all([
      import('./services/resumes/importer/resume'),
      import('mammoth'),
      import('unpdf').then(({ getResolvedPDFJS }) => getResolvedPDFJS()),
    ])
    return async (file: string | Uint8Array, name: string) =>
      readResume(typeof file === 'string' ? await readFile(file) : Buffer.from(file), name)
  },
  writeWord: async () => {
    const [{ wordOf }, { plainScenery }, { resumeTree }] = await Promise.all([
      import('./services/resumes/word/document'),
      import('./services/resumes/word/plainScenery'),
      import('@domain/resumes/paper/tree'),
    ])
    return ({ resume, basic }: Printed, scenery?: Scenery) => {
      const tree = resumeTree(resume, basic, { mode: 'print' })!
      return wordOf(tree, scenery ?? plainScenery(tree))
    }
  },
  drawPuzzle: async () => (await import('./services/people/puzzlePicture')).drawPuzzle,
  codePicture: async () => (await import('./services/posters')).codePicture,
}
export type WorkerTasks = { [Name in keyof typeof works]: Awaited<ReturnType<typeof works[Name]>> }

/** Without anything `given`, what the work needs is only loaded. */
export interface TaskRequest { work: keyof WorkerTasks, given?: unknown[] }
export interface TaskResult { done?: unknown, refusal?: string, fault?: unknown }

const tell = (outcome: TaskResult) => process.send!(outcome)

process.on('message', async ({ work, given }: TaskRequest) => {
  try {
    const does = await works[work]() as (...given: unknown[]) => unknown
    tell(given ? { done: await does(...given) } : {})
  }
  catch (fault) {
    tell(fault instanceof Refusal ? { refusal: fault.message } : { fault })
  }
})

// A loop without an end looks neither at its memory nor for the server: this watches from beside.
const [memory] = process.argv.slice(2).map(Number)
const mayGoOn = `process.memoryUsage().rss < ${memory} && process.ppid === ${process.ppid}`
new Worker(`setInterval(() => ${mayGoOn} || process.kill(process.pid, 'SIGKILL'), 50)`, { eval: true }).unref()
process.on('disconnect', () => process.exit())

tell({})
