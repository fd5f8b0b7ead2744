import { fileName } from '@domain/resumes/fileName'
import { ConnectionFault, fetchOrFail } from './faults'

interface Wanted {
  /** As the browser's file input understands it: "image/*" or ".pdf,.docx". */
  accept?: string
  limit?: number
}

/** Lets the user choose files; none when they change their mind. */
export function chooseFiles({ accept = '', limit = 1 }: Wanted = {}) {
  return new Promise<File[]>((answer) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple: limit > 1, hidden: true })
    const done = () => {
      answer([...input.files ?? []].slice(0, limit))
      input.remove()
    }
    input.addEventListener('change', done)
    input.addEventListener('cancel', done)
    document.body.append(input)
    input.click()
  })
}

/** Where only pictures will do, Chrome on Android 14 hides the camera. A type that no file has brings it back. */
const forCamera = /Android(?!.*; wv\)).*Chrome/.test(navigator.userAgent) ? ',android/allowCamera' : ''
export const pictureTypes = `image/png,image/jpeg,image/webp${forCamera}`
export const choosePicture = async () => (await chooseFiles({ accept: pictureTypes }))[0] as File | undefined

/** What was drawn, as a file; nothing where the device could not write it. */
export function pictureOf(canvas: HTMLCanvasElement, type: 'png' | 'jpeg' = 'png') {
  return new Promise<File | undefined>(answer =>
    canvas.toBlob(
      content => answer(content ? new File([content], `picture.${type}`, { type: content.type }) : undefined),
      `image/${type}`,
    ),
  )
}

/**
 * Saves a file of the server on the device, under a name that every system takes. Browsers within other apps, such as
 * WeChat's, take only what they can fetch themselves, and read its name in the answer. Others fetch it, too, whatever
 * is in their cache. So that it travels once, the server is only asked here whether it is there.
 */
export async function download(address: string, name: string) {
  const place = new URL(address, location.href)
  place.searchParams.set('name', fileName(name))
  const reply = await fetchOrFail(place.href, { method: 'HEAD', cache: 'no-store' })
  if (!reply.ok)
    throw new ConnectionFault(`download answered ${reply.status}`, reply.status)
  Object.assign(document.createElement('a'), { href: place.href, download: fileName(name) }).click()
}
