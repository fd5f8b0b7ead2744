import { fileName } from '@domain/resumes/fileName'
import { ConnectionError, fetchOrFail } from './errors'

interface FileOptions {
  /** The accepted types of files, as for `<input type="file">`: "image/*" or ".pdf,.docx". */
  accept?: string
  limit?: number
}

/** Lets the user choose files. Returns none if they cancel. */
export function chooseFiles({ accept = '', limit = 1 }: FileOptions = {}) {
  return new Promise<File[]>((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple: limit > 1, hidden: true })
    const done = () => {
      resolve([...input.files ?? []].slice(0, limit))
      input.remove()
    }
    input.addEventListener('change', done)
    input.addEventListener('cancel', done)
    document.body.append(input)
    input.click()
  })
}

/** Chrome on Android 14 offers no camera when only pictures are accepted. Adding a made-up type brings it back. */
const cameraType = /Android(?!.*; wv\)).*Chrome/.test(navigator.userAgent) ? ',android/allowCamera' : ''
export const pictureTypes = `image/png,image/jpeg,image/webp${cameraType}`
export const choosePicture = async () => (await chooseFiles({ accept: pictureTypes }))[0] as File | undefined

/** Converts the canvas to a picture file. Returns undefined if the device can't encode the picture. */
export function canvasToFile(canvas: HTMLCanvasElement, type: 'png' | 'jpeg' = 'png') {
  return new Promise<File | undefined>(resolve =>
    canvas.toBlob(
      content => resolve(content ? new File([content], `picture.${type}`, { type: content.type }) : undefined),
      `image/${type}`,
    ),
  )
}

/**
 * Downloads a file from the server. The browser fetches it by a link, because browsers inside other apps, such as
 * WeChat's, save nothing else; they take its name from the response. A HEAD request first checks that the file exists.
 */
export async function download(address: string, name: string) {
  const url = new URL(address, location.href)
  url.searchParams.set('name', fileName(name))
  const response = await fetchOrFail(url.href, { method: 'HEAD', cache: 'no-store' })
  if (!response.ok)
    throw new ConnectionError(`download returned ${response.status}`, response.status)
  Object.assign(document.createElement('a'), { href: url.href, download: fileName(name) }).click()
}
