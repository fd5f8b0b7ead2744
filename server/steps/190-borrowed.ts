import type { SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Step } from '.'
import { haveCommonSentence } from '@domain/resumes/borrowed'
import { findResumeTemplate } from '@domain/resumes/mall'
import { sections } from '@domain/resumes/sections'

type Facts = Record<string, any>
const areEqual = (fields: readonly string[], entry: Facts, other: Facts) => fields.every(field => String(entry[field] ?? '') === String(other[field] ?? ''))

/**
 * Returns the `borrowed` fields for a resume entry that equals an entry of the template's sample, or has a sentence in
 * common with one. Returns undefined for an entry that the user has written.
 */
function marksOf(section: SectionKey, item: SectionEntry, sample: Facts[]) {
  const { form, text, fields } = sections[section]
  const facts = fields.filter(field => field !== text && field !== 'customModuleId')
  // This quick search avoids most calls of the slow `haveCommonSentence`: there may be thousands of resumes.
  const isQuoted = (entry: Facts) => String(entry[text]).split(/<[^>]+>/).some(part => part.length > 3 && String(item[text]).includes(part))
  const original = sample.find(entry =>
    form === 'cert'
      ? areEqual(fields, entry, item)
      : item[text] && (item[text] === entry[text] || (isQuoted(entry) && haveCommonSentence(entry[text], item[text]))),
  )
  return original && {
    borrowed: form !== 'text' && areEqual(facts, original, item) ? (1 as const) : (0 as const),
    borrowedText: form === 'cert' ? '' : original[text],
  }
}

/**
 * New resumes mark the entries that were copied from their template's sample. Adds these marks to resumes that were
 * created earlier, where the content is still the same.
 */
export const change: Step = ({ resumes }) => {
  for (const { id, tmplId } of resumes.records.find({ delFlag: 1 })) {
    const info = findResumeTemplate(tmplId)?.sample.info
    if (!info)
      continue
    for (const item of resumes.entries.find({ resumeId: id })) {
      const sample: Partial<SectionEntry>[] = info[item.section] ?? []
      if (item.section === 'skillOrCert') {
        const skills = resumes.skills.find({ mainId: item.id }, { by: 'sort' })
        const original: Facts[]
          = sample.find(({ customName }) => customName === item.customName)?.skillorcertInfoEntityList ?? []
        // A single equal skill proves nothing: many users describe it in the same words.
        if (skills.length > 1 && skills.length === original.length && skills.every((skill, index) => areEqual(['name', 'describe'], original[index], skill)))
          skills.forEach(skill => resumes.skills.updateQuietly(skill, { borrowed: 1 }))
        continue
      }
      const marks = marksOf(item.section, item, sample)
      if (marks)
        resumes.entries.updateQuietly(item, marks)
    }
  }
}
