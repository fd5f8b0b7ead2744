import type { Rule } from './rules'
import { aroundQuotations } from '../wordLists'
import { hasSuffix, meetsConditions } from './conditions'
import { LineOfWords } from './line'
import { lists, rules, verbForms, verbs } from './rules'

/** Whether a captured text can be moved: whole words, and no negation such as 采购不是我负责的, which would be lost. */
function isMovable(line: LineOfWords, start: number, caught: string) {
  const end = start + caught.length
  const words = line.between(start, end)
  return (
    !/[的了]$/.test(caught)
    && line.starts.has(end)
    && !/^[不没未]/.test(words.at(-1) ?? '')
    && !words.some(word => lists['@stay'].includes(word))
  )
}

/** Removes the capital of a word that no longer begins the line. */
const lowercased = (text: string) =>
  text.replace(/^(?:The|A|An|All|Our|My|This|These|Both|Some)\b/, word => word.toLowerCase())

/** The better wording, with what the slots stand for. English verbs get the form that the rule asks for. */
function fillIn({ becomes, slots }: Rule, caught: string[]) {
  const formOf = (slot: string) => verbForms.indexOf(slot)
  const caughtVerbs = slots.flatMap((slot, index) =>
    verbForms.includes(slot) ? [verbs.find(verb => verb[formOf(slot)] === caught[index].toLowerCase())!] : [])
  return becomes.replace(/~|\{(\w+)\}/g, (token, name: string) =>
    verbForms.includes(name) ? caughtVerbs.shift()![formOf(name)] : lowercased(caught[slots.indexOf(name ?? token)]))
}

/** Applies a rule to the first place in the line where the rule fits, if any. */
function applyRule(rule: Rule, line: LineOfWords): string | undefined {
  const { text } = line
  const mayEndInWord = rule.conditions.some(([name]) => name === 'within-word')
  rule.search.lastIndex = 0
  for (let match = rule.search.exec(text); match; match = rule.search.exec(text)) {
    const [matched, ...caught] = match
    const start = match.index
    const end = start + matched.length
    rule.search.lastIndex = start + 1
    const isWhole
      = rule.lang === 'en' || (line.starts.has(start) && (mayEndInWord || (line.starts.has(end) && !hasSuffix(line, end))))
    const isDenied = /(?:[不没未]|没有)$/.test(text.slice(0, start))
    // A repeated character, as in 发发传单.
    const isRepeated = text[start] === text[start - 1]
    if (!isWhole || isDenied || isRepeated || !meetsConditions({ line, start, end, caught, rule }))
      continue
    let place = start
    const canMove = caught.every((part, index) => {
      place = text.indexOf(part, place)
      return rule.slots[index] !== '~' || isMovable(line, place, part)
    })
    const replacement = fillIn(rule, caught)
    // The new wording may contain the old one: 派发传单 must not be changed again.
    const isDone = replacement.includes(matched) && text.startsWith(replacement, start - replacement.indexOf(matched))
    if (!canMove || isDone)
      continue
    const changed = (text.slice(0, start) + replacement + text.slice(end)).replace(/(\w) {2,}\b/g, '$1 ')
    return rule.lang === 'en' && !text.slice(0, start).trim()
      ? changed.trimStart().replace(/^[a-z]/, char => char.toUpperCase())
      : changed
  }
}

/** Applies all rules, and repeats this as long as one rule makes another rule fit. */
function improved(sentence: string) {
  let text = sentence
  const lang = /[\u4E00-\u9FFF]/.test(text) ? 'zh' : 'en'
  const langRules = rules().filter(rule => rule.lang === lang)
  for (let round = 0, before = ''; round < 5 && before !== text; round++) {
    before = text
    let line = new LineOfWords(text)
    for (const rule of langRules) {
      for (
        let changed = applyRule(rule, line);
        changed !== undefined && changed !== text;
        changed = applyRule(rule, line)
      ) {
        text = changed
        line = new LineOfWords(text)
      }
    }
  }
  return text
}

/** Improves the wording of a sentence by the rules in rules.tsv. Quotations and addresses stay as they are. */
export const reworded = (sentence: string) => aroundQuotations(sentence, improved)
