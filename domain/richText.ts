import sanitizeHtml from 'sanitize-html'

/** All that stays of a style. */
function alignment(style = '') {
  const side = /(?:^|;)\s*text-align\s*:\s*(left|right|center|justify)\s*(?:;|$)/i.exec(style)?.[1]
  return side && { style: `text-align:${side.toLowerCase()}` }
}

/** An uploaded picture by its path alone: the text outlives the address at which the app was opened. */
const uploaded = (src = '') => /^(?:https?:\/\/[^/]+)?(\/file\/images\/[\w-]+\.\w+)$/.exec(src)?.[1]

/** Where thousands of tags stay open, reading takes quadratic time. No page has so many: only its words stay. */
function sanitized(html: unknown, options: sanitizeHtml.IOptions) {
  const text = String(html ?? '')
  let open = 0
  function onOpenTag() {
    if (++open > 1000)
      throw new RangeError('too many open tags')
  }
  try {
    return sanitizeHtml(text, { ...options, onOpenTag, onCloseTag: () => void open-- })
  }
  catch (fault) {
    if (open <= 1000)
      throw fault
    return text.replace(/<[^>]*>?/g, ' ')
  }
}

/**
 * The one cleaning of HTML that users wrote or pasted: paragraphs, lists, emphasis, alignment and links stay,
 * everything else goes. The server cleans before it stores, and every view before it shows. Posts may hold uploaded
 * `pictures`, too.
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
    // Whoever reads the text looks at all tags that are open.
    nestingLimit: 50,
    transformTags: {
      '*': (tagName, { style, ...attribs }) => ({ tagName, attribs: { ...attribs, ...alignment(style) } }),
      // Footnotes from Word lead to a place on the page, which isn't kept: the app would close all its pages.
      'a': (tagName, attribs) => /^\s*#/.test(attribs.href) ? { tagName: 'span', attribs: {} } : { tagName, attribs },
      // Other pictures lose everything here and go at the end: an `exclusiveFilter` takes quadratic time.
      'img': (tagName, { src, alt = '图片', width }) => ({
        tagName,
        attribs: uploaded(src) ? { src: uploaded(src)!, alt, ...(width && /^\d+%?$/.test(width) && { width }) } : {},
      }),
    },
    allowedSchemes: ['http', 'https', 'mailto', 'tel'],
    nonTextTags: ['style', 'script', 'textarea', 'option', 'noscript', 'title', 'xml'],
  }).replaceAll('<img />', '')
}

/** What no editor writes. Where none of it stands, words are all outside of tags, and found ten times as fast. */
const unusual = /<(?!\/?(?:[abipsu]|br|div|em|h\d|li|[ou]l|span|strong)(?: [\w-]+="[^"<>]*")* ?\/?>)|&(?!(?:lt|gt|quot|nbsp|amp);)/

function wordsOf(html: unknown, between: string) {
  const text = String(html ?? '').replace(/<(?:\/(?:p|li|div|h\d)|br)\b[^<>]*>/gi, `$&${between}`)
  return (unusual.test(text) ? sanitized(text, { allowedTags: [], allowedAttributes: {} }) : text.replace(/<[^<>]*>/g, ''))
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&quot;/g, '"')
    .replace(/&nbsp;|\u00A0/g, ' ')
    .replace(/&amp;/g, '&')
}

/** A text on one line. Behind a Chinese stop there is room enough. */
export const oneLine = (text: string) => text.replace(/\s+/g, ' ').replace(/([，。！？；：、…”）]) /g, '$1').trim()

/** The text as a person reads it, on one line. */
export const plainText = (html: unknown) => oneLine(wordsOf(html, ' '))

/** The same with its lines, for a field without formatting. */
export const plainLines = (html: unknown) => wordsOf(html, '\n').trim()

/** The same where nothing else tells a list or where a link leads, as in the plain part of a mail. */
export function markedLines(html: unknown) {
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

/** Signs before the points of a list, Word's own among them. Two hide a name, or rate it: ○○医院, ★★★酒店. */
export const listSign
  = '(?!■■|●●|○○|★★|\\*\\*)[-–—•·▪■◆◇●○►▶➢➤✓✔★*\\uF06C-\\uF077\\uF0A7\\uF0A8\\uF0B7\\uF0D8\\uF0E8\\uF0FC]'
export const listNumber = '[（(]\\d{1,2}[)）]|\\d{1,2}[.．、)）](?!\\d)|[\\u2460-\\u2473][.、]?'
/** All that stands before the words of a point. */
export const listMark = new RegExp(`^(?:\\s*(?:${listSign}|${listNumber}))*\\s*`)

/** What was typed into such a field, as HTML. */
export const escapeHtml = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;')

export const isEmptyHtml = (html: unknown) => !plainText(html)
