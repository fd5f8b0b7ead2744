import type { Deed, Teller } from './deeds'
import type { Word } from './leads'
import { jobMeant, professionOf } from '../../professions/professions'
import { aroundQuotations, oneOf } from '../wordLists'
import { amountSource, tellsAmount, written } from './amounts'
import { deedAt, isAboutPeople, isPost, knownDeedAt, nextDeedAt } from './deeds'
import { detailOf } from './details'
import { leadOf } from './leads'
import { lists, pairsOf } from './spoken'

/** One thing that the user has done, as a resume puts it. */
interface Point {
  /** When, where, with what and with whom. */
  lead: Word[]
  deeds: Deed[]
  amount: string
  details: string[]
}

const anyOf = (name: string) => oneOf([...pairsOf(name).keys()])
const gone = new RegExp(`^${anyOf('@gone')}|${anyOf('@gone')}$|${anyOf('@boast')}`)
const empty = new Set(lists['@empty'])
const lastSounds = new RegExp(`(?:${anyOf('@end')})+$`)
/** 快递是我弟送的 */
const byOthers = new RegExp(`(?:是|由|归)我?${anyOf('@who')}.{1,6}$`)
/** 师傅在旁边看着 */
const guided = new RegExp(`^(${anyOf('@who')})(?:就|会|都)?在?(?:旁边|边上|一边|后面)?(?:看着|盯着|指导)$`)
const people = new Map([...pairsOf('@people'), ...pairsOf('@who')])
const person = new RegExp(anyOf('@people,@who'), 'g')
const onlyAmount = new RegExp(`^约?${amountSource}$`)
const between = /[，；;]|,(?!\d)|(?<=[\u4E00-\u9FFF]) +(?=[\u4E00-\u9FFF])/

/** Turns of speech that say the same the other way round. */
function turned(text: string, teller: Teller) {
  const can = /^(.+?)(?:我?也|都)?会了?$/.exec(text)
  if (can && knownDeedAt(can[1], teller))
    return `会${can[1]}`
  const alone = /^(.+?)(?:都|全)(?:是|靠)?自己(?:来|做|弄|干|搞)?的?$/.exec(text)
  if (alone)
    return `自己${alone[1]}`
  const own = /^(.+?)(?:都|全)?(?:是|由|归)我(?:一个人)?(负责|管|[来做干弄搞写画拍剪])?的?$/.exec(text)
  if (own && !/[不没]$/.test(own[1]))
    return knownDeedAt(own[1], teller) ? own[1] : `${own[2]?.replace('来', '') || '负责'}${own[1]}`
  const work = /^(?:我|就|主要|一直)*是?[做搞干](.{1,8})的$/.exec(text)
  return work ? `${isPost(work[1]) ? '担任' : '从事'}${work[1]}` : text
}

/** The deeds of one breath, and what is told behind them. */
function deedsIn(text: string, teller: Teller) {
  const first = deedAt(text, teller)
  const deeds = first ? [first.deed] : []
  let rest = first?.rest ?? text
  while (first && rest) {
    const lead = leadOf(rest.replace(/^(?:[、和跟]|以及|然后|还|再|又|也|并且?|顺便)+/, ''), teller)
    const next = nextDeedAt(lead.rest, teller)
    if (!next || next.deed.isBare || lead.isGone)
      break
    deeds.push({ ...next.deed, text: textOf(lead.words) + next.deed.text })
    rest = next.rest
  }
  return { deeds, rest }
}

const textOf = (words: Word[]) => words.map(({ text }) => text).join('')
const isSometimes = ({ text }: Word) => /^(?:有时|偶尔)/.test(text)

class Telling {
  readonly points: Point[] = []
  /** Reasons and times that were told before their deed. */
  private pending: Word[] = []
  /** 从来没有丢过件，送快递两年 */
  private denials: string[] = []
  private isDaily = false
  private named = new Set<string>()

  constructor(private teller: Teller) {}

  sentence(text: string) {
    this.isDaily = false
    text.split(between).forEach((part) => {
      const said = part.trim().replace(lastSounds, '')
      const [only] = this.named
      // 他们 are those who were named, if nobody else was.
      this.part(this.named.size === 1 ? said.replace(/(?<=.)[他她]们?/g, only) : said)
      said.match(person)?.forEach(one => this.named.add(people.get(one)!))
    })
  }

  end() {
    const last = this.points.at(-1)
    const left = [...this.denials, textOf(this.pending)].filter(Boolean)
    if (last)
      last.details.push(...left)
    else if (this.denials.length)
      this.points.push({ lead: [], deeds: [], amount: '', details: this.denials })
  }

  private part(said: string) {
    if (!said || empty.has(said) || gone.test(said) || byOthers.test(said))
      return
    const last = this.points.at(-1)
    const master = guided.exec(said)
    if (master)
      return void last?.lead.unshift({ kind: 'learning', text: `在${people.get(master[1])}指导下` })
    const reason = /^(?:因为|由于)(.+)$/.exec(said)
    if (reason)
      return void this.pending.push({ kind: 'other', text: `因${reason[1]}，` })
    const text = turned(said, this.teller)
    const { words, rest, isGone, inCharge } = leadOf(text, this.teller)
    if (isGone)
      return
    if (!rest) {
      if (last && words[0]?.kind === 'every')
        last.details.push(textOf(words))
      else this.pending.push(...words)
      return
    }
    const namesSomebody = words.some(({ text }) => /^[为与]|^协助./.test(text))
    const { deeds, rest: more } = deedsIn(rest, { ...this.teller, namesSomebody })
    const tellsMore = last?.deeds.length && (words.some(({ each }) => each) || (deeds.length === 1 && deeds[0].isBare))
    if (deeds.length && !tellsMore)
      this.begin(words, deeds, more)
    else if (inCharge)
      this.begin(words, [{ verb: '负责', thing: rest, text: `负责${rest}`, amount: '', asks: '', isBare: false }])
    else
      this.tell(text)
  }

  private begin(lead: Word[], deeds: Deed[], more = '') {
    this.isDaily ||= lead.some(({ text }) => text === '每天')
    const different = deeds.filter(({ text }, index) => deeds.findIndex(deed => deed.text === text) === index)
    const point: Point = { lead: [...this.pending, ...lead], deeds: different, amount: '', details: [] }
    this.points.push(point)
    this.pending = []
    if (/^[到去给]/.test(more))
      deeds.at(-1)!.text += more
    else if (more)
      this.tell(more)
    point.details.push(...this.denials.splice(0))
  }

  /** Adds what tells more of the last deed, or stands for itself. */
  private tell(text: string) {
    const last = this.points.at(-1)
    const deed = last?.deeds.at(-1)
    const detail = detailOf(text, this.teller, deed)
    if (!detail)
      return
    if (!deed && /^(?:没|从来?没|从未|未)/.test(detail))
      this.denials.push(detail)
    else if (!last)
      this.points.push({ lead: [], deeds: [], amount: '', details: [detail] })
    else if (!deed || !onlyAmount.test(detail) || last.amount || last.details.length)
      last.details.push(detail)
    else
      this.count(last, deed, detail)
  }

  /** Says how much: 录入凭证，每天约30张. */
  private count(point: Point, deed: Deed, amount: string) {
    const isOwn = point.lead.some(({ text }) => text === '每天')
    const isTimed = point.lead.some(({ kind, text }) => /time|every/.test(kind) && text !== '每天')
    if (!isTimed && (isOwn || (this.isDaily && deed.asks.startsWith('每')))) {
      point.lead = point.lead.filter(({ text }) => text !== '每天')
      point.details.push(`每天${amount}`)
    }
    else {
      point.amount = amount
    }
  }
}

/** Leaves room for how much it was. */
function ask(point: Point) {
  const [, each = '', question] = /^(每.{1,2}?)?((?:多少|几).+)$/.exec(point.deeds[0].asks)!
  const own = point.lead.find(({ kind }) => kind === 'every')
  const time = point.details.pop() ?? (each && (own?.text ?? each))
  if (each)
    point.lead = point.lead.filter(word => word !== own)
  point.details.push(`${time}【${question}】`)
}

const canAsk = ({ lead, deeds, details }: Point) =>
  deeds.length === 1
  && !!deeds[0].asks
  && details.every(detail => /^每[^，]{1,3}$/.test(detail))
  && !lead.some(word => word.kind === 'learning' || word.kind === 'can' || isSometimes(word))

const tools = pairsOf('@tools')
const amountOf = (deed: Deed) => written(deed.amount, { counted: isAboutPeople(deed) ? '人' : deed.asks })

const lineOf = ({ lead, deeds, amount, details }: Point) =>
  [textOf(lead) + deeds.map(deed => deed.text + amountOf(deed)).join('、') + amount, ...details]
    .filter(Boolean)
    .join('，')
    .replace(/(?<![\w.])[a-z]+(?![\w.])/g, name => tools.get(name) ?? name)

/** What somebody tells in their own words, as the points of a resume: nothing is added, and every figure stays. */
export function pointsOf(told: string, job: string): string[] {
  const meant = jobMeant(job)
  const profession = meant && professionOf(meant)
  const telling = new Telling({ groups: profession ? [profession.nameOne, profession.nameTwo] : [] })
  return aroundQuotations(told, (text) => {
    text.split(/[。！？!?\n]|\.(?=\s|$)/).forEach(sentence => telling.sentence(sentence))
    telling.end()
    if (!tellsAmount(text))
      telling.points.filter(canAsk).slice(0, 2).forEach(ask)
    return telling.points.map(lineOf).join('\n')
  })
    .split('\n')
    .filter(Boolean)
}
