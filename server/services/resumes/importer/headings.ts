import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { periodIn } from './dates'

/** What a part of a document is about; `basic` tells of the person. */
export type Topic = SectionKey | 'basic'

/**
 * Words that stand above a section beside the titles that the app itself uses. The first topic that has a word wins.
 */
const words: Record<Topic, string> = {
  basic: '个人信息 基本信息 基本资料 个人资料 联系方式 求职意向 求职目标 contact contactinformation personalinformation personaldetails',
  education: '教育 学历 教育情况 教育程度 教育信息 学业经历 education academicbackground educationalbackground',
  practice: '工作 实习 工作经验 实习经验 实习实践 实习与工作经历 工作实习经历 工作履历 职业经历 社会实践 社会实践经历 教学经历 教学经验 授课经历 experience workexperience internship internships employment employmenthistory professionalexperience relevantexperience teachingexperience teaching',
  project: '项目 项目经验 项目实践 课程项目 实践项目 主要项目 project projects projectexperience selectedprojects',
  research: '科研 科研项目 科研经验 科研成果 学术成果 学术经历 论文发表 发表论文 论文 research researchexperience publications',
  pioneer: '创业 entrepreneurship',
  schoolyard: '校园经历 在校经历 校园活动 在校活动 校园实践 学生工作 学生干部经历 社团经历 社团活动 社团和组织经历 组织活动经历 志愿服务 志愿经历 campusexperience activities extracurricularactivities leadership leadershipexperience volunteerexperience volunteering',
  cert: '荣誉 奖项 证书 获奖 奖励 荣誉证书 荣誉奖励 所获荣誉 所获奖项 获奖情况 获奖荣誉 奖励荣誉 奖项荣誉 奖励情况 获得证书 资格证书 职业证书 awards honors honorsandawards awardsandhonors certificates certifications',
  skill: '技能 技能特长 专业技能 个人技能 技能证书 技能清单 技能和证书 技能与证书 掌握技能 技能专长 语言 语言能力 语言技能 计算机技能 爱好 兴趣 特长 skills technicalskills skillsandinterests skillsinterests additionalinformation languages interests',
  personal: '自我介绍 自我总结 个人评价 个人简介 个人介绍 个人总结 关于我 优势亮点 profile summary aboutme professionalsummary personalstatement objective',
  skillOrCert: '',
  custom: '其他 其他信息 附加信息 补充信息 作品 作品集 主修课程 培训经历 others',
}

const bare = (text: string) => text.toLowerCase().replace(/&/g, 'and').replace(/[^a-z\u4E00-\u9FFF]/g, '')

const topics = new Map<string, Topic>()
for (const topic of Object.keys(words) as Topic[]) {
  const titles = topic !== 'basic' && topic !== 'custom' ? sections[topic].titles.flat() : []
  // Groups of skills are read as one text.
  for (const word of [...words[topic].split(' '), ...titles].map(bare).filter(Boolean))
    topics.has(word) || topics.set(word, topic === 'skillOrCert' ? 'skill' : topic)
}

const hints: [topic: Topic, words: RegExp][] = [
  ['education', /教育|学历|education/i],
  ['practice', /实习|工作|兼职|勤工|\bjob|internship|experience/i],
  ['project', /项目|作品|工程|实训|project|\bwork\b|engagement/i],
  ['research', /研究|论文|research/i],
  ['schoolyard', /校|志愿|社区|社团|community|campus|volunteer|service/i],
]

/** What a title of its owner's own making may stand for, by its words and by what stands below it. */
export function guessTopic(title: string, lines: Line[]): Topic {
  if (lines[0]?.part !== 'entry' && !lines.some(one => periodIn(one.cells.join('\t'))))
    return /技能|技术|工具|操作|基本功|能力|语言|skill|language|method|tool/i.test(title) ? 'skill' : 'personal'
  if (lines.every(({ part }) => part === 'entry') && /奖|荣誉|竞赛|证书|资格|honou?r|award|certificat/i.test(title))
    return 'cert'
  return hints.find(([, words]) => words.test(title))?.[0] ?? 'custom'
}

/** What the text announces, if it is a heading: "二、教育背景", "工作经历 WORK EXPERIENCE", "【项目经验】". */
export function topicOf(text: string): Topic | undefined {
  if (text.replace(/\s/g, '').length > 50 || /[，。；,;]|[:：]\s*\S/.test(text))
    return
  const whole = bare(text).replace(/^[一二三四五六七八九十]+(?=[\u4E00-\u9FFF]{2})/, '')
  // A heading in both languages names the same section twice.
  const [chinese, english] = [whole.replace(/[a-z]/g, ''), whole.replace(/[\u4E00-\u9FFF]/g, '')]
  const known = topics.get(whole) ?? (topics.has(english) ? topics.get(chinese) : undefined)
  // "Languages & Skills"
  const [first, ...others] = whole.split(/and|[与和及]/)
  return known ?? (others.length && others.every(one => topics.has(one)) ? topics.get(first) : undefined)
}
