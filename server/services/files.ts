import type { Stored } from '@domain/records'
import type { Provides } from '.'
import type { ReceivedFile } from '../requests'
import type { Records, Store } from '../store'
import { randomBytes } from 'node:crypto'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { open, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join, resolve } from 'node:path'
import { addDays, formatLongDate, oneDay } from '@domain/dates'
import { largestFile, tooLarge } from '@domain/uploads'
import { userKey } from '../caller'
import { checking, largestPicture, largestStorage, mostLent } from '../limits'
import { Refusal } from '../refusals'
import { pixelCount } from './pixelCount'
import { stripMetadata } from './stripMetadata'
import { WorkQueue } from './workQueue'

export interface StoredFile extends Stored {
  userId: number
  /** The path below the address of all files. Its random part is what keeps the file private. */
  url: string
  /** The name under which it came. */
  name: string
  size: number
  /** Made to be fetched at once, and not kept for long. */
  lent?: boolean
  /** The resume that was printed. */
  cvId?: number
  /** An old picture, with all that came in its file. */
  isWhole?: boolean
}

/** How the bytes of each accepted type begin; a plain text as it likes. */
const beginnings: Record<string, string> = {
  '.jpg': 'ffd8ff',
  '.jpeg': 'ffd8ff',
  '.png': '89504e47',
  '.gif': '47494638',
  '.webp': '52494646',
  '.pdf': '25504446',
  '.docx': '504b0304',
  '.doc': 'd0cf11e0',
  '.txt': '',
}
/** What else can go with a mail. */
const packed: Record<string, string> = {
  '.xls': 'd0cf11e0',
  '.xlsx': '504b0304',
  '.ppt': 'd0cf11e0',
  '.pptx': '504b0304',
  '.zip': '504b0304',
  '.rar': '52617221',
}
const known = { ...beginnings, ...packed }

/** The types of file that employers take. */
export const enclosable = Object.keys(known)

export const pictures = ['.jpg', '.jpeg', '.png', '.gif', '.webp']

declare module '../store' {
  interface Kinds {
    file: StoredFile
  }
}

declare module '.' {
  interface Services { files: Files }
}

export const provides: Provides = { files: ({ store }, { data }) => new Files(store, data && resolve(data, 'files')) }

/** Enough of a file to know its type by. */
export async function beginningOf({ path }: ReceivedFile) {
  const file = await open(path)
  return file.read(Buffer.alloc(16), 0, 16, 0).then(({ buffer }) => buffer).finally(() => file.close())
}

/** Checks a picture, and leaves only its image in the file: whoever can see it may save it. */
async function pictureIn(file: ReceivedFile, type: string) {
  const bytes = await readFile(file.path)
  if (pixelCount(bytes, type)! > largestPicture)
    throw new Refusal('图片尺寸过大，请缩小后再上传')
  const image = stripMetadata(bytes, type)
  await writeFile(file.path, image, { flush: true })
  return { ...file, size: image.length }
}

/** Pictures that everybody may ask for are nobody's. */
const nobody = { id: 0 }

const secretName = (name: string) => randomBytes(16).toString('hex') + extname(name).toLowerCase()

/** Uploaded and rendered files, each under a name that nobody can guess. */
export class Files {
  private files: Records<StoredFile>
  private place?: string
  private doorstep?: string
  private checks = new WorkQueue(checking)
  private underway = new Map<string, Promise<Buffer>>()

  constructor(private store: Store, private folder?: string) {
    this.files = store.records('file')
  }

  /** Where files wait while they come in. What a stopped server has left there goes after a day. */
  incoming() {
    if (this.doorstep)
      return this.doorstep
    this.doorstep = join(this.home(), 'incoming')
    mkdirSync(this.doorstep, { recursive: true })
    for (const name of readdirSync(this.doorstep)) {
      const path = join(this.doorstep, name)
      if (statSync(path).mtimeMs < Date.now() - oneDay)
        rmSync(path, { recursive: true })
    }
    return this.doorstep
  }

  /** Checks what a user uploads, and keeps it. */
  async accept(file: ReceivedFile | undefined, user: { id: number }, types = Object.keys(beginnings)) {
    if (!file?.size)
      throw new Refusal('请选择文件')
    if (file.size > largestFile)
      throw new Refusal(tooLarge)
    const named = extname(file.name).toLowerCase()
    if (!types.includes(named))
      throw new Refusal(`请选择${types.map(name => name.slice(1)).join('、')}格式的文件`)
    const beginning = (await beginningOf(file)).toString('hex')
    // Some apps save each picture as a .jpg, also a WebP.
    const possible = pictures.includes(named) ? [named, ...pictures] : [named]
    const type = possible.find(type => beginning.startsWith(known[type]))
    if (!type)
      throw new Refusal(`这个文件已损坏，或不是真正的${named.slice(1)}文件，请重新导出，或换一种格式`)
    const kept = pictures.includes(type) ? await this.checks.run(userKey(user), () => pictureIn(file, type)) : file
    return this.take(kept, file.name.slice(0, -named.length) + type, user)
  }

  /** Keeps a file that has come and is what it should be. */
  take(file: ReceivedFile, name: string, user: { id: number }) {
    if (this.files.sum({ userId: user.id }, 'size') + file.size > largestStorage)
      throw new Refusal(`上传的文件已超过${largestStorage / 1024 ** 3}GB，不能再上传了`)
    const url = secretName(name)
    renameSync(file.path, this.path({ url }))
    return this.files.insert({ userId: user.id, url, name, size: file.size })
  }

  /** Stores bytes that the server has made or checked. */
  keep(bytes: Uint8Array, name: string, user: { id: number }, more: Pick<StoredFile, 'lent' | 'cvId'> = {}) {
    const url = secretName(name)
    this.write(url, bytes)
    return this.files.insert({ userId: user.id, url, name, size: bytes.length, ...more })
  }

  /**
   * Stores what the user fetches right away, or later from a page that still stands open. After a day, or when many of
   * theirs have followed, it goes with the next one: many never come back for another.
   */
  lend(bytes: Uint8Array, name: string, user = nobody) {
    const dayAgo = formatLongDate(addDays(this.store.now(), -1))
    const old = this.files.find({ lent: true }, { limit: 50 }).filter(({ gmtCreate }) => gmtCreate < dayAgo)
    const many = this.files.find({ userId: user.id, lent: true }, { latestFirst: true, skip: mostLent })
    // Together, as the disk takes as long for all as for one.
    this.store.transaction(() => [...old, ...many].forEach(file => this.remove(file)))
    return this.keep(bytes, name, user, { lent: true })
  }

  /**
   * A file of the server's own, made when it is first asked for and anew once the app has been built since. Whoever
   * asks meanwhile waits for the same one.
   */
  async made(name: string, make: () => Promise<Buffer>) {
    const [written, built] = [join(this.home(), name), 'dist/app/print.html'].map(path => statSync(path, { throwIfNoEntry: false }))
    if (written && written.mtimeMs > (built?.mtimeMs ?? 0))
      return this.read({ url: name })
    const making = this.underway.get(name) ?? make()
      .then((bytes) => {
        this.write(name, bytes)
        return bytes
      })
      .finally(() => this.underway.delete(name))
    this.underway.set(name, making)
    return making
  }

  remove({ url }: { url: string }) {
    rmSync(join(this.home(), url), { force: true })
    this.files.remove({ url })
  }

  /** Removes all files of a user but those named. */
  erase(user: { id: number }, kept: string[]) {
    this.files.find({ userId: user.id }).filter(({ url }) => !kept.includes(url)).forEach(file => this.remove(file))
  }

  /** The record of a file by its path; only its owner's, where an owner is given. */
  find(url: unknown, owner?: { id: number }) {
    const file = typeof url === 'string' ? this.files.first({ url }) : undefined
    return owner && file?.userId !== owner.id ? undefined : file
  }

  /** Where a file lies. Only now an old picture is left with its image alone: there may be many. */
  path({ url }: { url: string }) {
    const path = join(this.home(), url)
    const file = this.find(url)
    if (file?.isWhole) {
      try {
        const image = stripMetadata(readFileSync(path), extname(url))
        this.write(url, image)
        this.files.note(file, { isWhole: false, size: image.length })
      }
      catch (fault) {
        // A full disk hides no picture. The next time it is tried again.
        console.error(`${url} still tells more than its image:`, fault)
      }
    }
    return path
  }

  read(file: { url: string }) {
    return readFileSync(this.path(file))
  }

  /** A user's signature, to stand inside a document. */
  signature(url: string, owner: { id: number }) {
    const file = this.find(url, owner)
    if (!file || !pictures.includes(extname(url)))
      throw new Refusal('签名不存在，请重新签名')
    return `data:image/${extname(url).slice(1).replace('jpg', 'jpeg')};base64,${this.read(file).toString('base64')}`
  }

  private write(url: string, bytes: Uint8Array) {
    const path = join(this.home(), url)
    const part = `${path}.part`
    // Written beside its place and then moved there: a full disk leaves no half file under a valid name.
    try {
      writeFileSync(part, bytes, { flush: true })
      renameSync(part, path)
    }
    catch (fault) {
      rmSync(part, { force: true })
      throw fault
    }
  }

  private home() {
    this.place ??= this.folder ?? mkdtempSync(join(tmpdir(), 'velto-'))
    mkdirSync(this.place, { recursive: true })
    return this.place
  }
}
