import type { HonoRequest } from 'hono'
import { largestFile, request } from './limits'
import { malformed, Refusal } from './refusals'

export const tooLarge = `文件不能超过${largestFile / 1024 / 1024}MB`

export const isLarge = (req: HonoRequest) => Number(req.header('content-length') ?? 0) > request.text || !!req.header('transfer-encoding')

/** Body and files of a request, as they come from outside. */
export async function received(req: HonoRequest): Promise<{ body: Record<string, unknown>, files: Record<string, File> }> {
  if (req.method === 'GET')
    return { body: {}, files: {} }
  if (req.header('content-type')?.startsWith('multipart/form-data')) {
    const fields = Object.entries(await req.parseBody().catch(malformed))
    return {
      body: Object.fromEntries(fields.filter(([, value]) => typeof value === 'string')),
      files: Object.fromEntries(fields.filter(([, value]) => value instanceof File)) as Record<string, File>,
    }
  }
  const text = await req.text()
  if (text.length > request.text)
    throw new Refusal('内容过长，请精简后再试', 413)
  const body = text ? parsed(text) : {}
  if (typeof body !== 'object' || body === null)
    malformed()
  checkShape(body)
  return { body, files: {} }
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
