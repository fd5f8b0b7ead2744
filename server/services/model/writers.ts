import type { Writers } from '../making'
import type { ModelSettings } from './model'
import { ghostwrite } from '../writing/ghostwriter'
import { polish } from '../writing/polish'
import { writerOf } from './asked'
import { Model } from './model'
import { inBetterWords } from './works/betterWords'
import { interviewQuestions } from './works/interviewQuestions'
import { jobDescription } from './works/jobDescription'
import { jobLeads } from './works/jobLeads'
import { personalityReport } from './works/personalityReport'
import { translation } from './works/translation'

/** A model in the place of the rules, for all that it can write. */
export function modelWriters(settings: ModelSettings): Writers {
  const model = new Model(settings)
  return {
    ghostwriting: writerOf(model, 'draft', inBetterWords(ghostwrite)),
    interviewQuestions: writerOf(model, 'interview questions', interviewQuestions),
    jobDescription: writerOf(model, 'job description', jobDescription),
    jobLeads: writerOf(model, 'job leads', jobLeads),
    personalityReport: writerOf(model, 'personality report', personalityReport),
    polishing: writerOf(model, 'wording', inBetterWords(polish)),
    translation: writerOf(model, 'translation', translation),
  }
}
