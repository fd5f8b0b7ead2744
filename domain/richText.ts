import sanitizeHtml from 'sanitize-html'

/** The text alignment, which is the only style that is kept. */
function alignment(style = '') {
  const position = /(?:^|;)\s*text-align\s*:\s*(left|right|center|justify)\s*(?:;|$)/i.exec(style)?.[1]
  return position && { style: `text-align:${position.toLowerCase()}` }
}

/** The path of an uploaded picture, without the app's address, which may change. */
const uploadedPath = (src = '') => /^(?:https?:\/\/[^/]+)?(\/file\/images\/[\w-]+\.\w+)$/.exec(src)?.[1]

/**
 * Sanitizing takes quadratic time if thousands of tags are left open, which no editor does. All tags of such a text are
 * removed.
 */
function sanitized(html: unknown, options: sanitizeHtml.IOptions) {
  const text = String(html ?? '')
  let openTags = 0
  function onOpenTag() {
    if (++openTags > 1000)
      throw new RangeError('too many open tags')
  }
  try {
    return sanitizeHtml(text, { ...options, onOpenTag, onCloseTag: () => void openTags-- })
  }
  catch (fault) {
    if (openTags <= 1000)
      throw fault
    return text.replace(/<[^>]*>?/g, ' ')
  }
}

/**
 * Sanitizes HTML that users wrote or pasted. Paragraphs, lists, emphasis, alignment and links stay, and in posts
 * uploaded `pictures`. The server sanitizes a text before storing it, and each page before showing it.
 */
export function cleanHtml(html: unknown, { pictures = false } = {}) {
  return sanitized(html, {
    allowedTags: [
      'p',
      'br',
      'ul',
      'ol',
      'li',
      'strong',
      'b',
      'em',
      'i',
      'u',
      's',
      'a',
      'span',
      'div',
      'blockquote',
      'h2',
      'h3',
      ...(pictures ? ['h1', 'img'] : []),
    ],
    allowedAttributes: { '*': ['style', 'class', 'data-list'], 'a': ['href'], 'img': ['src', 'alt', 'width'] },
    allowedClasses: { '*': ['ql-align-*', 'ql-indent-*'] },
    parseStyleAttributes: false,
    // Deep nesting slows down every parser.
    nestingLimit: 50,
    transformTags: {
      '*': (tagName, { style, ...attribs }) => ({ tagName, attribs: { ...attribs, ...alignment(style) } }),
      // Footnotes from Word link to anchors that are removed here. Such a link would close all pages of the app.
      'a': (tagName, attribs) => /^\s*#/.test(attribs.href) ? { tagName: 'span', attribs: {} } : { tagName, attribs },
      // Other pictures lose their attributes here and are removed at the end, as an `exclusiveFilter` takes quadratic
      // time.
      'img': (tagName, { src, alt = '图片', width }) => ({
        tagName,
        attribs: uploadedPath(src) ? { src: uploadedPath(src)!, alt, ...(width && /^\d+%?$/.test(width) && { width }) } : {},
      }),
    },
    allowedSchemes: ['http', 'https', 'mailto', 'tel'],
    nonTextTags: ['style', 'script', 'textarea', 'option', 'noscript', 'title', 'xml'],
  }).replaceAll('<img />', '')
}

/** Markup that our editor never writes. Without any, tags can be removed by a regular expression, ten times as fast. */
const unusualMarkup = /<(?!\/?(?:[abipsu]|br|div|em|h\d|li|[ou]l|span|strong)(?: [\w-]+="[^"<>]*")* ?\/?>)|&(?!(?:lt|gt|quot|nbsp|amp);)/

function wordsOf(html: unknown, separator: string) {
  const text = String(html ?? '').replace(/<(?:\/(?:p|li|div|h\d)|br)\b[^<>]*>/gi, `$&${separator}`)
  return (unusualMarkup.test(text) ? sanitized(text, { allowedTags: [], allowedAttributes: {} }) : text.replace(/<[^<>]*>/g, ''))
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&quot;/g, '"')
    .replace(/&nbsp;|\u00A0/g, ' ')
    .replace(/&amp;/g, '&')
}

/** Puts a text on one line. Chinese punctuation needs no space after it. */
export const oneLine = (text: string) => text.replace(/\s+/g, ' ').replace(/([，。！？；：、…”）]) /g, '$1').trim()

/** The plain text of HTML, on one line. */
export const plainText = (html: unknown) => oneLine(wordsOf(html, ' '))

/** The plain text of HTML with its line breaks, for input fields without formatting. */
export const plainLines = (html: unknown) => wordsOf(html, '\n').trim()

/** The plain text of HTML with list markers and the addresses of links, for mails. */
export function plainTextForMail(html: unknown) {
  let isNumbered = false
  let number = 0
  function marked(tag: string, list: string) {
    if (!list)
      return `${tag}${isNumbered && !tag.includes('bullet') ? `${++number}. ` : '- '}`
    isNumbered = list === 'ol'
    number = 0
    return tag
  }
  return plainLines(cleanHtml(html)
    .replace(/<a href="(?:mailto:|tel:)?([^"]*)"[^<>]*>(.*?)<\/a>/g, (_, address, text) => text.includes(address) ? text : `${text}（${address}）`)
    .replace(/<(?:(ol|ul)|li)\b[^<>]*>/g, marked))
}

/** Bullets of lists, including Word's own characters. Two in a row are part of a name or a rating: ○○医院, ★★★酒店. */
export const listSign
  = '(?!■■|●●|○○|★★|\\*\\*)[-–—•·▪■◆◇●○►▶➢➤✓✔★*\\uF06C-\\uF077\\uF0A7\\uF0A8\\uF0B7\\uF0D8\\uF0E8\\uF0FC]'
export const listNumber = '[（(]\\d{1,2}[)）]|\\d{1,2}[.．、)）](?!\\d)|[\\u2460-\\u2473][.、]?'
/** Everything before the text of a list entry. */
export const listMark = new RegExp(`^(?:\\s*(?:${listSign}|${listNumber}))*\\s*`)

/** Converts plain text to HTML. */
export const escapeHtml = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;')

export const isEmptyHtml = (html: unknown) => !plainText(html)
