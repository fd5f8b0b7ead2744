import type { Stored } from '@domain/records'
import type { Provides } from '.'
import type { ReceivedFile } from '../http/requests'
import type { Records, Store } from '../store'
import { randomBytes } from 'node:crypto'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { open, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join, resolve } from 'node:path'
import { addDays, formatLongDate, oneDay } from '@domain/dates'
import { fileTooLarge, largestFile } from '@domain/uploads'
import { userKey } from '../http/caller'
import { maxPicturePixels, maxStoragePerUser, maxTemporaryFiles, pictureChecks } from '../limits'
import { Refusal } from '../refusals'
import { pixelCount } from './pixelCount'
import { stripMetadata } from './stripMetadata'
import { WorkQueue } from './workQueue'

export interface StoredFile extends Stored {
  userId: number
  /** The path below `FILE_URL`. Its random part keeps the file private. */
  url: string
  /** The original file name. */
  name: string
  size: number
  /** A temporary file: generated for immediate download, and deleted after a day. */
  lent?: boolean
  /** The resume that the file was printed from. */
  cvId?: number
  /** An old picture that still contains its metadata. */
  isWhole?: boolean
}

/** The first bytes of each accepted file type, in hexadecimal. A plain text may begin with anything. */
const signatures: Record<string, string> = {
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
/** Further types that are accepted as mail attachments. */
const attachmentSignatures: Record<string, string> = {
  '.xls': 'd0cf11e0',
  '.xlsx': '504b0304',
  '.ppt': 'd0cf11e0',
  '.pptx': '504b0304',
  '.zip': '504b0304',
  '.rar': '52617221',
}
const allSignatures = { ...signatures, ...attachmentSignatures }

/** File types that can be attached to mails. */
export const attachable = Object.keys(allSignatures)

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

/** The first bytes of a file, which tell its type. */
export async function firstBytesOf({ path }: ReceivedFile) {
  const file = await open(path)
  return file.read(Buffer.alloc(16), 0, 16, 0).then(({ buffer }) => buffer).finally(() => file.close())
}

/** Checks the size of a picture and removes its metadata, such as the location, which other users must not see. */
async function cleanPicture(file: ReceivedFile, type: string) {
  const bytes = await readFile(file.path)
  if (pixelCount(bytes, type)! > maxPicturePixels)
    throw new Refusal('图片尺寸过大，请缩小后再上传')
  const image = stripMetadata(bytes, type)
  await writeFile(file.path, image, { flush: true })
  return { ...file, size: image.length }
}

/** The owner of generated pictures that are public. */
const publicOwner = { id: 0 }

const secretName = (name: string) => randomBytes(16).toString('hex') + extname(name).toLowerCase()

/** Uploaded and generated files, each under a name that can't be guessed. */
export class Files {
  private files: Records<StoredFile>
  private root?: string
  private incomingFolder?: string
  private pictureQueue = new WorkQueue(pictureChecks)
  private pending = new Map<string, Promise<Buffer>>()

  constructor(private store: Store, private folder?: string) {
    this.files = store.records('file')
  }

  /** The folder for uploads in progress. Files that a stopped server has left there are deleted after a day. */
  incoming() {
    if (this.incomingFolder)
      return this.incomingFolder
    this.incomingFolder = join(this.ensureFolder(), 'incoming')
    mkdirSync(this.incomingFolder, { recursive: true })
    for (const name of readdirSync(this.incomingFolder)) {
      const path = join(this.incomingFolder, name)
      if (statSync(path).mtimeMs < Date.now() - oneDay)
        rmSync(path, { recursive: true })
    }
    return this.incomingFolder
  }

  /** Checks and stores an uploaded file. */
  async accept(file: ReceivedFile | undefined, user: { id: number }, types = Object.keys(signatures)) {
    if (!file?.size)
      throw new Refusal('请选择文件')
    if (file.size > largestFile)
      throw new Refusal(fileTooLarge)
    const extension = extname(file.name).toLowerCase()
    if (!types.includes(extension))
      throw new Refusal(`请选择${types.map(name => name.slice(1)).join('、')}格式的文件`)
    const firstBytes = (await firstBytesOf(file)).toString('hex')
    // Some apps name every picture .jpg, even a WebP.
    const candidates = pictures.includes(extension) ? [extension, ...pictures] : [extension]
    const type = candidates.find(type => firstBytes.startsWith(allSignatures[type]))
    if (!type)
      throw new Refusal(`这个文件已损坏，或不是真正的${extension.slice(1)}文件，请重新导出，或换一种格式`)
    const checked = pictures.includes(type)
      ? await this.pictureQueue.run(userKey(user), () => cleanPicture(file, type))
      : file
    return this.saveUpload(checked, file.name.slice(0, -extension.length) + type, user)
  }

  /** Stores an uploaded file that has been checked. */
  saveUpload(file: ReceivedFile, name: string, user: { id: number }) {
    if (this.files.sum({ userId: user.id }, 'size') + file.size > maxStoragePerUser)
      throw new Refusal(`上传的文件已超过${maxStoragePerUser / 1024 ** 3}GB，不能再上传了`)
    const url = secretName(name)
    renameSync(file.path, this.path({ url }))
    return this.files.insert({ userId: user.id, url, name, size: file.size })
  }

  /** Stores data that the server has generated or checked. */
  save(bytes: Uint8Array, name: string, user: { id: number }, more: Pick<StoredFile, 'lent' | 'cvId'> = {}) {
    const url = secretName(name)
    this.write(url, bytes)
    return this.files.insert({ userId: user.id, url, name, size: bytes.length, ...more })
  }

  /**
   * Stores a generated file for download. This also deletes files that are older than a day, and a user's oldest ones
   * beyond `maxTemporaryFiles`.
   */
  storeTemporary(bytes: Uint8Array, name: string, user = publicOwner) {
    const dayAgo = formatLongDate(addDays(this.store.now(), -1))
    const outdated = this.files.find({ lent: true }, { limit: 50 }).filter(({ gmtCreate }) => gmtCreate < dayAgo)
    const excess = this.files.find({ userId: user.id, lent: true }, { latestFirst: true, skip: maxTemporaryFiles })
    // One transaction for all deletions takes no longer than a single deletion.
    this.store.transaction(() => [...outdated, ...excess].forEach(file => this.remove(file)))
    return this.save(bytes, name, user, { lent: true })
  }

  /**
   * A file that belongs to the server. It is generated on the first request, and again after a new build. Simultaneous
   * requests share one generation.
   */
  async generateOnce(name: string, make: () => Promise<Buffer>) {
    const [written, built] = [join(this.ensureFolder(), name), 'dist/app/print.html'].map(path => statSync(path, { throwIfNoEntry: false }))
    if (written && written.mtimeMs > (built?.mtimeMs ?? 0))
      return this.read({ url: name })
    const result = this.pending.get(name) ?? make()
      .then((bytes) => {
        this.write(name, bytes)
        return bytes
      })
      .finally(() => this.pending.delete(name))
    this.pending.set(name, result)
    return result
  }

  remove({ url }: { url: string }) {
    rmSync(join(this.ensureFolder(), url), { force: true })
    this.files.remove({ url })
  }

  /** Deletes all files of a user except for `kept`. */
  erase(user: { id: number }, kept: string[]) {
    this.files.find({ userId: user.id }).filter(({ url }) => !kept.includes(url)).forEach(file => this.remove(file))
  }

  /** The record of a file. If an owner is given, the file must belong to them. */
  find(url: unknown, owner?: { id: number }) {
    const file = typeof url === 'string' ? this.files.first({ url }) : undefined
    return owner && file?.userId !== owner.id ? undefined : file
  }

  /**
   * The path of a file on the disk. If an old picture still contains its metadata, they are removed here, on its first
   * use: there may be too many old pictures to clean all at once.
   */
  path({ url }: { url: string }) {
    const path = join(this.ensureFolder(), url)
    const file = this.find(url)
    if (file?.isWhole) {
      try {
        const image = stripMetadata(readFileSync(path), extname(url))
        this.write(url, image)
        this.files.updateQuietly(file, { isWhole: false, size: image.length })
      }
      catch (fault) {
        // On a full disk, the picture is still shown. Its metadata is removed next time.
        console.error(`The metadata of ${url} couldn't be removed:`, fault)
      }
    }
    return path
  }

  read(file: { url: string }) {
    return readFileSync(this.path(file))
  }

  /** A user's signature as a data URL, for use in documents. */
  signature(url: string, owner: { id: number }) {
    const file = this.find(url, owner)
    if (!file || !pictures.includes(extname(url)))
      throw new Refusal('签名不存在，请重新签名')
    return `data:image/${extname(url).slice(1).replace('jpg', 'jpeg')};base64,${this.read(file).toString('base64')}`
  }

  private write(url: string, bytes: Uint8Array) {
    const path = join(this.ensureFolder(), url)
    const partialPath = `${path}.part`
    // The file is written under another name and then renamed, so that a full disk leaves no half file under the real
    // name.
    try {
      writeFileSync(partialPath, bytes, { flush: true })
      renameSync(partialPath, path)
    }
    catch (fault) {
      rmSync(partialPath, { force: true })
      throw fault
    }
  }

  private ensureFolder() {
    this.root ??= this.folder ?? mkdtempSync(join(tmpdir(), 'velto-'))
    mkdirSync(this.root, { recursive: true })
    return this.root
  }
}
