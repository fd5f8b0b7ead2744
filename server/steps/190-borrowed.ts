import type { SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Step } from '.'
import { haveCommonSentence } from '@domain/resumes/borrowed'
import { findResumeTemplate } from '@domain/resumes/mall'
import { sections } from '@domain/resumes/sections'

type Facts = Record<string, any>
const alike = (fields: readonly string[], one: Facts, other: Facts) => fields.every(field => String(one[field] ?? '') === String(other[field] ?? ''))

/**
 * The marks of an entry that stands as in the sample, or has kept sentences of it. Whatever its owner may have
 * written stays theirs.
 */
function marksOf(section: SectionKey, item: SectionItem, sample: Facts[]) {
  const { form, text, fields } = sections[section]
  const facts = fields.filter(field => field !== text && field !== 'customModuleId')
  // Looking for the letters first spares most of the reading: there may be many thousand resumes.
  const quotes = (one: Facts) => String(one[text]).split(/<[^>]+>/).some(part => part.length > 3 && String(item[text]).includes(part))
  const original = sample.find(one =>
    form === 'cert'
      ? alike(fields, one, item)
      : item[text] && (item[text] === one[text] || (quotes(one) && haveCommonSentence(one[text], item[text]))),
  )
  return original && {
    borrowed: form !== 'text' && alike(facts, original, item) ? (1 as const) : (0 as const),
    borrowedText: form === 'cert' ? '' : original[text],
  }
}

/** Resumes that began with a sample learn which of their texts are still that sample's. */
export const change: Step = ({ resumes }) => {
  for (const { id, tmplId } of resumes.records.find({ delFlag: 1 })) {
    const info = findResumeTemplate(tmplId)?.sample.info
    if (!info)
      continue
    for (const item of resumes.items.find({ resumeId: id })) {
      const sample = info[item.section] ?? []
      if (item.section === 'skillOrCert') {
        const entries = resumes.entries.find({ mainId: item.id }, { by: 'sort' })
        const original: Facts[]
          = sample.find(({ customName }) => customName === item.customName)?.skillorcertInfoEntityList ?? []
        // One skill alone may be everybody's.
        if (entries.length > 1 && entries.length === original.length && entries.every((entry, index) => alike(['name', 'describe'], original[index], entry)))
          entries.forEach(entry => resumes.entries.updateQuietly(entry, { borrowed: 1 }))
        continue
      }
      const marks = marksOf(item.section, item, sample)
      if (marks)
        resumes.items.updateQuietly(item, marks)
    }
  }
}
