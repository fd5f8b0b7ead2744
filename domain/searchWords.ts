/** The words of a search text, 20 at most. */
export const searchWords = (text: string) => text.toLowerCase().split(/\s+/).filter(Boolean).slice(0, 20)
