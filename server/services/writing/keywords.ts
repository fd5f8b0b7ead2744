import type { Group } from './drafts'
import type { Author } from './spoken/phrases'
import { generalTrade, patternFor } from './drafts'
import { rows, withQuestion } from './spoken/table'

/** The written form of a keyword that is a known phrase as a whole: 贴发票, but not 会员办卡, which only ends with one. */
function phraseOf(keyword: string, { groups: authorGroups }: Author) {
  const matches = rows.filter(({ spoken }) => spoken === keyword)
  return matches.find(({ groups }) => groups.some(group => authorGroups.includes(group)))
    ?? matches.find(({ groups }) => !groups.length)
    ?? { becomes: keyword, asks: '' }
}

/** The sentence for a keyword, with questions to the user. Unknown keywords get general questions. */
export function sentenceFor(keyword: string, trade: Group | undefined, author: Author) {
  const row = (trade && patternFor(keyword, trade)) ?? patternFor(keyword, generalTrade)
  if (row)
    return row.sentence.replace('{word}', row.word)
  const { becomes, asks } = phraseOf(keyword, author)
  return asks ? withQuestion(becomes, asks) : `${becomes}：【具体做了什么】，【结果怎样】`
}

/** The sentence for a keyword without questions: 使用Excel. */
export const plainSentence = (keyword: string, author: Author) =>
  patternFor(keyword, generalTrade)?.sentence.startsWith('用{word}') ? `使用${keyword}` : phraseOf(keyword, author).becomes

/** English sentences for keywords. Keywords with the same sentence share it. */
export function englishSentences(keywords: string[], trade?: Group) {
  const wordsBySentence = new Map<string, string[]>()
  for (const keyword of keywords) {
    const { sentence, word } = (trade && patternFor(keyword, trade))
      ?? { sentence: `${keyword}: [what exactly you did], with [what result]`, word: '' }
    wordsBySentence.set(sentence, [...wordsBySentence.get(sentence) ?? [], word])
  }
  return [...wordsBySentence].map(([sentence, words]) => sentence.replace('{word}', [...new Set(words)].join(' and ')))
}
