import { modelLimits } from '../../limits'

export interface ModelSettings {
  /** The base URL of a server with the chat-completions protocol, up to "/v1". */
  url: string
  name: string
  key?: string
}

/**
 * The format of an answer: a text, a list whose entries have the same format, or an object. It is converted to a JSON
 * schema.
 */
export type AnswerFormat = 'text' | readonly [AnswerFormat] | { readonly [field: string]: AnswerFormat }
export type AnswerIn<F> = F extends 'text'
  ? string
  : F extends readonly [infer Entry]
    ? AnswerIn<Entry>[]
    : { -readonly [Field in keyof F]: AnswerIn<F[Field]> }

function schemaOf(format: AnswerFormat): object {
  if (format === 'text')
    return { type: 'string' }
  if (Array.isArray(format))
    return { type: 'array', items: schemaOf(format[0]) }
  const properties = Object.fromEntries(Object.entries(format).map(([field, part]) => [field, schemaOf(part)]))
  return { type: 'object', properties, required: Object.keys(format), additionalProperties: false }
}

/** Phrases that a model addresses to its user, and that don't belong to the text. */
const smallTalk = /^\s*(?:(?:非常|很)?抱歉|对不起|好的[，,！]|希望(?:这|对你)|作为(?:一[个名])?(?:AI|人工智能|语言模型)|I['’]m sorry|As an AI|Sure[,!])/i
/** The model's reasoning before its answer, and Markdown signs, which would be shown literally. */
const reasoningOrMarkdown = /^.*<\/think>|\*\*|(?<=")\s*(?:[-•*]|#+)\s+/gs

function hasFormat(format: AnswerFormat, value: any): boolean {
  if (format === 'text')
    return typeof value === 'string' && value.trim() !== '' && !smallTalk.test(value)
  if (Array.isArray(format))
    return Array.isArray(value) && value.every(item => hasFormat(format[0], item))
  return (
    typeof value === 'object'
    && value !== null
    && Object.entries(format).every(([field, part]) => hasFormat(part, value[field]))
  )
}

/** Why there is no answer. For privacy, the message contains nothing of the request or the reply. */
export class NoAnswer extends Error {}

async function readText(reply: Response) {
  const pieces: Uint8Array[] = []
  let length = 0
  for await (const piece of (reply.body ?? []) as unknown as AsyncIterable<Uint8Array>) {
    pieces.push(piece)
    length += piece.length
    // Leaving the loop aborts the reply, which may be endless.
    if (length > modelLimits.maxBytes)
      throw new NoAnswer('too long')
  }
  return Buffer.concat(pieces).toString()
}

/** Parses the JSON object in a text, which may be wrapped in Markdown. */
function parseJsonIn(text: unknown) {
  try {
    const string = String(text)
    return JSON.parse(string.slice(string.indexOf('{'), string.lastIndexOf('}') + 1))
  }
  catch {
    return undefined
  }
}

/** A language model on another server. After `deadline` its answers are of no use. */
export class Model {
  constructor(private settings: ModelSettings, private deadline = Infinity) {}

  /**
   * Returns the model's answer to `task` about `data`, or undefined if the answer doesn't have the requested format.
   */
  async ask<F extends AnswerFormat>(task: string, data: object, format: F): Promise<AnswerIn<F> | undefined> {
    const schema = schemaOf(format)
    const messages = [
      { role: 'system', content: `${task}\n只回答一个JSON对象，符合这个JSON Schema：${JSON.stringify(schema)}` },
      { role: 'user', content: JSON.stringify(data) },
    ]
    const signal = AbortSignal.timeout(Math.max(0, Math.min(modelLimits.timeout, this.deadline - Date.now())))
    try {
      let reply = await this.send(
        { messages, response_format: { type: 'json_schema', json_schema: { name: 'answer', strict: true, schema } } },
        signal,
      )
      // Some servers don't support schemas. The task describes the format as well.
      if ([400, 422, 500].includes(reply.status)) {
        await reply.body?.cancel()
        reply = await this.send({ messages }, signal)
      }
      if (!reply.ok)
        throw new NoAnswer(`status ${reply.status}`)
      const answer = parseJsonIn(String(parseJsonIn(await readText(reply))?.choices?.[0]?.message?.content).replace(reasoningOrMarkdown, ''))
      return hasFormat(format, answer) ? answer : undefined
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
