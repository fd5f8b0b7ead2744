import type { Writers } from '../making'
import type { ModelSettings } from './model'
import { writerOf } from './asked'
import { Model } from './model'
import { ghostwriting } from './works/ghostwriting'
import { interviewQuestions } from './works/interviewQuestions'
import { jobDescription } from './works/jobDescription'
import { jobLeads } from './works/jobLeads'
import { personalityReport } from './works/personalityReport'
import { polishing } from './works/polishing'
import { translation } from './works/translation'

/** A model in the place of the rules, for all that it can write. */
export function modelWriters(settings: ModelSettings): Writers {
  const model = new Model(settings)
  return {
    ghostwriting: writerOf(model, 'draft', ghostwriting),
    interviewQuestions: writerOf(model, 'interview questions', interviewQuestions),
    jobDescription: writerOf(model, 'job description', jobDescription),
    jobLeads: writerOf(model, 'job leads', jobLeads),
    personalityReport: writerOf(model, 'personality report', personalityReport),
    polishing: writerOf(model, 'wording', polishing),
    translation: writerOf(model, 'translation', translation),
  }
}
