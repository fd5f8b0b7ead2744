/** The words that somebody looks for. Nobody types more of them. */
export const searchWords = (text: string) => text.toLowerCase().split(/\s+/).filter(Boolean).slice(0, 20)
