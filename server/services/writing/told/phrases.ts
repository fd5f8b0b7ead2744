import { grouped } from '@domain/tables/rows'
import { lists as known } from '../wording'
import { wordsIn } from '../wordLists'
import { lists, rows } from './spoken'

/** Who tells it, by the groups of their job: words mean what they mean in somebody's trade. */
export interface Teller { groups: string[] }

/** The longest first, and those of one trade before what everybody says. */
const byFirst = new Map(grouped(
  rows.map(row => ({ ...row, first: row.spoken[0] }))
    .toSorted((a, b) => b.spoken.length - a.spoken.length || b.groups.length - a.groups.length),
  'first',
))
const phrasesAt = (text: string, { groups: own }: Teller) =>
  (byFirst.get(text[0]?.toLowerCase()) ?? []).filter(({ spoken, groups }) =>
    text.toLowerCase().startsWith(spoken) && (!groups.length || groups.some(group => own.includes(group))))

/** What may follow a phrase: 收银员, 做饭时 and 买菜也是我 say something else. */
const apart = /^(?:$|[、和与及跟，\d两二三四五六七八九十几])/

/** The known phrase that a text begins with. What has been `tried` isn't tried again: 打电话约面试 is one phrase, or two. */
function phraseAt(text: string, teller: Teller, tried = new Map<string, typeof rows[number] | undefined>()) {
  if (!tried.has(text)) {
    tried.set(text, phrasesAt(text, teller).find(({ spoken }) => {
      const rest = text.slice(spoken.length)
      return apart.test(rest) || !!phraseAt(rest, teller, tried)
    }))
  }
  return tried.get(text)
}

/** 没修过, 怎么下地, 他们做手工 and 写了配乐 tell of no such deed. */
const closed = /[不没未每各那这种几的么们他她了着]$/

/** A clause with its known phrases in their written form, each in its place, and what the last of them asks. */
export function written(clause: string, teller: Teller) {
  let end = 0
  /** The word that ends at each place. */
  const before = new Map([[0, ''], ...wordsIn(clause).map((word): [number, string] => [end += word.length, word])])
  let text = ''
  let asks = ''
  let lastEnd = 0
  for (let place = 0; place < clause.length;) {
    // 发发传单, 换灯换开关: what is told alike stays alike.
    // 转接电话 and 访谈客户 are one deed each.
    const isApart = before.has(place) && (place === lastEnd || !known['@prefix'].includes(before.get(place)!))
    // 取餐送餐爬楼打电话 is a row: its end alone would stand out.
    const isInRow = [...before].filter(([end, word]) =>
      end > lastEnd && end < place && lists['@deeds'].includes(word[0])).length > 1
    const isOpen = isApart && !isInRow && !closed.test(text) && !clause.slice(lastEnd, place).includes(clause[place])
    const phrase = isOpen && phraseAt(clause.slice(place), teller)
    if (phrase) {
      // 洗菜切菜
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
const opening = /^(?:每[天周月晚]|周末|[早晚]上|中午|会|负责)+/
/** Whether a clause tells a deed that can stand by itself, and not what came of another one. */
export function isDeed(clause: string, teller: Teller) {
  const text = clause.replace(opening, '')
  const [first = ''] = wordsIn(text)
  return text.length > 1 && !/[了过得就才都也是有没后]|的$/.test(text)
    && (/^[帮给为]/.test(text) || !!phraseAt(text, teller) || verbs.includes(first))
}
