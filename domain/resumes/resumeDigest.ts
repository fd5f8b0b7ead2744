import type { Resume, SectionEntry } from '../records'
import type { SectionKey } from './sections'
import { sections } from './sections'

/**
 * Labels in the plain text of a resume: the heading of a section, the words after an entry's number, and the words
 * before each field.
 */
interface Part { heading: string, entry?: string, name?: string, role?: string, text?: string }

const parts: Partial<Record<SectionKey, Part>> = {
  education: { heading: '我的教育经历：', entry: '段教育经历，', name: '毕业于：', role: '专业：', text: '在校期间：' },
  practice: { heading: '我的工作经历：', entry: '段工作经历，', name: '就职于：', role: '职位：', text: '工作期间：' },
  project: { heading: '我的项目经历：', entry: '段项目经历，', name: '项目名称：', role: '项目中的角色：', text: '项目内容：' },
  schoolyard: { heading: '我的校园组织及活动经历：', entry: '段校园组织及活动经历，', name: '名称：', role: '所担任的角色：', text: '具体内容：' },
  personal: { heading: '我的个人总结：' },
  skill: { heading: '我的专业技能：' },
  cert: { heading: '我的证书：' },
}

const plain = (html: string) => html.replace(/<[^<>]+>/g, '').replace(/&nbsp;/gi, '').replace(/\s/g, '')

/** The resume as plain text, from which interview questions are generated. */
export function resumeDigest(info: Resume['info'][0] | undefined) {
  return Object.entries(parts).map(([key, { heading, entry, name, role, text }]) => {
    const section = sections[key as SectionKey]
    const items: SectionEntry[] = info?.[key as SectionKey] ?? []
    const texts = items.map((item, index) => {
      if (!entry) {
        const words = key === 'cert' ? item.cert : plain(item[section.text] ?? '')
        return words && `${words};`
      }
      const [roleText, description] = [item[section.role!], plain(item[section.text] ?? '')]
      return [
        items.length > 1 && `第${index + 1}${entry}`,
        `${name}${item[section.name] ?? ''},`,
        roleText && `${role}${roleText},`,
        description && `${text}${description};`,
      ].filter(Boolean).join('')
    }).join('')
    return texts && heading + texts
  }).join('')
}
