import type { CvBasic, OfferedResume, Resume, Sample, SectionEntry } from '../records'
import type { SectionKey } from './sections'
import { industryTree } from '../tables/industries'
import { jobs } from '../tables/jobs'
import { sectionEntries } from './sectionEntries'
import { sectionKeys, sections, sectionStates } from './sections'
import { shownResume } from './shownResume'
import { publishedIdOffset } from './templatePicture'

/** The names that entries get if the user hides the real names, in Chinese and English. */
const anonymousEntryNames: Partial<Record<SectionKey, readonly [string, string]>> = {
  education: ['某高校', 'A university'],
  practice: ['某公司', 'A company'],
  pioneer: ['某创业公司', 'A start-up'],
  project: ['某项目', 'A project'],
  research: ['某研究', 'A research project'],
}

const hidesName = (offer: OfferedResume, key: SectionKey) => ({
  education: offer.ifHideEduInfo,
  practice: offer.ifHideJobInfo,
  pioneer: offer.ifHideJobInfo,
  project: offer.ifHideProjectInfo,
  research: offer.ifHideProjectInfo,
} as Partial<Record<SectionKey, number>>)[key]

const hidesTime = (offer: OfferedResume, key: SectionKey) => ({
  education: offer.ifHideEduTime,
  practice: offer.ifHideJobTime,
  pioneer: offer.ifHideJobTime,
} as Partial<Record<SectionKey, number>>)[key]

const anonymousNames = ['大牛同学', 'Applicant'] as const

/** Matches a text with or without spaces and hyphens, and with "&amp;" instead of "&". */
const patternOf = (secret: string) => new RegExp(
  secret
    // Allows separators between the digits of a phone number, but not in names: 618 isn't 6-18.
    .replace(/\d{7,}/g, digits => [...digits].join(' '))
    .split(/[\s-]+/)
    .map(part => part.replace(/\W/g, sign => sign === '&' ? '&(?:amp;)?' : `\\${sign}`))
    .join('[\\s-]*'),
  'g',
)

/**
 * Returns a function that removes the user's name, contact details and hidden names from a text. These can occur in any
 * text of the resume.
 */
function createAnonymizer({ lang, info: [info] }: Resume, basic: CvBasic, offer: OfferedResume) {
  const contacts = [basic.phone?.replace(/^\+?86[\s-]*/, ''), basic.email, basic.wechat, basic.qq, basic.website]
  const hiddenSections = sectionKeys.filter(key => hidesName(offer, key))
  const names = hiddenSections.flatMap(key => info[key].flatMap((item: SectionEntry) => [
    [item[sections[key].name] ?? '', anonymousEntryNames[key]![lang]],
    [item.collegeName ?? '', ''],
  ]))
  const secrets = [[basic.name, anonymousNames[lang]], ...contacts.map(text => [text, '…']), ...names]
    .filter(([secret]) => /[^\s-].*[^\s-]/.test(secret ?? ''))
    .sort(([one], [other]) => other.length - one.length)
    .map(([secret, replacement]) => [patternOf(secret), replacement] as const)
  return (text: string) => secrets.reduce((rest, [secret, replacement]) => rest.replace(secret, replacement), text)
}

function anonymousEntry(
  key: SectionKey,
  item: SectionEntry,
  offer: OfferedResume,
  anonymize: (text: string) => string,
) {
  const written = sections[key]
    .fields
    .filter(field => field !== 'customModuleId')
    .map(field => [field, typeof item[field] === 'string' ? anonymize(item[field]) : item[field]])
  return {
    ...Object.fromEntries(written),
    ...(hidesName(offer, key) && key === 'education' && { city: '' }),
    ...(hidesTime(offer, key) && { startTime: '', endTime: '', ifNow: 0 }),
    ...(key === 'skillOrCert' && {
      skillorcertInfoEntityList: item.skillorcertInfoEntityList?.map(({ name, describe }) => ({
        name: anonymize(name),
        describe: anonymize(describe),
      })),
    }),
  }
}

/** Turns a user's resume into an anonymous sample, without the details that the user wants to hide. */
export function publishedSample(resume: Resume, basic: CvBasic, offer: OfferedResume, tags: string[] = []): Sample {
  const { lang, styleId, sort, info: [info] } = shownResume(resume)
  const anonymize = createAnonymizer(resume, basic, offer)
  // Samples have at most one custom section.
  const customs = sort.filter(row => row.resumeModule === 'custom')
  const custom = customs.find(row => row.delFlag === sectionStates.shown) ?? customs[0]
  const rows = sort.filter(row => row.resumeModule !== 'custom' || row === custom)
  const industry = industryTree.find(
    ({ label, children }) => label === offer.industry || children.some(child => child.label === offer.industry),
  )
  return {
    tmplId: publishedIdOffset + offer.id,
    category: '大牛简历',
    lang,
    styleId,
    jobName: offer.job,
    jobClass: jobs.find(({ nameThree }) => nameThree === offer.job)?.nameOne ?? '',
    industry: industry?.label ?? offer.industry,
    title: anonymize(offer.name),
    intro: '来自用户的真实简历，姓名和联系方式已隐去。',
    tags: tags.map(anonymize),
    ...(basic.headImg && !offer.ifHideHeadImgInfo && { photo: basic.headImg }),
    basic: { name: anonymousNames[lang], expectJob: basic.expectJob },
    sort: rows.map(({ resumeModule, customModuleName, delFlag }) => ({
      resumeModule,
      customModuleName: anonymize(customModuleName),
      delFlag: delFlag as 0 | 1,
    })),
    info: Object.fromEntries(sectionKeys.map((key) => {
      const items = sectionEntries({ info: [info] }, key, custom?.id)
      return [key, items.map(item => anonymousEntry(key, item, offer, anonymize))]
    })),
  }
}
