import type { Group } from './drafts'
import type { Teller } from './told/phrases'
import { common, rowFor } from './drafts'
import { asking, rows } from './told/spoken'

/** A keyword that is a known phrase as a whole: 贴发票, but not 会员办卡, where it is only the end. */
function phraseOf(keyword: string, { groups: own }: Teller) {
  const known = rows.filter(({ spoken }) => spoken === keyword)
  return known.find(({ groups }) => groups.some(group => own.includes(group)))
    ?? known.find(({ groups }) => !groups.length)
    ?? { becomes: keyword, asks: '' }
}

/** What a draft says and asks about a keyword. One that fits no sentence stands by itself. */
export function sentenceFor(keyword: string, trade: Group | undefined, teller: Teller) {
  const row = (trade && rowFor(keyword, trade)) ?? rowFor(keyword, common)
  if (row)
    return row.sentence.replace('{word}', row.word)
  const { becomes, asks } = phraseOf(keyword, teller)
  return asks ? asking(becomes, asks) : `${becomes}：【具体做了什么】，【结果怎样】`
}

/** The same without a question. */
export const plainly = (keyword: string, teller: Teller) =>
  rowFor(keyword, common)?.sentence.startsWith('用{word}') ? `使用${keyword}` : phraseOf(keyword, teller).becomes

/** In English, keywords of one kind share a sentence. */
export function englishSentences(keywords: string[], trade?: Group) {
  const said = new Map<string, string[]>()
  for (const keyword of keywords) {
    const { sentence, word } = (trade && rowFor(keyword, trade))
      ?? { sentence: `${keyword}: [what exactly you did], with [what result]`, word: '' }
    said.set(sentence, [...said.get(sentence) ?? [], word])
  }
  return [...said].map(([sentence, words]) => sentence.replace('{word}', [...new Set(words)].join(' and ')))
}
