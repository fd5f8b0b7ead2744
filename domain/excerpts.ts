/**
 * Excerpts of texts for lists. These functions aren't in `richText.ts`, because the HTML parser there would double the
 * size of a page's code.
 */

/** Cuts off a text after `maxLength` characters, and adds dots. An emoji is never cut in half. */
export const truncateText = (text: string, maxLength: number) =>
  text.length > maxLength ? `${text.slice(0, maxLength).replace(/\p{Surrogate}/gu, '')}...` : text

/** Prepares a text for being quoted: quotation marks inside the text become single ones. */
export const withinQuotes = (text: string) => text.trim().replace(/[“"]([^“”"]*)[”"]/g, '‘$1’')

/** The length of a text as input fields count it: an emoji is one character. */
export const characterCount = (text: string) => [...text].length

/** The address of the first picture in an HTML text, or "". */
export const firstPicture = (html: unknown) => /<img [^<>]*?src=["']([^"'<>]+)/.exec(String(html ?? ''))?.[1] ?? ''

/** The file names of all uploaded pictures in an HTML text. */
export const picturesIn = (html: string) => [...html.matchAll(/\/file\/images\/([\w-]+\.\w+)/g)].map(([, name]) => name)
