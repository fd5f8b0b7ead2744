import type { Resume, SectionItem } from '@domain/records'
import { degreeNames } from '@domain/resumes/resumeCodes'
import { plainLines } from '@domain/richText'
import { jobs } from '@domain/tables/jobs'

/** What a question can ask about: values for the {facts} of a pattern, and what the resume says about it. */
export interface Scene { facts: Record<string, string>, lines: string[] }

/** What the questions are for. */
export interface Target {
  /** The job, or nothing for a school. */
  jobName: string
  companyName: string
  schoolName: string
  description: string
  inEnglish: boolean
}

const month = (date = '') => {
  const [year, month = 1] = date.split(/[-.]/).map(Number)
  return year ? year * 12 + month : 0
}

const certificates = /证|资格|[四六]级|考试|测试|CET|IELTS|TOEFL|GRE|CPA|CFA|ACCA|certif/i
/** Everybody has these: there is little to ask about them. */
const usual = /英语[四六]级|CET|普通话|Mandarin|计算机等级|驾照|^(?:Excel|Word|PPT|PowerPoint|Office|英语|English)$/i
const prizes = /奖|冠军|亚军|优秀|prize|award|medal|scholarship/i
const hobbies = /爱好|兴趣|interest|hobb/i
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
  生产制造: /机械|自动化|材料|工业|电气|制造|化工|质量/,
  汽车: /汽车|车辆|机械|电气|自动化|能源|电子/,
  能源环保: /能源|环境|电气|化|地质|材料|动力|水/,
  传媒影视: /新闻|传播|影视|广播|文学|广告|编导|戏剧|动画|媒体/,
  农林食品: /农|林|食品|园艺|动物|生物|植物|水产/,
}

/** A name as it stands between quotation marks. */
const inside = (name: string) => name.trim().replace(/[“"]([^“”"]*)[”"]/g, '‘$1’')

/** Lines of a description that say what somebody must be able to do. */
export function requirementsIn(description: string) {
  return plainLines(description).split(/[\n；;。]/).map(line => line.replace(/^[\s\d.、)）(（·•\-—]+/, '').replace(/^(?:我们)?(?:希望|要求)你?/, '').replace(/(?<![，,\s])[，,\s]+$/, '').trim()).filter(line => line.length >= 5 && line.length <= 32 && /熟悉|掌握|熟练|能够|会使用|经验|具备|善于|擅长|能力|experience|skills?|able to|familiar|knowledge/i.test(line)).filter(line => !/学历|薪|五险|双休/.test(line))
}

/** All that there is to ask about a resume, by the conditions of the patterns. */
export function scenesOf(resume: Pick<Resume, 'info'> | undefined, { jobName, companyName, schoolName, description, inEnglish }: Target, today: string): Record<string, Scene[]> {
  const items = (section: keyof Resume['info'][0]) => resume?.info[0][section] ?? []
  const lines = (html: unknown) => plainLines(html).split(/\n+/).map(line => line.trim()).filter(line => line.length > 7)
  const target = jobs.find(({ nameThree }) => nameThree === jobName)
  const whole = { ...jobName && { target: inEnglish ? target?.nameThreeEn || jobName : jobName }, ...companyName && { employer: companyName }, ...schoolName && { school: schoolName } }
  const scene = (facts: Record<string, string | undefined>, text: unknown = ''): Scene =>
    ({ facts: Object.fromEntries(Object.entries({ ...whole, ...facts }).filter(([, value]) => value?.trim()).map(([name, value]) => [name, inside(value!)])), lines: lines(text) })

  const projects = [
    ...items('project').map(item => scene({ project: item.projectName, role: item.roleInProject }, item.projectDescription)),
    ...items('research').map(item => scene({ project: item.researchName, role: item.roleInResearch }, item.researchDescription)),
    ...items('pioneer').map(item => scene({ project: item.pioneerName, role: item.roleInPioneer }, item.pioneerDescription)),
  ].filter(({ facts }) => facts.project)
  const works = items('practice').filter(({ companyName }) => companyName)
  const work = ({ companyName: company, jobName: job, jobDescription }: SectionItem, more = {}) => scene({ company, job, ...more }, jobDescription)
  const clubs = items('schoolyard').filter(({ activityName }) => activityName).map(item => scene({ club: item.activityName, clubRole: item.roleInActivity }, item.activityDescription))

  const lasted = ({ startTime, endTime }: SectionItem) => month(endTime) - month(startTime)
  const short = works.filter(item => item.startTime && item.endTime && !item.ifNow && lasted(item) >= 1 && lasted(item) < 3)

  // Studies count as well: whoever studied between two jobs had no gap.
  const spells = [...works, ...items('education')].filter(({ startTime, endTime, ifNow }) => startTime && (endTime || ifNow))
  const gaps = works.flatMap((item) => {
    const end = month(item.endTime)
    const later = spells.filter(({ startTime }) => month(startTime) >= end)
    const covered = spells.some(other => other !== item && month(other.startTime) <= end && (other.ifNow || month(other.endTime) > end))
    const months = Math.min(...later.map(({ startTime }) => month(startTime))) - end
    return end && !item.ifNow && !covered && later.length && months >= 3 ? work(item, { months: String(months) }) : []
  })

  const schools = items('education').filter(({ schoolName }) => schoolName)
  const graduated = Math.max(...schools.map(({ endTime, ifNow }) => ifNow ? Infinity : month(endTime)), 0)
  const idle = graduated && !works.some(item => item.ifNow || month(item.endTime) > graduated) ? month(today) - graduated : 0

  const groups = items('skillOrCert').filter(({ customName }) => !hobbies.test(customName)).flatMap(group => group.skillorcertInfoEntityList ?? []).map(({ name }) => name)
  const named = [...groups, ...items('cert').map(({ cert }) => String(cert ?? ''))]
  const told = items('skill').flatMap(({ description }) => plainLines(description).match(/[A-Z][A-Za-z]+[+#]*/g) ?? [])
  const skills = [...new Set([...named.filter(name => !certificates.test(name) && !prizes.test(name)), ...told])].filter(name => name && name.length <= 14 && !usual.test(name))

  const majors = schools.map(({ specialtyName }) => specialtyName).filter(Boolean) as string[]
  const isFar = target && majors.length > 0 && fitting[target.nameOne] && !majors.some(major => fitting[target.nameOne].test(major))
  const isNear = (one: string, other: string) => [...one].some((_, place) => one.length > place + 1 && other.includes(one.slice(place, place + 2)))
  const changed = majors.find(major => !isNear(major, majors[0]))
  const elsewhere = works.filter(({ jobName: former }) => {
    const known = jobs.find(({ nameThree }) => nameThree === former)
    return known && target && known.nameOne !== target.nameOne
  })

  const degree = Math.max(...schools.map(({ educationBackground }) => Number(educationBackground) - 2).filter(level => level > 0 && level < 5), 0)
  const required = degrees.findIndex(name => name && new RegExp(`${name}(?:及|或)?以上`).test(description))
  const level = { degree: degreeNames[degree + 2]?.[0], required: degrees[required] }

  const stories = [
    ...projects.map(({ facts, lines }) => ({ facts: { ...facts, scene: `“${facts.project}”` }, lines })),
    ...works.map(item => work(item, { scene: item.companyName })),
    ...clubs.map(({ facts, lines }) => ({ facts: { ...facts, scene: facts.club }, lines })),
  ]
  const demands = requirementsIn(description).filter(line => !inEnglish || !/[\u4E00-\u9FFF]/.test(line))
  const demanded = demands.length ? stories.map((story, index) => ({ ...story, facts: { ...story.facts, requirement: demands[index % demands.length] } })) : []

  return {
    有教育经历: schools.map(item => scene({ college: item.schoolName, major: item.specialtyName }, item.honor)),
    有项目经历: projects,
    有实习或工作经历: works.map(item => work(item)),
    一段实习或工作不满三个月: short.map(item => work(item, { months: String(lasted(item)) })),
    以前的岗位和目标岗位不同: elsewhere.map(item => work(item)),
    两段经历之间空出三个月以上: gaps,
    毕业三个月以上还没有工作: idle >= 3 && idle < 36 ? [scene({ months: String(idle) })] : [],
    // Whether a skill is good enough for the job is asked only where the job wants it.
    写了专业技能: skills.slice(0, 6).map(skill => scene({ skill, ...!description.toLowerCase().includes(skill.toLowerCase()) && { target: '' } })),
    有奖项或证书: [...named.filter(name => prizes.test(name)).map(prize => scene({ prize })), ...named.filter(name => certificates.test(name) && !prizes.test(name) && !usual.test(name)).map(cert => scene({ cert }))],
    专业和目标岗位不相近: isFar ? [scene({ major: majors[0] })] : [],
    换过专业: changed ? [scene({ major: majors[0], oldMajor: changed })] : [],
    有社团学生会或志愿活动: clubs,
    学历低于招聘要求: required > 0 && degree > 0 && degree < required ? [scene(level)] : [],
    学历高于招聘要求: required > 0 && degree > required ? [scene(level)] : [],
    填了目标公司: companyName && jobName ? [scene({})] : [],
    招聘要求里有具体条件: demanded,
    填了目标院校: schoolName ? stories : [],
  }
}
