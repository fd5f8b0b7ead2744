import type { Dress, Resume, ResumeRecord, UniversityTemplate } from '../../records'
import type { School } from '../../tables/schools'
import { mottos } from '../../tables/mottos'
import { templates, wear } from './templates'

/** Badges that begin so are no picture: the name of the school with this id stands there until its owner adds one. */
export const namedBadge = 'badge/'
export const badgeOf = ({ id }: Pick<School, 'id'>) => namedBadge + id

const campus = (number: number) => `university/campus${number % 3 + 1}.svg`

const plainDress: Dress = {
  schoolBadge: '',
  universityTmplBg1: campus(0),
  universityTmplBg2: campus(1),
  universityMotto: '',
  universityMottoTitle: '校训',
  universityNames: ['', ''],
}

export const dressOf = (school: School): Dress => ({
  schoolBadge: badgeOf(school),
  universityNames: [school.name, school.nameEn],
  universityTmplBg1: campus(school.id),
  universityTmplBg2: campus(school.id + 1),
  universityMotto: mottos[school.name] ?? '',
  universityMottoTitle: '校训',
})

/** All university templates in the dress of one school, or in a plain one. */
export const universityTemplates = (school?: School): UniversityTemplate[] =>
  templates
    .filter(({ badge }) => badge)
    .map(({ styleId, name }) => {
      const schoolId = school?.id ?? 0
      return {
        tmplIdCh: schoolId * 1000 + styleId,
        styleId,
        name,
        schoolId,
        ...(school ? dressOf(school) : plainDress),
      }
    })

type Dressed = Omit<Dress, 'universityNames'> & Pick<ResumeRecord, 'lang' | 'tmplCateg' | 'schoolId' | 'changeUniversityNotice'>

/** Takes the template and keeps the dress. Its pictures leave no room for another background. */
export const restyleTo = ({ styleId }: Pick<UniversityTemplate, 'styleId'>): Partial<ResumeRecord> => ({ ...wear(styleId), cvBgId: 0 })

/**
 * What a resume takes on with the template. In a dress of its owner's own stays what they added by hand, but not the
 * name and motto of another school.
 */
export function dressIn(card: UniversityTemplate, resume: Dressed): Partial<Resume> {
  const { schoolId, universityTmplBg1, universityTmplBg2 } = card
  const ownMotto = !schoolId && (!resume.schoolId || resume.changeUniversityNotice) && resume.universityMotto
  const ownBadge = resume.schoolBadge.startsWith(namedBadge) ? '' : resume.schoolBadge
  return {
    ...restyleTo(card),
    schoolId,
    universityTmplBg1,
    universityTmplBg2,
    ifShowUniversityMotto: 1,
    universityMottoTitle: resume.universityMottoTitle || card.universityMottoTitle,
    universityMotto: ownMotto || card.universityMotto,
    schoolBadge: schoolId ? card.schoolBadge : ownBadge,
    ...schoolId && card.universityNames && { universityName: card.universityNames[resume.lang] },
  }
}

/** What is lost by changing the dress, so that the owner is asked: changes made by hand, or another school's dress. */
export function lostBy({ schoolId }: UniversityTemplate, resume: Dressed): 'own' | 'school' | undefined {
  if (resume.tmplCateg !== 1)
    return undefined
  if (resume.changeUniversityNotice)
    return 'own'
  const another = resume.schoolId ? resume.schoolId !== schoolId : !!resume.universityTmplBg1
  return schoolId && another ? 'school' : undefined
}
