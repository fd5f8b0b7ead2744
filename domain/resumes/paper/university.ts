import type { Resume, ResumeRecord, SchoolTheme, UniversityTemplate } from '../../records'
import type { School } from '../../tables/schools'
import { mottos } from '../../tables/mottos'
import { templateCategories } from '../templateKinds'
import { templateIdsPerSchool } from '../templatePicture'
import { templates, templateSettings } from './templates'

/**
 * A badge that starts with this text contains the id of a school. Resumes show the school's name until the user adds a
 * picture.
 */
export const textBadgePrefix = 'badge/'
export const badgeOf = ({ id }: Pick<School, 'id'>) => textBadgePrefix + id

const campusPicture = (number: number) => `university/campus${number % 3 + 1}.svg`

const defaultTheme: SchoolTheme = {
  schoolBadge: '',
  universityTmplBg1: campusPicture(0),
  universityTmplBg2: campusPicture(1),
  universityMotto: '',
  universityMottoTitle: '校训',
  universityNames: ['', ''],
}

export const themeOf = (school: School): SchoolTheme => ({
  schoolBadge: badgeOf(school),
  universityNames: [school.name, school.nameEn],
  universityTmplBg1: campusPicture(school.id),
  universityTmplBg2: campusPicture(school.id + 1),
  universityMotto: mottos[school.name] ?? '',
  universityMottoTitle: '校训',
})

/** All university templates, with the theme of a school or with the default one. */
export const universityTemplates = (school?: School): UniversityTemplate[] =>
  templates
    .filter(({ badge }) => badge)
    .map(({ styleId, name }) => {
      const schoolId = school?.id ?? 0
      return {
        tmplIdCh: schoolId * templateIdsPerSchool + styleId,
        styleId,
        name,
        schoolId,
        ...(school ? themeOf(school) : defaultTheme),
      }
    })

type ThemedResume = Omit<SchoolTheme, 'universityNames'> & Pick<ResumeRecord, 'lang' | 'tmplCateg' | 'schoolId' | 'changeUniversityNotice'>

/**
 * The settings for a university template without a school's theme. They remove the background picture, as themes bring
 * pictures of their own.
 */
export const settingsWithoutTheme = ({ styleId }: Pick<UniversityTemplate, 'styleId'>): Partial<ResumeRecord> =>
  ({ ...templateSettings(styleId), cvBgId: 0 })

/**
 * The settings for a university template with its theme. A theme without a school keeps the motto and badge that the
 * user has added by hand, but not those of another school.
 */
export function settingsWithTheme(template: UniversityTemplate, resume: ThemedResume): Partial<Resume> {
  const { schoolId, universityTmplBg1, universityTmplBg2 } = template
  const ownMotto = !schoolId && (!resume.schoolId || resume.changeUniversityNotice) && resume.universityMotto
  const ownBadge = resume.schoolBadge.startsWith(textBadgePrefix) ? '' : resume.schoolBadge
  return {
    ...settingsWithoutTheme(template),
    schoolId,
    universityTmplBg1,
    universityTmplBg2,
    ifShowUniversityMotto: 1,
    universityMottoTitle: resume.universityMottoTitle || template.universityMottoTitle,
    universityMotto: ownMotto || template.universityMotto,
    schoolBadge: schoolId ? template.schoolBadge : ownBadge,
    ...schoolId && template.universityNames && { universityName: template.universityNames[resume.lang] },
  }
}

/**
 * What a template with another theme would overwrite, so that the app can ask first: 'own' for the user's changes,
 * 'school' for the theme of another school.
 */
export function overwrittenBy({ schoolId }: UniversityTemplate, resume: ThemedResume): 'own' | 'school' | undefined {
  if (resume.tmplCateg !== templateCategories.university)
    return undefined
  if (resume.changeUniversityNotice)
    return 'own'
  const another = resume.schoolId ? resume.schoolId !== schoolId : !!resume.universityTmplBg1
  return schoolId && another ? 'school' : undefined
}
