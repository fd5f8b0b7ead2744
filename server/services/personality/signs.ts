import type { Resume, SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import withGoal from '@domain/personality/content/withGoal.json'
import { isBesideWork } from '@domain/resumes/besideWork'
import { isBreak, isEmpty, isFreelance } from '@domain/resumes/breaks'
import { sections } from '@domain/resumes/sections'
import { plainText } from '@domain/richText'
import { lettersOfJob } from '../career/library'
import { jobMeant } from '../professions/professions'
import { inside } from '../questions/stories'
import { studiesOf } from '../questions/studies'
import { hasEnded, isWithin, monthOf } from '../resumes/periods'

/** What entries of some sections must have in common. */
interface Condition {
  sections: SectionKey[]
  /** Patterns for the role, and for name, role and text together. */
  role?: string
  text?: string
  /** The role must not be one of these. */
  not?: string
  /** The job must ask for this interest, where anybody knows the job: an accountant of builders builds nothing. */
  interest?: string
  /** In months: at least so long, or shorter and over. */
  from?: number
  below?: number
  /** So many of them, or of different roles; otherwise one. */
  count?: number
  differ?: 'role'
  /** Not a single one. */
  none?: boolean
}

/** Something that a resume shows of its owner, and the entry that shows it. */
export interface Sign { id: string, entry: string }

const roleOf = (key: SectionKey, item: SectionItem) => String(item[sections[key].role ?? ''] ?? '')

function textOf(key: SectionKey, item: SectionItem) {
  const { name, text } = sections[key]
  const skills = (item.skillorcertInfoEntityList ?? []).map(({ name, describe }) => `${name} ${describe ?? ''}`)
  return plainText([item[name], roleOf(key, item), item[text], ...skills].join(' '))
}

/** As it stands between quotation marks: one without a name is called by its section. */
function nameOf({ key, item }: { key: SectionKey, item: SectionItem }) {
  const { form, name, titles: [[title]] } = sections[key]
  const isNamed = form !== 'text' && !/^暂?无$/.test(item[name])
  return inside(String((isNamed && item[name]) || title))
}

function meets(condition: Condition, key: SectionKey, item: SectionItem, now: number, schooldays: SectionItem[]) {
  const { role, text, not, interest, from, below } = condition
  const own = roleOf(key, item)
  const job = interest && jobMeant(own)
  const months = item.startTime ? (item.ifNow ? now : monthOf(item.endTime)) - monthOf(item.startTime) : Number.NaN
  return (!role || new RegExp(role).test(own))
    && (!text || new RegExp(text).test(textOf(key, item)))
    && (!not || !new RegExp(not).test(own))
    && (!job || lettersOfJob(job).slice(0, 2).includes(interest))
    // Nobody stays with themselves.
    && (!from || (months >= from && !isFreelance(item.companyName)))
    // Whoever works in their holidays leaves for school, not for another job.
    && (!below || (months < below && hasEnded(item, now) && !schooldays.some(school => isWithin(item, school, now))))
}

export interface LatestWork { place?: string, role: string, isOver: boolean, earlier?: string[] }

/** What somebody works as, or has worked as last. Internships and jobs beside one's studies don't count. */
export function latestWork({ info: [{ practice }] }: Pick<Resume, 'info'>, today: string): LatestWork | undefined {
  const now = monthOf(today)
  const work = practice.filter(item => item.jobName && !/实习|见习|兼职|志愿/.test(item.jobName) && !isBreak(item))
  const current = work.find(item => !hasEnded(item, now))
  const latest = current ?? work.toSorted((a, b) => monthOf(b.endTime) - monthOf(a.endTime))[0]
  const earlier = work.filter(item => item !== latest).map(({ jobName }) => jobName!)
  return latest && { place: latest.companyName, role: latest.jobName!, isOver: !current, earlier }
}

/** What a Chinese resume shows of its owner, the most telling first. */
export function signsIn({ info: [info] }: Pick<Resume, 'info'>, today: string): Sign[] {
  const now = monthOf(today)
  const lists: Partial<typeof info> = Object.fromEntries(
    Object.entries(info).map(([key, items]) => [key, items?.filter((item: SectionItem) => !isEmpty(item))]),
  )
  const schooldays = (lists.education ?? []).filter(school => !isBesideWork(school, lists.practice))
  const { oldMajor } = studiesOf({ ...lists, education: schooldays }, { jobName: '', description: '', workYear: '' }, today)
  return withGoal.facts.flatMap(({ id, when }) => {
    const found = (when as Condition[]).map(condition => condition.sections.flatMap(key =>
      (lists[key] ?? []).filter(item => meets(condition, key, item, now, schooldays)).map(item => ({ key, item }))))
    const holds = (when as Condition[]).every(({ none, count = 1, differ }, index) => {
      const entries = found[index]
      const many = differ
        ? new Set(entries.map(({ key, item }) => roleOf(key, item).slice(0, 2)).filter(Boolean)).size
        : entries.length
      return none ? !many : many >= count
    })
    // A second degree beside the first is no change.
    return holds && (id !== 'newField' || oldMajor) ? [{ id, entry: nameOf(found[0][0]) }] : []
  })
}
