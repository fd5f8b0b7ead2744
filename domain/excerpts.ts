/** What lists show of a text. Kept apart from the cleaning of HTML, which weighs as much as a page. */

/** At most so many characters of a text, with dots where it goes on. No emoji is cut in two. */
export const shortened = (text: string, most: number) =>
  text.length > most ? `${text.slice(0, most).replace(/\p{Surrogate}/gu, '')}...` : text

/** A text for a place between quotation marks: its own become single ones. */
export const withinQuotes = (text: string) => text.trim().replace(/[“"]([^“”"]*)[”"]/g, '‘$1’')

/** The length of a text as its field counts it: an emoji is one letter. */
export const lettersIn = (text: string) => [...text].length

/** The address of the first picture in a text, or "". */
export const firstPicture = (html: unknown) => /<img [^<>]*?src=["']([^"'<>]+)/.exec(String(html ?? ''))?.[1] ?? ''

/** The names of all uploaded pictures in a text. */
export const picturesIn = (html: string) => [...html.matchAll(/\/file\/images\/([\w-]+\.\w+)/g)].map(([, name]) => name)
