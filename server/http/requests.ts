/*
 * Reads request bodies within limits of size, time and structure, and answers a breach with a
 * Refusal. Text is collected in memory and stays unparsed until parseBody, while readForm streams
 * the files of a form into a folder of their own. One AbortController connects the timer, the
 * parser and the disk writes, so that a failure in one stops the others. After a successful
 * receive, the caller has to run deleteFiles.
 */
import type { BusboyInstance } from '@fastify/busboy'
import type { HonoRequest } from 'hono'
import type { ReadableStream } from 'node:stream/web'
import { createWriteStream } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { fileTooLarge, largestFile } from '@domain/uploads'
import { Busboy } from '@fastify/busboy'
import { bodyLimits, largeRequestLimits } from '../limits'
import { malformed, Refusal } from '../refusals'

/** An uploaded file. It is deleted after the reply, unless a service has moved it. */
export interface ReceivedFile { name: string, size: number, path: string }

/** The body of a request: JSON text that isn't parsed yet, or a form. */
export interface RequestBody {
  text: string
  fields: Record<string, string>
  files: Record<string, ReceivedFile>
  deleteFiles: () => Promise<void>
}
/**
 * Shared between requests, and text bodies reuse its fields and files, so these objects must not
 * be modified.
 */
const noBody: RequestBody = { text: '', fields: {}, files: {}, deleteFiles: async () => {} }

/**
 * A chunked body doesn't announce its size, so it counts as large.
 */
export const isLarge = (req: HonoRequest) =>
  Number(req.header('content-length') ?? 0) > largeRequestLimits.minSize || !!req.header('transfer-encoding')

/** Receives the body of a request. Uploaded files are written to `folder`; without a folder, forms are refused. */
export async function receive(req: HonoRequest, folder?: string): Promise<RequestBody> {
  const { body } = req.raw
  if (req.method === 'GET' || !body)
    return noBody
  const type = req.header('content-type') ?? ''
  const isForm = /^multipart\/form-data/i.test(type)
  const tooLargeError = new Refusal(isForm ? fileTooLarge : '内容过长，请精简后再试', 413)
  // One character of a string takes up to three bytes in UTF-8.
  const maxSize = isForm ? largestFile + bodyLimits.text : bodyLimits.text * 3

  const controller = new AbortController()
  const { signal } = controller
  const startedAt = performance.now()
  let size = 0
  // Each received byte extends the time allowed, so a steady transfer may go on while a stalled
  // one is aborted. This applies to small bodies too.
  const timer = setInterval(() => {
    if (performance.now() - startedAt > largeRequestLimits.baseTime + size / largeRequestLimits.bytesPerMs)
      controller.abort(new Refusal('网络太慢，请稍后再试', 408))
  }, 1000)
  async function* limited(stream: AsyncIterable<Buffer>) {
    for await (const chunk of stream) {
      // Counts what really arrives, whatever content-length says, and throws before the excess
      // chunk reaches the parser or memory.
      size += chunk.length
      if (size > maxSize)
        throw tooLargeError
      yield chunk
    }
  }

  try {
    const stream = Readable.fromWeb(body as ReadableStream, { signal })
    if (isForm) {
      // Passed as a function, so that readForm can attach its listeners before the first byte
      // flows.
      const feed: FeedParser = parser => pipeline(stream, limited, parser, { signal })
      return await readForm(type, folder ?? malformed(), controller, feed)
    }
    const chunks: Buffer[] = []
    for await (const chunk of limited(stream))
      chunks.push(chunk)
    const text = Buffer.concat(chunks).toString()
    // The byte limit alone is too generous for Latin text. If 100 characters were allowed, 300
    // bytes would pass above: right for 100 Chinese characters, but 300 letters are refused here.
    if (text.length > bodyLimits.text)
      throw tooLargeError
    return { ...noBody, text }
  }
  catch (fault) {
    // The connection was lost, or the body isn't a valid form.
    throw signal.aborted ? signal.reason : fault instanceof Refusal ? fault : new Refusal('请求格式不正确', 400)
  }
  finally {
    clearInterval(timer)
  }
}

type FeedParser = (parser: BusboyInstance) => Promise<void>
async function readForm(
  type: string,
  folder: string,
  controller: AbortController,
  feed: FeedParser,
): Promise<RequestBody> {
  const formFolder = await mkdtemp(join(folder, 'form-'))
  const deleteFiles = () => rm(formFolder, { recursive: true, force: true })
  const fields: [string, string][] = []
  const files: [string, ReceivedFile][] = []
  const writes: Promise<void>[] = []
  try {
    const parser = new Busboy({ headers: { 'content-type': type }, limits: { parts: bodyLimits.parts } })
    // The parser merely skips parts beyond the limit, so without this the form would be accepted
    // incomplete.
    parser.on('partsLimit', () => controller.abort(new Refusal('请求格式不正确', 400)))
    parser.on('field', (name, value) => fields.push([name, value]))
    parser.on('file', (field, stream, name) => {
      // The file on disk is named by its index, so the client's file name never becomes part of a
      // path. Browsers send a quotation mark in the name as %22.
      const file = { name: name.replaceAll('%22', '"'), size: 0, path: join(formFolder, String(files.length)) }
      files.push([field, file])
      const disk = createWriteStream(file.path, { flush: true })
      const written = pipeline(stream, disk, { signal: controller.signal })
        .then(() => void (file.size = disk.bytesWritten))
      // These promises never reject: a failed write aborts the controller instead, and
      // throwIfAborted reports it below.
      writes.push(written.catch(fault => controller.abort(fault)))
    })
    await feed(parser)
    // The parser can finish before the files are on disk, and their sizes are set only then.
    await Promise.all(writes)
    controller.signal.throwIfAborted()
  }
  catch (fault) {
    // Ends writes that still wait for data; otherwise the next line could hang. If the signal is
    // already aborted, its first reason stays, and receive throws that one. The folder is deleted
    // only after the writes have stopped.
    controller.abort(fault instanceof Refusal ? fault : new Refusal('请求格式不正确', 400))
    await Promise.all(writes)
    await deleteFiles()
    throw fault
  }
  // If a field name occurs twice, the last one wins. The earlier file stays in the folder until
  // deleteFiles.
  return { text: '', fields: Object.fromEntries(fields), files: Object.fromEntries(files), deleteFiles }
}

export function parseBody(text: string): object {
  // An empty body counts as {}. Arrays pass the check below, while null, numbers and strings are
  // refused.
  const body = text ? parseJson(text) : {}
  if (typeof body !== 'object' || body === null)
    malformed()
  checkShape(body)
  return body
}

/** Refuses huge or deeply nested bodies, which the app never sends. */
function checkShape(body: object) {
  // Goes down level by level, without recursion. For {a: [1, {b: 2}]} the levels hold 1, 2 and 1
  // values. The limit on entries applies to each level separately.
  let level = [body]
  for (let depth = 0; level.length; depth++) {
    const values = level.flatMap(object => Object.values(object))
    if (depth > bodyLimits.maxDepth || values.length > bodyLimits.entries)
      malformed()
    level = values.filter(value => typeof value === 'object' && value !== null)
  }
}

function parseJson(text: string) {
  try {
    return JSON.parse(text)
  }
  catch {
    return malformed()
  }
}
