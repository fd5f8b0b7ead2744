/*
 * Prepares schools for prepaid services, and fills the sample schools from two texts. For each
 * school in the first text, `fill` updates the partner, adds rights and completes the data of its
 * students, while it collects the links and gifts of all classes. These are stored last, since
 * they need the account of the teacher, who is only named in the links. Certificates come from the
 * second text and don't depend on the schools.
 */
import type { PartnerSchool } from '@domain/records'
import type { LinkField } from '@domain/schools/links'
import type { Step } from '.'
import { parseOutline } from '@domain/outline'
import { linkFieldNames } from '@domain/schools/links'
import certificates from './texts/certificates.md?raw'
import schools from './texts/schools.md?raw'

/**
 * A label that is missing here gives undefined, which matches no field, so a typo in the text
 * drops the field without an error.
 */
const fieldsByLabel: Record<string, LinkField> = {
  姓名: 'name',
  电话: 'phone',
  邮箱: 'email',
  学号: 'studentId',
  班级: 'className',
  专业: 'profession',
  目标行业: 'industryTarget',
  目标岗位: 'jobTarget',
  期望工作地: 'jobAddress',
  自定义: 'customInfo',
}

/** Prepaid services of schools (`schoolRight`) had no `work`, as they were all career reports. */
export const change: Step = ({ store }) => {
  const rights = store.records('schoolRight')
  rights.find().filter(({ work }) => !work).forEach(({ id }) => rights.update(id, { work: 'careerReport' }))
}

/**
 * Adds prepaid services for the sample schools, links by which their teachers collect resumes and give memberships, and
 * sample certificates.
 */
export const fill: Step = ({ store, users, schoolGifts }) => {
  for (const { fields: [schoolName, schoolAbbr,,, memberNum, motto], below } of parseOutline(schools, '# *', '- > $')) {
    const school = store.records('partnerSchool').first({ schoolAbbr } satisfies Partial<PartnerSchool>)
    // Checked before anything is written, so an unknown school leaves no partial data.
    if (!school) {
      console.warn(`${schoolName} has bought nothing yet: it isn't among the partner schools`)
      continue
    }
    const schoolId = school.id
    store.records('partnerSchool').update(schoolId, { memberNum: Number(memberNum), motto })
    // Career reports aren't in this list because step 255 already adds them for each partner
    // school.
    for (const work of ['personalityReport', 'mockInterview', 'interviewQuestions'] as const)
      store.records('schoolRight').insert({ schoolId, work, perYear: 300, perStudent: 2 })

    const links: string[][] = []
    const gifts: string[][] = []
    for (const { fields: [className, startYear, profession], below: belowClass } of below('*')) {
      for (const { fields: [studentId] } of belowClass('-')) {
        // Only updates students who exist; an unknown number in the text is ignored.
        store
          .records('schoolStudent')
          .find({ schoolId, studentId })
          .forEach(({ id }) => store.records('schoolStudent').update(id, { className, startYear, profession }))
      }
      links.push(...belowClass('>').map(({ fields }) => fields))
      gifts.push(...belowClass('$').map(({ fields }) => fields))
    }

    // The school needs at least one link, or this throws. The teacher of the first link becomes
    // the owner of all links and gifts of the school.
    const teacher = links[0][3]
    const { id: userId } = users.create({ userDesId: schoolAbbr, userName: teacher, schoolName })
    for (const [kind, title, description,, ...rest] of links) {
      // Only homework names its classes before the labels. For other kinds, an empty text takes
      // that place, so ['姓名,电话'] is read as ['', '姓名,电话'].
      const [classes, labels, customTitle = '-'] = kind === '作业' ? rest : ['', ...rest]
      const requestedFields = labels.split(',').map(label => fieldsByLabel[label])
      // Each link field gets an explicit 1 or 0: "姓名,电话" sets `name` and `phone` to 1 and the
      // others to 0.
      store.records('shareLink').insert({
        ...(Object.fromEntries(linkFieldNames.map(field => [field, requestedFields.includes(field) ? 1 : 0])) as Record<
          LinkField,
          0 | 1
        >),
        title: `示例 · ${title}`,
        description,
        ifHomework: kind === '作业' ? 1 : 0,
        classNames: classes ? classes.split(',') : [],
        schoolId,
        school: schoolName,
        userName: teacher,
        userId,
        mailbox: `${schoolAbbr}@school.example`,
        customTitle: customTitle === '-' ? '' : customTitle,
      })
    }
    for (const [days, title, text] of gifts)
      schoolGifts.offer({ id: userId }, schoolName, { days: Number(days), places: 50, title: `示例 · ${title}`, text })
  }

  for (const { fields: [certId, family, given,, gmtStart, gmtEnd, employer, idCard] } of parseOutline(certificates, '*'))
    store.records('certificate').insert({ certId, userName: family + given, idCard, employer, gmtStart, gmtEnd })
}
