import type { Word } from './leads'
import type { Deed, Found, Teller } from './phrases'
import { jobMeant, professionOf } from '../../professions/professions'
import { reworded } from '../wording'
import { aroundQuotations, oneOf } from '../wordLists'
import { amountSource, isDuration, startsWithAmount, tellsAmount, written } from './amounts'
import { deedAt, isAboutPeople, nextDeedAt } from './deeds'
import { detailOf } from './details'
import { leadOf, organisation } from './leads'
import { isOfUse, partsOf, turned } from './parts'
import { pairsOf, questionOf } from './spoken'

/** One thing that the user has done, as a resume puts it. */
interface Point {
  /** When, where, with what and with whom. */
  lead: Word[]
  deeds: Deed[]
  amount: string
  details: string[]
}

const textOf = (words: Word[]) => words.map(({ text }) => text).join('')

// People

const people = new Map([...pairsOf('@people'), ...pairsOf('@who')])
const anybody = oneOf([...people.keys()])
const person = new RegExp(anybody, 'g')
const namesIn = (text: string) =>
  (text.match(person) ?? []).filter(name => !/^[他她]/.test(name)).map(name => people.get(name)!)

const relative = /爷爷|奶奶|外[婆公]|姥|[父母]亲|公公|婆婆|岳/

/** 师傅在旁边看着 */
const guided = new RegExp(`^(${anybody})[就会都]?在?(?:旁边|边上|一边|后面)?(?:看着|盯着|指导)$`)
/** 不是我一个人拉的 */
const shared = /^也?不[全都]?是我(?:一个人|自己|独自)/
// Points

/** The deeds of one breath, and what is told behind them. */
function deedsIn(text: string, teller: Teller) {
  const deeds: Deed[] = []
  let found: Found | undefined = deedAt(text, teller)
  let lead: Word[] = []
  let rest = text
  while (found) {
    deeds.push({ ...found.deed, text: textOf(lead) + found.deed.text })
    rest = found.rest
    const next = leadOf(rest.replace(/^(?:[、和还再又也]|以及|然后|并且?|顺便)+/, ''), teller)
    lead = next.words
    found = next.isGone ? undefined : nextDeedAt(next.rest, teller, !lead.length)
    if (found?.deed.isBare)
      break
  }
  return { deeds, rest }
}

const onlyAmount = new RegExp(`^约?${amountSource}$`)

class Telling {
  readonly points: Point[] = []
  /** Reasons and times that were told before their deed. */
  private pending: Word[] = []
  /** 从来没有丢过件，送快递两年 */
  private denials: string[] = []
  private isDaily = false
  /** Nothing of the sentence has been read yet: what it tells is something new. */
  private isNew = false
  private named = new Set<string>()

  constructor(private teller: Teller) {}

  sentence(text: string) {
    this.isDaily = false
    this.isNew = true
    for (const said of partsOf(text)) {
      // 他们 are those who were named, if nobody else was.
      const part = said.replace(/(?<=.)[他她]们?/g, (pronoun, place) => {
        const [only, another] = new Set([...this.named, ...namesIn(said.slice(0, place))])
        return another ? pronoun : only ?? pronoun
      })
      this.part(part)
      this.isNew = false
      namesIn(said).forEach(one => this.named.add(one))
    }
  }

  /** Whoever looks after their grandfather isn't asked how many they look after. */
  isAtHome({ deeds: [deed] }: Point) {
    return isAboutPeople(deed) && relative.test([...this.named].join())
  }

  end() {
    const left = [...this.denials, ...this.pending.map(({ kind, text }) => (kind === 'place' ? `${text}工作` : text))]
    if (left.length && !this.points.length)
      this.points.push({ lead: [], deeds: [], amount: '', details: [] })
    this.points.at(-1)?.details.push(...left)
  }

  private part(said: string) {
    const last = this.points.at(-1)
    const [, master] = guided.exec(said) ?? []
    const [, reason] = /^(?:因为|由于)(.+)$/.exec(said) ?? []
    if (last?.deeds.length && shared.test(said))
      last.lead.push({ kind: 'other', text: '与他人共同' })
    else if (master)
      last?.lead.unshift({ kind: 'learning', text: `在${people.get(master)}指导下` })
    else if (reason)
      this.pending.push({ kind: 'other', text: `因${reason}，` })
    else if (isOfUse(said))
      this.read(turned(said, this.teller))
  }

  private read(text: string) {
    const { words, rest, isGone, inCharge } = leadOf(text, this.teller)
    const last = this.points.at(-1)
    if (isGone)
      return
    if (!rest) {
      if (!words.every(({ kind }) => kind === 'time' || kind === 'every' || kind === 'place'))
        this.tell(text)
      else if (last && words[0]?.kind === 'every')
        last.details.push(textOf(words))
      else this.pending.push(...words)
      return
    }
    const namesSomebody = words.some(({ text }) => /^[为与]|^协助./.test(text))
    const { deeds, rest: more } = deedsIn(rest, { ...this.teller, namesSomebody })
    const isBare = deeds.length === 1 && !!deeds[0].isBare && words.every(({ kind }) => /time|every|once/.test(kind))
    const tellsMore = last && (isBare || words.some(({ each }) => each))
    // 一天 is each day, unless it was one: 一天卖了800块.
    const lead = words.map(word => (word.each && !/[了过]/.test(rest) ? { ...word, text: word.each } : word))
    const [, long] = /^[做干待][了过](.+)$/.exec(rest) ?? []
    if (long && isDuration(long) && words.some(({ kind }) => kind === 'place'))
      return this.begin(lead, [{ verb: '干', thing: '', text: '工作', amount: long }])
    if (inCharge && deeds.length === 1 && deeds[0].text.length < 3)
      deeds[0].text = `负责${deeds[0].text}`
    if (deeds.length && !tellsMore)
      this.begin(lead, deeds, more)
    else if (!deeds.length && words.some(({ kind }) => kind === 'help'))
      this.begin(lead, [{ verb: '', thing: rest, text: rest }])
    else if (inCharge)
      this.begin(lead, [{ verb: '负责', thing: rest, text: `负责${rest}` }])
    else
      this.tell(text)
  }

  private begin(lead: Word[], deeds: Deed[], more = '') {
    this.isDaily ||= lead.some(({ text }) => text === '每天')
    const different = deeds.filter(({ text }, index) => deeds.findIndex(deed => deed.text.endsWith(text)) === index)
    const isWhere = /^(?:[、和与到去给等]|上楼|上门)/.test(more)
    const point = { lead: [...this.pending, ...lead], deeds: different, amount: isWhere ? more : '', details: [] }
    this.points.push(point)
    this.pending = []
    this.isNew = false
    if (more && !isWhere)
      this.tell(more)
    this.points.at(-1)!.details.push(...this.denials)
    this.denials = []
  }

  /** Adds what tells more of the last deed, or stands for itself. */
  private tell(text: string) {
    const last = this.points.at(-1)
    const deed = last?.deeds.at(-1)
    const detail = detailOf(text, this.teller, deed)
    if (!detail)
      return
    if (!last && organisation.test(detail))
      this.pending.push({ kind: 'place', text: `在${detail}` })
    else if (!deed && /^(?:没|从来?没|从未|未)/.test(detail))
      this.denials.push(detail)
    else if (!last || (this.isNew && !startsWithAmount.test(text) && !detail.startsWith('每')))
      this.points.push({ lead: this.pending.splice(0), deeds: [], amount: '', details: [detail] })
    else if (!deed || !onlyAmount.test(detail) || last.amount || last.details.length)
      last.details.push(onlyAmount.test(detail) && isDuration(detail) ? `共${detail}` : detail)
    else
      this.count(last, deed, detail)
  }

  /** Says how much: 录入凭证，每天约30张. */
  private count(point: Point, deed: Deed, amount: string) {
    const isOwn = point.lead.some(({ text }) => text === '每天')
    const isTimed = point.lead.some(({ kind, text }) => /time|every/.test(kind) && text !== '每天')
    const isDaily = !isTimed && (isOwn || (this.isDaily && deed.asks?.startsWith('每')))
    if (isDaily)
      point.lead = point.lead.filter(({ text }) => text !== '每天')
    if (isDaily || point.deeds.length > 1 || amount.includes('岁'))
      point.details.push((isDaily ? '每天' : '') + amount)
    else point.amount = amount
  }
}

// Questions

const canAsk = ({ lead, deeds, details }: Point) =>
  deeds.length === 1
  && !!deeds[0].asks
  && details.every(detail => /^每[^，]{1,3}$/.test(detail))
  && !lead.some(({ kind, text }) => kind === 'learning' || kind === 'can' || /^(?:有时|偶尔|自学)/.test(text))

/** Leaves room for how much it was. */
function ask(point: Point) {
  const { each, question } = questionOf(point.deeds[0].asks)
  const own = point.lead.find(({ kind }) => kind === 'every')
  const time = point.details.pop() ?? (each && (own?.text ?? each))
  if (each)
    point.lead = point.lead.filter(word => word !== own)
  point.details.push(`${time}【${question}】`)
}

// Lines

const tools = pairsOf('@tools')
const amountOf = (deed: Deed) => written(deed.amount ?? '', { counted: isAboutPeople(deed) ? '人' : deed.asks })

/** 为病人 and 协助翻身 are 协助病人翻身. */
const joined = (lead: string, deeds: string[]) =>
  /为[^为]+$/.test(lead) && deeds.every(deed => deed.startsWith('协助'))
    ? lead.replace(/为([^为]+)$/, '协助$1') + deeds.map(deed => deed.slice(2)).join('、')
    : lead + deeds.join('、')

const lineOf = ({ lead, deeds, amount, details }: Point) =>
  [joined(textOf(lead), deeds.map(deed => deed.text + amountOf(deed))) + amount, ...details]
    .filter(Boolean)
    .join('，')
    .replace(/，+/g, '，')
    .replace(/(?<![\w.])[a-z]+(?![\w.])/g, name => tools.get(name) ?? name)

/** Words mean what they mean in somebody's trade. */
export function tellerOf(job: string): Teller {
  const meant = jobMeant(job)
  const profession = meant && professionOf(meant)
  return { groups: profession ? [profession.nameOne, profession.nameTwo] : [] }
}

/** What somebody tells in their own words, as the points of a resume: nothing is added, and every figure stays. */
export function pointsOf(told: string, job: string): string[] {
  const telling = new Telling(tellerOf(job))
  // Behind a number it is who cleans, and not the cleaning.
  const lines = aroundQuotations(told.replace(/(?<=[个名位])(?:保洁|收银|陪护)(?!员)/g, '$&员'), (text) => {
    text.split(/[。！？!?\n]|\.(?=\s|$)/).forEach(sentence => telling.sentence(sentence))
    telling.end()
    if (!tellsAmount(text))
      telling.points.filter(point => canAsk(point) && !telling.isAtHome(point)).slice(0, 2).forEach(ask)
    return telling.points.map(lineOf).join('\n')
  })
  return lines.split('\n').filter(Boolean).map(reworded)
}
