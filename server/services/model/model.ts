import { thinking } from '../../limits'

export interface ModelSettings {
  /** Of a server that speaks the chat-completions protocol, up to "/v1". */
  url: string
  name: string
  key?: string
}

/** The form of an answer: a text, a list of one form, or fields. It becomes a JSON schema. */
export type Form = 'text' | readonly [Form] | { readonly [field: string]: Form }
export type Shaped<F> = F extends 'text'
  ? string
  : F extends readonly [infer Entry]
    ? Shaped<Entry>[]
    : { -readonly [Field in keyof F]: Shaped<F[Field]> }

function schemaOf(form: Form): object {
  if (form === 'text')
    return { type: 'string' }
  if (Array.isArray(form))
    return { type: 'array', items: schemaOf(form[0]) }
  const properties = Object.fromEntries(Object.entries(form).map(([field, one]) => [field, schemaOf(one)]))
  return { type: 'object', properties, required: Object.keys(form), additionalProperties: false }
}

/** What a model says to whoever asks it, and not for them. */
const talk = /^\s*(?:(?:非常|很)?抱歉|对不起|好的[，,！]|希望(?:这|对你)|作为(?:一[个名])?(?:AI|人工智能|语言模型)|I['’]m sorry|As an AI|Sure[,!])/i
/** What a model thinks before it answers, and signs of Markdown, which would show as they stand. */
const aside = /^.*<\/think>|\*\*|(?<=")\s*(?:[-•*]|#+)\s+/gs

function fits(form: Form, value: any): boolean {
  if (form === 'text')
    return typeof value === 'string' && value.trim() !== '' && !talk.test(value)
  if (Array.isArray(form))
    return Array.isArray(value) && value.every(one => fits(form[0], one))
  return (
    typeof value === 'object'
    && value !== null
    && Object.entries(form).every(([field, one]) => fits(one, value[field]))
  )
}

/** Why there is no answer. It holds nothing of what was sent or received: both may hold what is nobody's business. */
export class NoAnswer extends Error {}

async function textOf(reply: Response) {
  const pieces: Uint8Array[] = []
  let length = 0
  for await (const piece of (reply.body ?? []) as unknown as AsyncIterable<Uint8Array>) {
    pieces.push(piece)
    length += piece.length
    // Leaving the loop ends the reply, which might never end by itself.
    if (length > thinking.answer)
      throw new NoAnswer('too long')
  }
  return Buffer.concat(pieces).toString()
}

/** The JSON in a text, also where the model has put it into a frame of Markdown. */
function objectIn(text: unknown) {
  try {
    const whole = String(text)
    return JSON.parse(whole.slice(whole.indexOf('{'), whole.lastIndexOf('}') + 1))
  }
  catch {
    return undefined
  }
}

/** A language model on a server of its own. What it writes may be of use until a moment only. */
export class Model {
  constructor(private settings: ModelSettings, private until = Infinity) {}

  /** What the model answers to `task` over `data`, or nothing where it hasn't the asked form. */
  async ask<F extends Form>(task: string, data: object, form: F): Promise<Shaped<F> | undefined> {
    const schema = schemaOf(form)
    const messages = [
      { role: 'system', content: `${task}\n只回答一个JSON对象，符合这个JSON Schema：${JSON.stringify(schema)}` },
      { role: 'user', content: JSON.stringify(data) },
    ]
    const signal = AbortSignal.timeout(Math.max(0, Math.min(thinking.time, this.until - Date.now())))
    try {
      let reply = await this.send(
        { messages, response_format: { type: 'json_schema', json_schema: { name: 'answer', strict: true, schema } } },
        signal,
      )
      // Some servers know no schemas. The form stands in the task as well.
      if ([400, 422, 500].includes(reply.status)) {
        await reply.body?.cancel()
        reply = await this.send({ messages }, signal)
      }
      if (!reply.ok)
        throw new NoAnswer(`status ${reply.status}`)
      const answer = objectIn(String(objectIn(await textOf(reply))?.choices?.[0]?.message?.content).replace(aside, ''))
      return fits(form, answer) ? answer : undefined
    }
    catch (fault) {
      throw fault instanceof NoAnswer ? fault : new NoAnswer((fault as Error).name)
    }
  }

  private send(body: object, signal: AbortSignal) {
    const { url, name, key } = this.settings
    return fetch(`${url.replace(/(?<!\/)\/+$/, '')}/chat/completions`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...(key && { authorization: `Bearer ${key}` }) },
      body: JSON.stringify({ model: name, ...body }),
      redirect: 'error',
      signal,
    })
  }
}
