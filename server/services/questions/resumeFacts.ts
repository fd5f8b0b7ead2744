import type { Resume, SectionItem } from '@domain/records'
import { isBreak } from '@domain/resumes/breaks'
import { plainLines } from '@domain/richText'
import { jobMeant, stepsTo, titleMeant, workOf } from '../professions/professions'
import { abilitiesOf } from './abilities'
import { hasEnded, isInHolidays, isWithin, monthOf } from './periods'
import { categoryOf, studiesOf } from './studies'

/** What a question can ask about: values for its {facts}, what holds there, and what the resume says about it. */
export interface Scene {
  facts: Record<string, string>
  holds: Set<string>
  lines: string[]
}

/** What the questions are for. */
export interface Target {
  /** The job, or nothing for a school. */
  jobName: string
  companyName: string
  schoolName: string
  description: string
  /** How long somebody has worked, or the level of the school. */
  workYear: string
  inEnglish: boolean
}

const founders = /创始人|合伙人|自由|个体|法人|总经理|店主|founder|owner|freelance/i
const alone = /独立|个人|唯一|independent|solo/i
const merelyThere = /^(?:成员|组员|队员|参与者|参与人|member|participant)$|^(?:独立|个人|独自)?(?:完成|参与|制作)$/i
const heads
  = /负责人|队长|组长|部长|主席|会长|社长|团长|班长|书记|主管|店长|领班|leader|captain|president|head of|supervisor/i
const groups = /(?:[会社团队部]|中心|协会|工作室|club|union|society|team)$/i
const internships = /实习|intern/i

/** A name as it stands between quotation marks. */
export const inside = (name: string) => name.trim().replace(/[“"]([^“”"]*)[”"]/g, '‘$1’')

/** "8 个月", "9 年". */
function timeText(months: number, inEnglish: boolean) {
  const years = Math.floor(months / 12)
  return years > 1 ? `${years} ${inEnglish ? 'years' : '年'}` : `${months} ${inEnglish ? 'months' : '个月'}`
}

const named = (holds: Record<string, unknown>) => Object.keys(holds).filter(name => holds[name])

const demandsHead = /^[^\p{L}\n]*(?:我们希望你|(?:任职|岗位|职位|招聘)?(?:要求|资格|条件)|requirements|qualifications)[^\p{L}\n]*$/imu
const nextHead = /^[^\p{L}\n]*(?:你会得到|你会做什么|我们提供|(?:福利|薪资|薪酬|工作|岗位|职位)?(?:待遇|福利|职责|内容|时间|地点|描述)|benefits|responsibilities|what we offer)[^\p{L}\n]*$/imu

/**
 * Lines of a description that say what somebody must be able to do: those below a heading of that kind, where there is
 * one. A number at their beginning is theirs where no dot follows it.
 */
function requirementsIn(description: string) {
  const text = plainLines(description)
  const [, demands] = text.split(demandsHead)
  return (demands?.split(nextHead)[0] ?? text)
    .split(/[\n；;。]/)
    .map(line =>
      line
        .replace(/^[\s·•\-—]*(?:[(（]?\d{1,2}[.、)）]\s*)?/, '')
        .replace(/^(?:我们)?(?:希望|要求)你?/, '')
        .replace(/[，,\s]+$/, '')
        .trim(),
    )
    .filter(
      line =>
        line.length >= 5
        && line.length <= 32
        && /熟悉|掌握|熟练|能够|会使用|了解|持有|经验|具备|善于|擅长|能力|experience|skills?|able to|familiar|knowledge/i.test(
          line,
        ),
    )
    // A licence is shown, not told of.
    .filter(line => !/学历|薪|五险|双休|(?<!认)证(?:书|$|[在者，、])/.test(line))
}

/**
 * All that there is to ask about: first what holds whatever one asks about, then a scene for each thing that stands in
 * the resume, or that the wanted job does.
 */
export function scenesOf(
  resume: Pick<Resume, 'info'> | undefined,
  { jobName, companyName, schoolName, description, workYear, inEnglish }: Target,
  today: string,
): Scene[] {
  const now = monthOf(today)
  const info: Partial<Resume['info'][0]> = resume?.info[0] ?? {}
  const items = (section: keyof Resume['info'][0]) =>
    (info[section] ?? []).filter(item => section !== 'practice' || !isBreak(item))
  const whole = JSON.stringify(info)
  const category = categoryOf(jobName)
  const target = {
    target: inEnglish ? jobMeant(jobName)?.nameThreeEn || jobName : titleMeant(jobName),
    employer: companyName,
    school: schoolName,
  }

  const studies = studiesOf(info, { jobName, description, workYear }, now)
  const { schools, school, graduated, isNew, degree, oldMajor } = studies
  const isAtSchool = (item: SectionItem) => schools.some(school => isWithin(item, school, now))

  const leads = (role = '', text: unknown = '') =>
    heads.test(role) || /(?:带领|管理|指导)\D{0,4}\d+\s*[人名位]/.test(plainLines(text))
  const works = items('practice').filter(({ companyName }) => companyName)
  const dated = (['education', 'practice', 'project', 'research', 'pioneer', 'schoolyard', 'custom'] as const)
    .flatMap(items)
    .filter(({ startTime }) => startTime)
  const wasIdle = graduated > 0 && now - graduated >= 3 && now - graduated < 36
    && !dated.some(item => item !== school && (item.ifNow || monthOf(item.endTime) > graduated))

  const demands = requirementsIn(description).filter(line => !inEnglish || !/[\u4E00-\u9FFF]/.test(line))
  const stories = (['project', 'research', 'pioneer', 'practice', 'schoolyard'] as const)
    .flatMap(items)
    .filter(item => item.projectName || item.researchName || item.pioneerName || item.companyName || item.activityName)
  const everywhere = named({
    有经历: stories.length,
    两段经历: stories.length > 1,
    没有工作: schools.length && !works.length && !items('pioneer').length && !/实习|兼职/.test(whole),
    ...studies.holds,
    刚毕业: isNew,
    工作过: !isNew && (works.length || /-|以上/.test(workYear)),
    // An employer doesn't ask about the lessons of somebody who has worked for years.
    离校不久: schoolName || !works.length || !graduated || now - graduated < 36,
    填了公司: companyName && jobName,
    填了岗位: jobName,
    不考公的岗位: isNew && !['公共事业', '生活服务'].includes(category ?? '') && !/考公|公务员/.test(whole),
    // Kindergartens and hairdressers send nobody to other cities.
    可能出差: !['教育培训', '医疗健康', '生活服务', '公共事业'].includes(category ?? ''),
    有目标院校: schoolName,
  })
  const scene = (
    holds: Record<string, unknown>,
    facts: Record<string, string | undefined> = {},
    text: unknown = '',
  ): Scene => ({
    facts: Object.fromEntries(
      Object.entries({ ...target, ...facts })
        .filter(([, value]) => value?.trim())
        .map(([name, value]) => [name, name === 'scene' ? value! : inside(value!)]),
    ),
    holds: new Set([...everywhere, ...named(holds)]),
    lines: plainLines(text)
      .split(/\n+/)
      .map(line => line.trim())
      .filter(line => line.length > 7),
  })
  /** Each story can answer one of the demands. */
  let told = 0
  const story = (holds: Record<string, unknown>, facts: Record<string, string | undefined>, text: unknown) =>
    scene({ ...holds, 有要求: demands.length }, { ...facts, requirement: demands[told++ % demands.length] }, text)

  const projects = (
    [
      ['project', 'InProject'],
      ['research', 'InResearch'],
      ['pioneer', 'InPioneer'],
    ] as const
  )
    .flatMap(([section, end]) =>
      items(section).map((item) => {
        const [name, role, text] = [item[`${section}Name`], item[`role${end}`], item[`${section}Description`]]
        const isThesis = section === 'research' && /论文|毕业设计|thesis/i.test(`${name}${role}${text}`)
        return name
          ? [
              story(
                {
                  有项目: true,
                  有研究: section === 'research',
                  写了论文: isThesis,
                  已结束: hasEnded(item, now),
                  多人完成: role && !alone.test(role),
                  有分工: role && !merelyThere.test(role),
                  带过人: leads(role, text),
                },
                {
                  project: name,
                  role,
                  scene: `“${inside(name)}”`,
                  ...(section === 'research' && { research: name }),
                  ...(isThesis && { thesis: name.replace(/[《》]|^毕业论文：/g, '') }),
                },
                text,
              ),
            ]
          : []
      }),
    )
    .flat()

  const jobs = works.flatMap((item) => {
    const { companyName: company, jobName: job = '', jobDescription: text } = item
    const facts = { company, job, scene: company }
    const hasLeft = hasEnded(item, now)
    const isInternship = internships.test(job) || isAtSchool(item)
    const holds = {
      有工作: true,
      有上级: !founders.test(job),
      已离开: hasLeft,
      是实习: isInternship,
      辞职: hasLeft && !isInternship,
      目标方向不同: category && !internships.test(jobName) && categoryOf(job) && categoryOf(job) !== category
        && stepsTo(jobMeant(jobName)!, jobMeant(job)!) > 1,
      不是原公司: companyName && !company.includes(companyName) && !companyName.includes(company),
      带过人: leads(job, text),
    }
    const end = monthOf(item.endTime)
    const lasted = end - monthOf(item.startTime)
    const isShort = hasLeft && !!item.startTime && [1, 2].includes(lasted) && !isInHolidays(item)
    const next = Math.min(...dated.map(({ startTime }) => monthOf(startTime)).filter(time => time >= end))
    const isCovered = dated.some(
      other => other !== item && monthOf(other.startTime) <= end && (other.ifNow || monthOf(other.endTime) > end),
    )
    const gap = hasLeft && !isCovered ? Math.min(next, now) - end : 0
    return [
      story(holds, facts, text),
      ...(isShort
        ? [
            scene(
              { ...holds, 短期: true, 只有一个月: lasted === 1 },
              { ...facts, months: String(lasted) },
              text,
            ),
          ]
        : []),
      ...(gap >= 3
        ? [
            scene(
              { ...holds, 时间空档: true, 没说原因: !info.practice?.some(isBreak), 多年空档: next > now && gap >= 24 },
              { ...facts, gap: timeText(gap, inEnglish) },
            ),
          ]
        : []),
    ]
  })

  const clubs = items('schoolyard')
    .filter(({ activityName }) => activityName)
    .map((item) => {
      const { activityName: club, roleInActivity: clubRole, activityDescription: text } = item
      return story(
        {
          活动角色: clubRole,
          是组织: groups.test(club),
          带过人: leads(clubRole, text),
          在校期间: isAtSchool(item) && !isInHolidays(item),
          已离开: hasEnded(item, now),
        },
        { club, clubRole, scene: club },
        text,
      )
    })

  const job = inEnglish ? undefined : jobMeant(jobName)
  const { duties, tools, counted } = job ? workOf(job) : { duties: [], tools: [], counted: [] }
  const used = `${description}、${tools.join('、')}`.toLowerCase()

  const { skills, certificates, contests, hobbies } = abilitiesOf(info)
  return [
    scene({}),
    ...projects,
    ...jobs,
    ...clubs,
    ...skills.map(skill =>
      scene({
        写了技能: true,
        岗位要这项技能: description.toLowerCase().includes(skill.toLowerCase()),
        岗位用不上: !used.includes(skill.toLowerCase()),
      }, { skill })),
    ...contests.map(prize => scene({ 比赛奖项: true }, { prize })),
    ...certificates.map(cert => scene({ 写了证书: true }, { cert })),
    ...hobbies.map(hobby => scene({ 写了爱好: true }, { hobby })),
    ...duties.map(duty => scene({}, { duty, counted: counted.slice(0, 2).join('、') })),
    ...school
      ? [scene(
          { 写了专业: school.specialtyName, 专业较远: studies.isFar, 换过专业: oldMajor },
          { college: school.schoolName, major: school.specialtyName, oldMajor },
          school.honor,
        )]
      : [],
    ...degree ? [scene({}, degree)] : [],
    ...wasIdle ? [scene({ 毕业未就业: true }, { months: String(now - graduated) })] : [],
  ]
}
