import type { Word } from './leads'
import type { Deed, Found, Teller } from './phrases'
import { oneOf } from '../wordLists'
import { amountSource, isDuration, startsWithAmount, tellsAmount } from './amounts'
import { deedAt, isAboutPeople, isVerb, nextDeedAt } from './deeds'
import { detailOf, withoutSelf } from './details'
import { figuresIn, owedBy, standsIn } from './lastLook'
import { leadOf, organisation } from './leads'
import { comparedIn, isOfUse, partsOf, somebody, turned } from './parts'
import { pairsOf } from './spoken'

/** One thing that the user has done, as a resume puts it. */
export interface Point {
  /** When, where, with what and with whom. */
  lead: Word[]
  deeds: Deed[]
  amount: string
  details: string[]
}

export const textOf = (words: Word[]) => words.map(({ text }) => text).join('')

// People

const people = new Map([...pairsOf('@people'), ...pairsOf('@who')])
const anybody = oneOf([...people.keys()])
const person = new RegExp(anybody, 'g')
const namesIn = (text: string) =>
  (text.match(person) ?? []).filter(name => !/^[他她]/.test(name)).map(name => people.get(name)!)

/** 老板 is one person, and 他们 are several. */
const severalPeople = new Set([...pairsOf('@people').values(), '同事', '同学', '室友', '队友', '朋友', '家人', '亲戚', '邻居', '父母', '老师'])

const relative = /爷爷|奶奶|外[婆公]|姥|[父母]亲|公公|婆婆|岳/

/** 师傅在旁边看着 */
const guided = new RegExp(`^(${anybody})[就会都]?在?(?:旁边|边上|一边|后面)?(?:看着|盯着|指导)$`)
/** 不是我一个人拉的 */
const shared = /^也?不[全都]?是我(?:一个人|自己|独自)/

/** 公司开发了新系统，我教同事用: it wasn't the user who developed it. */
const theirs = new RegExp(`^(?:[去前今那]年|有一[年次天]|当时|后来|现在)?(?:${oneOf([...pairsOf('@where').keys()])}|商场|单位|部门|社团|学生会|[班科队组]里)(?!的)[^我]{2,}$`)

/** A breath beyond which no reading is sure. */
const longest = 21

// Points

/** The deeds of one breath, and what is told behind them. */
function deedsIn(text: string, teller: Teller) {
  const deeds: Deed[] = []
  let found: Found | undefined = deedAt(text, teller)
  let lead: Word[] = []
  let rest = text
  while (found) {
    const said = rest.slice(0, rest.length - found.rest.length)
    deeds.push({ ...found.deed, said, text: textOf(lead) + found.deed.text })
    rest = found.rest
    const next = leadOf(rest.replace(/^(?:[、和还再又也]|以及|然后|并且?|顺便)+/, ''), teller)
    lead = next.words
    found = next.isGone ? undefined : nextDeedAt(next.rest, teller, !lead.length)
    if (found?.deed.isBare)
      break
  }
  return { deeds, rest }
}

/** 后来道歉解决了, 只好休息, 一个人带孩子 */
const onlyFollows = /^(?:后来|最后|之后|不过|但是?|所以|于是|只好|只能)?(?:.{0,4}(?:解决|处理好|好|过去|没事|休息|回来)[了过]?|(?:一个人|自己)带.{0,3}[孩娃]子?|(?:不能|没法|没跟).+|\d+岁|[今明]年在考)$/

/** 每天约30张 tells more of what came before, 每次课前先做体态评估 something new. */
const onlyCounts = new RegExp(`^(?!\\d{4}年)(?:每(?:[天周月年晚班场人]|小时|学期|节课)|最多|一共|共)?${amountSource}.{0,4}$`)

const onlyAmount = new RegExp(`^约?${amountSource}$`)

/** 查一件货不用再翻本子, 改了流程以后没再错过 */
const isRelief = /不[用必]?再|[后来]没有?再/

/** Reads sentence by sentence, and gathers what belongs to each point. */
export class Telling {
  readonly points: Point[] = []
  /** Reasons and times that were told before their deed. */
  private pending: Word[] = []
  /** 从来没有丢过件，送快递两年 */
  private denials: string[] = []
  private isDaily = false
  /** Nobody needs to know what came before in the sentence, and what only follows from it goes along. */
  private wasLeftOut = false
  /** Nothing of the sentence has been read yet: what it tells is something new. */
  private isNew = false
  private named = new Set<string>()
  /** What must stand whole in the lines, by the parts that told it. */
  private owed = new Map<string, string[]>()

  /** Parts that were torn apart when they were read before stay as they were told. */
  constructor(private teller: Teller, private torn: string[] = []) {}

  sentence(text: string) {
    this.isDaily = false
    this.isNew = true
    this.wasLeftOut = false
    const parts = comparedIn(partsOf(text))
    const settings: Word[] = []
    for (const [place, said] of parts.entries()) {
      if (isOfUse(said) && theirs.test(said) && /我(?!们?[的家爸妈])/.test(parts[place + 1] ?? '')) {
        settings.push({ kind: 'other', text: `${said}，` })
        this.pending.push(settings.at(-1)!)
        continue
      }
      // 他们 are those who were named, if nobody else was.
      const part = said.replace(/(?<=.)[他她]们?/g, (pronoun, place) => {
        const [only, another] = new Set([...(said.includes('，') ? [] : this.named), ...namesIn(said.slice(0, place))])
        if (pronoun.endsWith('们') && !severalPeople.has(only))
          return pronoun
        return another ? pronoun : only ?? pronoun
      })
      this.part(part)
      namesIn(said).forEach(one => this.named.add(one))
    }
    // 公司换了系统 is no news where nothing that the user did follows.
    this.pending = this.pending.filter(word => !settings.includes(word))
  }

  /** Whoever looks after their grandfather isn't asked how many they look after. */
  isAtHome({ deeds: [deed] }: Point) {
    return isAboutPeople(deed) && relative.test([...this.named].join())
  }

  /** The last look: which parts didn't come through whole. */
  tornIn(lines: string) {
    return [...this.owed].filter(([, owed]) => !standsIn(lines, owed)).map(([part]) => part)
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
    // 学校话剧社的，演过两次主角
    const [, club] = /^我?是?(.+)的$/.exec(said) ?? []
    // What somebody has achieved with one person is a point of its own.
    this.isNew ||= somebody.test(said)
    const isLeftOut = !isOfUse(said) || (this.wasLeftOut && onlyFollows.test(said))
    this.wasLeftOut = isLeftOut
    if (last?.deeds.length && shared.test(said))
      last.lead.push({ kind: 'other', text: '与他人共同' })
    else if (master)
      last?.lead.unshift({ kind: 'learning', text: `在${people.get(master)}指导下` })
    else if (club && !isLeftOut && organisation.test(club))
      this.pending.push({ kind: 'place', text: `在${club}` })
    else if (reason && !isLeftOut)
      this.pending.push({ kind: 'other', text: `因${reason}，` })
    else if (said.includes('，'))
      this.tell(said.split('，').filter(isOfUse).map(withoutSelf).join('，'))
    else if (!isLeftOut)
      this.read(turned(said, this.teller))
  }

  private read(text: string) {
    const { words, rest, isGone, inCharge } = leadOf(text, this.teller)
    // What was told in one long breath is taken for no more than it surely says.
    if (this.torn.includes(text) || (text.length > longest && !isGone)) {
      this.isNew = false
      return this.points.push({ lead: this.pending.splice(0), deeds: [], amount: '', details: [withoutSelf(text)] })
    }
    if (isRelief.test(text))
      return this.tell(text)
    const last = this.points.at(-1)
    if (isGone)
      return
    // 早上四点起来，还管菜库: nobody starts that at four.
    if (last && text.startsWith('还') && this.pending.at(-1)?.text.endsWith('起'))
      last.details.push(textOf(this.pending.splice(0)))
    if (!rest) {
      // 夜里也去
      if (text.endsWith('也去') || !words.every(({ kind }) => kind === 'time' || kind === 'every' || kind === 'place'))
        this.tell(text)
      else if (last && words[0]?.kind === 'every')
        last.details.push(textOf(words))
      else this.pending.push(...words)
      return
    }
    const namesSomebody = words.some(({ text }) => /^[为与]|^协助./.test(text))
    const { deeds, rest: more } = deedsIn(rest, { ...this.teller, namesSomebody })
    const isBare = deeds.length === 1 && !!deeds[0].isBare && words.every(({ kind }) => /time|every|once/.test(kind))
    // 有些字认不出来，就去翻县志
    const isPlain = deeds.length === 1 && !deeds[0].thing && deeds[0].said === deeds[0].text
    // 发现一个问题，上线前拦下来了
    const isOfLast = /^.{1,2}[下起出回过上]来|^[^把]{1,7}来了$/.test(deeds[0]?.text ?? '')
    const goesOn = isPlain && !this.isNew && (isOfLast || !last?.deeds.length)
    // 学生半夜发消息，我联系了家长
    const isStory = !this.isNew && !!last && !last.deeds.length && /^我.{1,4}了/.test(text)
    // 消毒记录都要填, 抽检没有不合格的
    const isSubject = /^(?:[都也全]?是|[都的]|没有)/.test(more)
    const tellsMore = isStory || isSubject || (last && (isBare || goesOn || words.some(({ each }) => each)))
    // 一天 is each day, unless it was one: 一天卖了800块.
    const lead = words.map(word => (word.each && !/[了过]/.test(rest) ? { ...word, text: word.each } : word))
    const [, long] = /^[做干待][了过](.*)$/.exec(rest) ?? []
    // 在养鸡场干过
    if (long === '' && words.some(({ kind }) => kind === 'place'))
      return this.begin(lead, [{ verb: '干', thing: '', text: '工作' }])
    if (long && isDuration(long) && onlyAmount.test(long) && words.some(({ kind }) => kind === 'place'))
      return this.begin(lead, [{ verb: '干', thing: '', text: '工作', amount: long }])
    // 负责排班和航线
    if (inCharge && /^(?:[和与及]|以及)/.test(more))
      return this.begin(lead, [{ verb: '负责', thing: rest, text: `负责${rest}` }])
    if (inCharge && deeds.length === 1 && (deeds[0].text.length < 3 || isPlain))
      deeds[0].text = `负责${deeds[0].text}`
    if (deeds.length && !tellsMore) {
      this.owed.set(text, [...owedBy(words, deeds), ...figuresIn(text)])
      this.begin(lead, deeds, more)
    }
    else if (!deeds.length && words.some(({ kind }) => kind === 'help')) {
      this.begin(lead, [{ verb: '', thing: rest, text: rest }])
    }
    else if (inCharge) {
      this.begin(lead, [{ verb: '负责', thing: rest, text: `负责${rest}` }])
    }
    else {
      this.tell(text)
    }
  }

  private begin(lead: Word[], deeds: Deed[], more = '') {
    this.isDaily ||= lead.some(({ text }) => text === '每天')
    const different = deeds.filter(({ text }, index) => deeds.findIndex(deed => deed.text.endsWith(text)) === index)
    // 检查了12台设备
    const isCounted = isVerb(deeds.at(-1)!) && startsWithAmount.test(more) && !onlyAmount.test(more)
    const isWhere = isCounted || /^(?:[、和与到去给等]|上楼|上门)/.test(more)
    const point = { lead: [...this.pending, ...lead], deeds: different, amount: isWhere ? more : '', details: [] }
    this.points.push(point)
    this.pending = []
    this.isNew = false
    if (more && !isWhere)
      this.tell(more, false)
    this.points.at(-1)!.details.push(...this.denials)
    this.denials = []
  }

  /** Adds what tells more of the last deed, or stands for itself. */
  private tell(text: string, isApart = true) {
    const last = this.points.at(-1)
    const deed = last?.deeds.at(-1)
    const said = detailOf(text, this.teller, deed)
    if (!said)
      return
    // 管三个微信群，一千二百人; 给剧组做饭，六十个人
    const isCounted = isApart && !!deed
      && (tellsAmount(deed.text) || (!deed.thing && deed.text.length > 4) || (said.endsWith('人') && !isAboutPeople(deed)))
    const isNew = this.isNew
    this.isNew = false
    const before = last ? this.pending.splice(0) : []
    const detail = textOf(before) + (before.length && before.at(-1)!.kind !== 'place' ? '，' : '') + said
    this.owed.set(text, figuresIn(text))
    if (!last && organisation.test(detail)) {
      this.pending.push({ kind: 'place', text: `在${detail}` })
    }
    else if (!last && /^(?:没|从来?没|从未|未)/.test(detail)) {
      this.denials.push(detail)
    }
    else if (!last || (isNew && !onlyCounts.test(detail))) {
      this.points.push({ lead: this.pending.splice(0), deeds: [], amount: '', details: [detail] })
    }
    else if (!deed || !onlyAmount.test(detail) || isCounted || deed.amount || last.amount || last.details.length) {
      // 每天贴海报，一天30张
      if (detail.startsWith('每天') && onlyCounts.test(detail))
        last.lead = last.lead.filter(({ text }) => text !== '每天')
      last.details.push(onlyAmount.test(detail) && isDuration(detail) ? `共${detail}` : detail)
    }
    else {
      this.count(last, deed, detail)
    }
  }

  /** Says how much: 录入凭证，每天约30张. */
  private count(point: Point, deed: Deed, amount: string) {
    const isOwn = point.lead.some(({ text }) => text === '每天')
    const isTimed = point.lead.some(({ kind, text }) => /time|every/.test(kind) && text !== '每天')
    // 每天发试音，发了半年
    const isDaily = !isTimed && !/(?:[年月周天]|学期)$/.test(amount) && (isOwn || (this.isDaily && deed.asks?.startsWith('每')))
    if (isDaily)
      point.lead = point.lead.filter(({ text }) => text !== '每天')
    if (isDaily || point.deeds.length > 1 || amount.includes('岁'))
      point.details.push((isDaily ? '每天' : '') + amount)
    else point.amount = amount
  }
}
