import type { BusboyInstance } from '@fastify/busboy'
import type { HonoRequest } from 'hono'
import type { ReadableStream } from 'node:stream/web'
import { createWriteStream } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { largestFile, tooLarge } from '@domain/uploads'
import { Busboy } from '@fastify/busboy'
import { receiving, request } from './limits'
import { malformed, Refusal } from './refusals'

/** A file that came with a request. It is gone once that is answered, unless somebody has moved it. */
export interface ReceivedFile { name: string, size: number, path: string }

/** What came with a request: a text that is still to be read, or a form. */
export interface Received {
  text: string
  fields: Record<string, string>
  files: Record<string, ReceivedFile>
  /** Removes the files. */
  forget: () => Promise<void>
}
const nothing: Received = { text: '', fields: {}, files: {}, forget: async () => {} }

export const isLarge = (req: HonoRequest) =>
  Number(req.header('content-length') ?? 0) > receiving.small || !!req.header('transfer-encoding')

/** Takes in what is sent, piece by piece. Files go into `folder` as they come; without one there are none. */
export async function receive(req: HonoRequest, folder?: string): Promise<Received> {
  const { body } = req.raw
  if (req.method === 'GET' || !body)
    return nothing
  const type = req.header('content-type') ?? ''
  const isForm = /^multipart\/form-data/i.test(type)
  const tooMuch = new Refusal(isForm ? tooLarge : '内容过长，请精简后再试', 413)
  // A letter takes up to three bytes.
  const most = isForm ? largestFile + request.text : request.text * 3

  const end = new AbortController()
  const { signal } = end
  const begun = performance.now()
  let size = 0
  const watch = setInterval(() => {
    if (performance.now() - begun > receiving.patience + size / receiving.slowest)
      end.abort(new Refusal('网络太慢，请稍后再试', 408))
  }, 1000)
  async function* counted(pieces: AsyncIterable<Buffer>) {
    for await (const piece of pieces) {
      size += piece.length
      if (size > most)
        throw tooMuch
      yield piece
    }
  }

  try {
    const pieces = Readable.fromWeb(body as ReadableStream, { signal })
    if (isForm)
      return await readForm(type, folder ?? malformed(), end, parser => pipeline(pieces, counted, parser, { signal }))
    const all: Buffer[] = []
    for await (const piece of counted(pieces))
      all.push(piece)
    const text = Buffer.concat(all).toString()
    if (text.length > request.text)
      throw tooMuch
    return { ...nothing, text }
  }
  catch (fault) {
    // Half a body is no request: its sender has hung up, or what they sent is no form.
    throw signal.aborted ? signal.reason : fault instanceof Refusal ? fault : new Refusal('请求格式不正确', 400)
  }
  finally {
    clearInterval(watch)
  }
}

type Reader = (parser: BusboyInstance) => Promise<void>
async function readForm(type: string, folder: string, end: AbortController, read: Reader): Promise<Received> {
  const place = await mkdtemp(join(folder, 'form-'))
  const forget = () => rm(place, { recursive: true, force: true })
  const fields: [string, string][] = []
  const files: [string, ReceivedFile][] = []
  const written: Promise<void>[] = []
  try {
    const parser = new Busboy({ headers: { 'content-type': type }, limits: { parts: request.parts } })
    parser.on('partsLimit', () => end.abort(new Refusal('请求格式不正确', 400)))
    parser.on('field', (name, value) => fields.push([name, value]))
    parser.on('file', (field, stream, name) => {
      const file = { name: name.replaceAll('%22', '"'), size: 0, path: join(place, String(files.length)) }
      files.push([field, file])
      const disk = createWriteStream(file.path, { flush: true })
      const whole = pipeline(stream, disk, { signal: end.signal }).then(() => void (file.size = disk.bytesWritten))
      written.push(whole.catch(fault => end.abort(fault)))
    })
    await read(parser)
    await Promise.all(written)
    end.signal.throwIfAborted()
  }
  catch (fault) {
    end.abort(fault instanceof Refusal ? fault : new Refusal('请求格式不正确', 400))
    await Promise.all(written)
    await forget()
    throw fault
  }
  return { text: '', fields: Object.fromEntries(fields), files: Object.fromEntries(files), forget }
}

/** A text as the values that it says. */
export function valuesOf(text: string): object {
  const body = text ? parsed(text) : {}
  if (typeof body !== 'object' || body === null)
    malformed()
  checkShape(body)
  return body
}

/** No page sends lists without an end, nor boxes in boxes in boxes. */
function checkShape(body: object) {
  let inside = [body]
  for (let deep = 0; inside.length; deep++) {
    const values = inside.flatMap(one => Object.values(one))
    if (deep > request.deep || values.length > request.entries)
      malformed()
    inside = values.filter(value => typeof value === 'object' && value !== null)
  }
}

function parsed(text: string) {
  try {
    return JSON.parse(text)
  }
  catch {
    return malformed()
  }
}
