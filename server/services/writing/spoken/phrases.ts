import { groupBy } from '@domain/tables/rows'
import { lists as known } from '../wording/rules'
import { wordsIn } from '../wordLists'
import { lists, rows } from './table'

/** The author of a text, by the groups of their job: the same phrase may mean something else in another trade. */
export interface Author { groups: string[] }

/** Phrases by their first character: the longest first, and those of a trade before general ones. */
const byFirstCharacter = new Map(groupBy(
  rows.map(row => ({ ...row, first: row.spoken[0] }))
    .toSorted((a, b) => b.spoken.length - a.spoken.length || b.groups.length - a.groups.length),
  'first',
))
const phrasesAt = (text: string, { groups: authorGroups }: Author) =>
  (byFirstCharacter.get(text[0]?.toLowerCase()) ?? []).filter(({ spoken, groups }) =>
    text.toLowerCase().startsWith(spoken) && (!groups.length || groups.some(group => authorGroups.includes(group))))

/** What may follow a phrase. In 收银员, 做饭时 and 买菜也是我, the phrase means something else. */
const phraseEnd = /^(?:$|[、和与及跟，\d两二三四五六七八九十几])/

/** The known phrase that a text begins with. `tried` caches the results, as 打电话约面试 may be one phrase or two. */
function phraseAt(text: string, author: Author, tried = new Map<string, typeof rows[number] | undefined>()) {
  if (!tried.has(text)) {
    tried.set(text, phrasesAt(text, author).find(({ spoken }) => {
      const rest = text.slice(spoken.length)
      return phraseEnd.test(rest) || !!phraseAt(rest, author, tried)
    }))
  }
  return tried.get(text)
}

/** Characters before a phrase that change its meaning, or say that the user hasn't done it: 没修过, 怎么下地, 他们做手工, 写了配乐. */
const notDone = /[不没未每各那这种几的么们他她了着]$/

/**
 * Replaces the known phrases of a clause by their written form. `asks` is the question that belongs to the last one.
 */
export function writtenForm(clause: string, author: Author) {
  let end = 0
  /** The word that ends at each position. */
  const wordBefore = new Map([[0, ''], ...wordsIn(clause).map((word): [number, string] => [end += word.length, word])])
  let text = ''
  let asks = ''
  let lastEnd = 0
  for (let place = 0; place < clause.length;) {
    // A phrase isn't replaced if it is the end of a longer one, such as 接电话 in 转接电话.
    const isApart = wordBefore.has(place) && (place === lastEnd || !known['@prefix'].includes(wordBefore.get(place)!))
    // Phrases aren't replaced in an enumeration such as 取餐送餐爬楼打电话, of which only the end would change.
    const isInRow = [...wordBefore].filter(([end, word]) =>
      end > lastEnd && end < place && lists['@deeds'].includes(word[0])).length > 1
    // Phrases aren't replaced where a character is repeated, as in 发发传单 and 换灯换开关.
    const isRepeated = clause.slice(lastEnd, place).includes(clause[place])
    const isOpen = isApart && !isInRow && !isRepeated && !notDone.test(text)
    const phrase = isOpen && phraseAt(clause.slice(place), author)
    if (phrase) {
      // Two phrases in a row: 洗菜切菜 becomes 洗菜、切菜.
      text += (place && place === lastEnd ? '、' : '') + phrase.becomes
      asks = phrase.asks
      lastEnd = place += phrase.spoken.length
    }
    else {
      text += clause[place++]
    }
  }
  return { text, asks }
}

const verbs = [...['@verb', '@act', '@task'].flatMap(name => known[name]), ...lists['@deeds']]
const leadIn = /^(?:每[天周月晚]|周末|[早晚]上|中午|会|负责)+/
/** Whether a clause describes an activity of its own, and not the result of another one. */
export function isActivity(clause: string, author: Author) {
  const text = clause.replace(leadIn, '')
  const [first = ''] = wordsIn(text)
  return text.length > 1 && !/[了过得就才都也是有没后]|的$/.test(text)
    && (/^[帮给为]/.test(text) || !!phraseAt(text, author) || verbs.includes(first))
}
