import type { CvBasic, OfferedResume, Resume, Sample, SectionItem } from '../records'
import type { SectionKey } from './sections'
import { industryTree } from '../tables/industries'
import { jobs } from '../tables/jobs'
import { sectionKeys, sections } from './sections'
import { shownResume } from './shownResume'
import { publishedFrom } from './templatePicture'

/** What stands for a hidden name, in Chinese and in English. */
const hidden: Partial<Record<SectionKey, readonly [string, string]>> = {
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

const nameless = ['大牛同学', 'Applicant'] as const

/** Finds it also where rich text has "&amp;", and where 李 明 has no gap. */
const wherever = (secret: string) => new RegExp(
  secret
    // The digits of a phone number may stand in other groups. Those of a name may not: 618 isn't 6-18.
    .replace(/\d{7,}/g, digits => [...digits].join(' '))
    .split(/[\s-]+/)
    .map(part => part.replace(/\W/g, sign => sign === '&' ? '&(?:amp;)?' : `\\${sign}`))
    .join('[\\s-]*'),
  'g',
)

/** Takes out of any text who it is about, and what its owner hides: a hidden name can stand anywhere. */
function veil({ lang, info: [info] }: Resume, basic: CvBasic, offer: OfferedResume) {
  const contacts = [basic.phone?.replace(/^\+?86[\s-]*/, ''), basic.email, basic.wechat, basic.qq, basic.website]
  const names = sectionKeys.filter(key => hidesName(offer, key)).flatMap(key => info[key].flatMap(item => [
    [item[sections[key].name], hidden[key]![lang]],
    [key === 'education' ? item.collegeName : '', ''],
  ]))
  const secrets = [[basic.name, nameless[lang]], ...contacts.map(text => [text, '…']), ...names]
    .filter(([secret]) => /[^\s-].*[^\s-]/.test(secret ?? ''))
    .sort(([one], [other]) => other.length - one.length)
    .map(([secret, instead]) => [wherever(secret), instead] as const)
  return (text: string) => secrets.reduce((rest, [secret, instead]) => rest.replace(secret, instead), text)
}

function shown(key: SectionKey, item: SectionItem, offer: OfferedResume, veiled: (text: string) => string) {
  const written = sections[key]
    .fields
    .filter(field => field !== 'customModuleId')
    .map(field => [field, typeof item[field] === 'string' ? veiled(item[field]) : item[field]])
  return {
    ...Object.fromEntries(written),
    ...(hidesName(offer, key) && key === 'education' && { city: '' }),
    ...(hidesTime(offer, key) && { startTime: '', endTime: '', ifNow: 0 }),
    ...(key === 'skillOrCert' && {
      skillorcertInfoEntityList: item.skillorcertInfoEntityList?.map(({ name, describe }) => ({
        name: veiled(name),
        describe: veiled(describe),
      })),
    }),
  }
}

/** A user's resume as a sample for others, without what its owner hides. Who it is about never shows. */
export function publishedSample(resume: Resume, basic: CvBasic, offer: OfferedResume, tags: string[] = []): Sample {
  const { lang, styleId, sort, info: [info] } = shownResume(resume)
  const veiled = veil(resume, basic, offer)
  // A sample has one custom section.
  const customs = sort.filter(row => row.resumeModule === 'custom')
  const custom = customs.find(row => row.delFlag === 1) ?? customs[0]
  const rows = sort.filter(row => row.resumeModule !== 'custom' || row === custom)
  const industry = industryTree.find(
    ({ label, children }) => label === offer.industry || children.some(one => one.label === offer.industry),
  )
  return {
    tmplId: publishedFrom + offer.id,
    category: '大牛简历',
    lang,
    styleId,
    jobName: offer.job,
    jobClass: jobs.find(({ nameThree }) => nameThree === offer.job)?.nameOne ?? '',
    industry: industry?.label ?? offer.industry,
    title: veiled(offer.name),
    intro: '来自用户的真实简历，姓名和联系方式已隐去。',
    tags: tags.map(veiled),
    ...(basic.headImg && !offer.ifHideHeadImgInfo && { photo: basic.headImg }),
    basic: { name: nameless[lang], expectJob: basic.expectJob },
    sort: rows.map(({ resumeModule, customModuleName, delFlag }) => ({
      resumeModule,
      customModuleName: veiled(customModuleName),
      delFlag: delFlag as 0 | 1,
    })),
    info: Object.fromEntries(sectionKeys.map((key) => {
      const items = info[key].filter(item => key !== 'custom' || item.customModuleId === custom?.id)
      return [key, items.map(item => shown(key, item, offer, veiled))]
    })),
  }
}
