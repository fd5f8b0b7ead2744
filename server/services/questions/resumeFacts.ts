import type { Resume, SectionItem } from '@domain/records'
import { degreeNames } from '@domain/resumes/resumeCodes'
import { plainLines } from '@domain/richText'
import { isCertificate, jobMeant, professionOf, workOf } from '../professions/professions'

/** What a question can ask about: values for its {facts}, what holds there, and what the resume says about it. */
export interface Scene { facts: Record<string, string>, holds: Set<string>, lines: string[] }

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

const month = (date = '') => {
  const [year, month = 1] = date.split(/[-.]/).map(Number)
  return year ? year * 12 + month : 0
}
/** Of a year, from a month so counted. */
const inYear = (month: number) => (month - 1) % 12 + 1
const isHoliday = (start: number, end: number) => [[1, 2], [6, 9]].some(([first, last]) => [start, end].every(month => inYear(month) >= first && inYear(month) <= last))

const certificates = /证|资格|职称|考试|测试|[四六八]级|CET|TEM|IELTS|TOEFL|GRE|CPA|CFA|ACCA|certif/i
/** Everybody has these: there is little to ask about them. */
const usual = /英语[四六]级|CET|普通话|Mandarin|计算机等级|驾照|驾驶证|^(?:Excel|Word|PPT|PowerPoint|Office|WPS|英语|English)$|能力|精神|意识/i
const contests = /赛|杯|奥林匹克|挑战|等奖|第.名|冠军|contest|competition|olympiad/i
const prizes = /奖|优秀|三好|荣誉|award|medal|scholarship|honou?r/i
const hobbies = /爱好|兴趣|interest|hobb/i

const founders = /创始人|合伙人|自由|个体|法人|总经理|店主|founder|owner|freelance/i
const alone = /独立|个人|唯一|independent|solo/i
const merelyThere = /^(?:成员|组员|队员|参与者|参与人|member|participant)$/i
const heads = /负责人|队长|组长|部长|主席|会长|社长|团长|班长|书记|主管|店长|领班|leader|captain|president|head of|supervisor/i
const groups = /(?:[会社团队部]|中心|协会|工作室|club|union|society|team)$/i
const internships = /实习|intern/i

const degrees = ['', '大专', '本科', '硕士', '博士']

/** Majors that lead to a category of jobs. Categories that take everybody aren't named. */
const fitting: Record<string, RegExp> = {
  技术: /计算机|软件|信息|电子|自动化|数学|统计|数据|智能|通信|网络|控制/,
  财务审计: /会计|财务|审计|金融|经济|税|统计/,
  金融: /金融|经济|会计|财|数学|统计|保险|投资|管理/,
  设计: /设计|艺术|美术|动画|视觉|建筑|媒体/,
  医疗健康: /医|药|护理|生物|卫生|康复|临床/,
  建筑房产: /建筑|土木|工程|规划|测绘|造价|房地产/,
  电子半导体: /电子|微电|集成|自动化|通信|物理|材料|电气|仪器/,
  生产制造: /机械|自动化|材料|工业|电气|制造|化工|质量|数控|模具/,
  汽车: /汽车|车辆|机械|电气|自动化|能源|电子/,
  能源环保: /能源|环境|电气|化|地质|材料|动力|水/,
  传媒影视: /新闻|传播|影视|广播|文学|广告|编导|戏剧|动画|媒体/,
  农林食品: /农|林|食品|园艺|动物|生物|植物|水产/,
}

/** A name as it stands between quotation marks. */
const inside = (name: string) => name.trim().replace(/[“"]([^“”"]*)[”"]/g, '‘$1’')

const named = (holds: Record<string, unknown>) => Object.keys(holds).filter(name => holds[name])

/** Lines of a description that say what somebody must be able to do. A number at their beginning is theirs where no dot follows it. */
export function requirementsIn(description: string) {
  return plainLines(description)
    .split(/[\n；;。]/)
    .map(line => line.replace(/^[\s·•\-—]*(?:[(（]?\d{1,2}[.、)）]\s*)?/, '').replace(/^(?:我们)?(?:希望|要求)你?/, '').replace(/[，,\s]+$/, '').trim())
    .filter(line => line.length >= 5 && line.length <= 32 && /熟悉|掌握|熟练|能够|会使用|了解|持有|经验|具备|善于|擅长|能力|experience|skills?|able to|familiar|knowledge/i.test(line))
    .filter(line => !/学历|薪|五险|双休/.test(line))
}

/** All that there is to ask about a resume: first what holds whatever one asks about, then a scene for each thing that stands in it. */
export function scenesOf(resume: Pick<Resume, 'info'> | undefined, { jobName, companyName, schoolName, description, workYear, inEnglish }: Target, today: string): Scene[] {
  const now = month(today)
  const items = (section: keyof Resume['info'][0]) => resume?.info[0][section] ?? []
  const whole = JSON.stringify(resume?.info[0] ?? {})
  const job = jobMeant(jobName)
  const category = job && professionOf(job).nameOne
  const target = { target: inEnglish ? job?.nameThreeEn || jobName : jobName, employer: companyName, school: schoolName }

  const hasEnded = ({ endTime, ifNow }: SectionItem) => !!endTime && !ifNow && month(endTime) <= now
  const lasted = ({ startTime, endTime }: SectionItem) => month(endTime) - month(startTime)
  const leads = (role = '', text: unknown = '') => heads.test(role) || /(?:带领|管理|指导)\D{0,4}\d+\s*[人名位]/.test(plainLines(text))

  const works = items('practice').filter(({ companyName }) => companyName)
  const schools = items('education').filter(({ schoolName }) => schoolName).toSorted((a, b) => (b.ifNow ? 1e6 : month(b.endTime)) - (a.ifNow ? 1e6 : month(a.endTime)))
  const [school] = schools
  const isWithin = (item: SectionItem) => schools.some(({ startTime, endTime, ifNow }) => item.startTime && month(startTime) <= month(item.startTime) && (ifNow || month(endTime) >= (item.ifNow ? now : month(item.endTime))))
  const dated = (['education', 'practice', 'project', 'research', 'pioneer', 'schoolyard', 'custom'] as const).flatMap(items).filter(({ startTime }) => startTime)

  // Studies
  const degreeOf = (item: SectionItem) => Number(item.educationBackground) - 2
  const degree = Math.max(0, ...schools.map(degreeOf).filter(level => level > 0 && level < 5))
  const isStudying = workYear === '在校生' || (!!school && !hasEnded(school) && !!(school.ifNow || school.endTime))
  const graduated = school && hasEnded(school) ? month(school.endTime) : 0
  const isNew = isStudying || (graduated > 0 && now - graduated < 12)
  const wanted = degrees.findIndex(name => name && description.includes(name))
  const isLeast = new RegExp(`${degrees[wanted]}(?:及|或)?以上`).test(description)
  const isBelow = wanted > 0 && degree > 0 && isLeast && degree < wanted
  const isAbove = wanted > 0 && degree >= wanted + (isLeast ? 2 : 1)
  const share = Number(school?.my) / Number(school?.total)
  const majors = schools.map(({ specialtyName }) => String(specialtyName ?? '')).filter(Boolean)
  const isNear = (one: string, other: string) => [...one].some((_, place) => one.length > place + 1 && other.includes(one.slice(place, place + 2)))
  const first = schools.filter(item => ![7, 8, 9].includes(Number(item.educationBackground))).at(-1)
  const hasChanged = !!school && !!first && first !== school && month(school.startTime) >= month(first.endTime) && !!first.specialtyName && !!school.specialtyName && !isNear(first.specialtyName, school.specialtyName)
  const categoryOf = (name: string) => {
    const known = jobMeant(name)
    return known && professionOf(known).nameOne
  }
  const isFar = !!category && majors.length > 0 && !!fitting[category] && !majors.some(major => fitting[category].test(major))
    && !works.some(({ jobName }) => categoryOf(jobName) === category)
    && !workOf(job).certificates.some(name => whole.includes(name))
  const wasIdle = graduated > 0 && now - graduated >= 3 && now - graduated < 36 && !dated.some(item => item !== school && (item.ifNow || month(item.endTime) > graduated))

  const demands = requirementsIn(description).filter(line => !inEnglish || !/[\u4E00-\u9FFF]/.test(line))
  const stories = (['project', 'research', 'pioneer', 'practice', 'schoolyard'] as const).flatMap(items).filter(item => item.projectName || item.researchName || item.pioneerName || item.companyName || item.activityName)
  const everywhere = named({
    有经历: stories.length,
    两段经历: stories.length > 1,
    没有工作: schools.length && !works.length && !items('pioneer').length && !/实习|兼职/.test(whole),
    学历低于要求: isBelow,
    学历高于要求: isAbove,
    学历不同于要求: isBelow || isAbove,
    读过研: degree > 2,
    本科未读研: degree === 2 && wanted < 3 && (isStudying ? now >= month(school?.endTime) - 12 : graduated > now - 36),
    成绩靠后: school && Number(school.total) && (Number(school.rankingType) ? share < 0.65 : share > 0.6),
    刚毕业: isNew,
    在读: isStudying,
    已毕业: graduated,
    填了公司: companyName && jobName,
    填了岗位: jobName,
    不考公的岗位: isNew && category !== '公共事业' && !/考公|公务员/.test(whole),
    有目标院校: schoolName,
  })
  const scene = (holds: Record<string, unknown>, facts: Record<string, string | undefined> = {}, text: unknown = ''): Scene => ({
    facts: Object.fromEntries(Object.entries({ ...target, ...facts }).filter(([, value]) => value?.trim()).map(([name, value]) => [name, name === 'scene' ? value! : inside(value!)])),
    holds: new Set([...everywhere, ...named(holds)]),
    lines: plainLines(text).split(/\n+/).map(line => line.trim()).filter(line => line.length > 7),
  })
  /** Each story can answer one of the demands. */
  let told = 0
  const story = (holds: Record<string, unknown>, facts: Record<string, string | undefined>, text: unknown) =>
    scene({ ...holds, 有要求: demands.length }, { ...facts, requirement: demands[told++ % demands.length] }, text)

  const projects = ([['project', 'InProject'], ['research', 'InResearch'], ['pioneer', 'InPioneer']] as const).flatMap(([section, end]) => items(section).map((item) => {
    const [name, role, text] = [item[`${section}Name`], item[`role${end}`], item[`${section}Description`]]
    const isThesis = section === 'research' && /论文|毕业设计|thesis/i.test(`${name}${role}${text}`)
    return name
      ? [story({
          有项目: true,
          有研究: section === 'research',
          写了论文: isThesis,
          已结束: hasEnded(item),
          多人完成: role && !alone.test(role),
          有分工: role && !merelyThere.test(role),
          带过人: leads(role, text),
        }, { project: name, role, scene: `“${inside(name)}”`, ...section === 'research' && { research: name }, ...isThesis && { thesis: name.replace(/[《》]|^毕业论文：/g, '') } }, text)]
      : []
  })).flat()

  const jobs = works.flatMap((item) => {
    const { companyName: company, jobName: job = '', jobDescription: text } = item
    const facts = { company, job, scene: company }
    const hasLeft = hasEnded(item)
    const isInternship = internships.test(job) || isWithin(item)
    const holds = {
      有工作: true,
      有上级: !founders.test(job),
      已离开: hasLeft,
      是实习: isInternship,
      辞职: hasLeft && !isInternship,
      目标方向不同: category && !internships.test(jobName) && categoryOf(job) && categoryOf(job) !== category,
      不是原公司: companyName && !company.includes(companyName) && !companyName.includes(company),
      带过人: leads(job, text),
    }
    const [start, end] = [month(item.startTime), month(item.endTime)]
    const isShort = hasLeft && start > 0 && [1, 2].includes(lasted(item)) && !isHoliday(start, end)
    const next = Math.min(...dated.map(({ startTime }) => month(startTime)).filter(time => time >= end))
    const isCovered = dated.some(other => other !== item && month(other.startTime) <= end && (other.ifNow || month(other.endTime) > end))
    const gap = hasLeft && !isCovered && next < Infinity ? next - end : 0
    return [
      story(holds, facts, text),
      ...isShort ? [scene({ ...holds, 短期: true, 只有一个月: lasted(item) === 1 }, { ...facts, months: String(lasted(item)) }, text)] : [],
      ...gap >= 3 ? [scene({ ...holds, 时间空档: true }, { ...facts, months: String(gap) })] : [],
    ]
  })

  const clubs = items('schoolyard').filter(({ activityName }) => activityName).map((item) => {
    const { activityName: club, roleInActivity: clubRole, activityDescription: text } = item
    return story({ 活动角色: clubRole, 是组织: groups.test(club), 带过人: leads(clubRole, text), 在校期间: isWithin(item) }, { club, clubRole, scene: club }, text)
  })

  // Skills, certificates, prizes and hobbies
  const sorted = { skill: [] as string[], cert: [] as string[], prize: [] as string[], hobby: [] as string[] }
  for (const { customName = '', skillorcertInfoEntityList = [] } of [...items('skillOrCert'), { customName: '证书', skillorcertInfoEntityList: items('cert').map(({ cert }) => ({ name: String(cert ?? '') })) }]) {
    for (const { name } of skillorcertInfoEntityList) {
      const kind = hobbies.test(customName) ? 'hobby' : prizes.test(name) || contests.test(name) ? 'prize' : certificates.test(customName + name) || isCertificate(name) ? 'cert' : 'skill'
      sorted[kind].push(name)
    }
  }
  const written = items('skill').flatMap(({ description }) => plainLines(description).match(/[A-Z][A-Za-z]+[+#]*/g) ?? []).filter(name => !isCertificate(name) && !certificates.test(name))
  const each = (names: string[], longest: number, make: (name: string) => Scene) => [...new Set(names)].filter(name => name && name.length <= longest && !usual.test(name)).slice(0, 6).map(make)

  return [
    scene({}),
    ...projects,
    ...jobs,
    ...clubs,
    ...each([...sorted.skill, ...written], 14, skill => scene({ 写了技能: true, 岗位要这项技能: description.toLowerCase().includes(skill.toLowerCase()) }, { skill })),
    ...each(sorted.prize.filter(name => contests.test(name.replace(/[一二三]等奖学金|奖学金/g, ''))), 30, prize => scene({ 比赛奖项: true }, { prize })),
    ...each(sorted.cert, 20, cert => scene({ 写了证书: true }, { cert })),
    ...each(sorted.hobby.filter(name => !/[、，,]/.test(name)), 8, hobby => scene({ 写了爱好: true }, { hobby })),
    ...school ? [scene({ 写了专业: school.specialtyName, 专业较远: isFar, 换过专业: hasChanged }, { college: school.schoolName, major: school.specialtyName, oldMajor: hasChanged ? first?.specialtyName : '' }, school.honor)] : [],
    ...isBelow || isAbove ? [scene({}, { degree: degreeNames[degree + 2]?.[0], required: degrees[wanted] })] : [],
    ...wasIdle ? [scene({ 毕业未就业: true }, { months: String(now - graduated) })] : [],
  ]
}
