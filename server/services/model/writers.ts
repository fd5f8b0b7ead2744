import type { Writers } from '../aiTasks'
import type { ModelSettings } from './model'
import { thinking } from '../../limits'
import { polish } from '../writing/polish'
import { writerOf } from './asked'
import { Model } from './model'
import { inBetterWords } from './works/betterWords'
import { description } from './works/description'
import { interviewQuestions } from './works/interviewQuestions'
import { jobDescription } from './works/jobDescription'
import { personalityReport } from './works/personalityReport'
import { translation } from './works/translation'

/** A model in the place of the rules, for all that it can write. */
export function modelWriters(settings: ModelSettings): Writers {
  const model = () => new Model(settings)
  /** For what apps ask by a request that they give up. */
  const hurried = () => new Model(settings, Date.now() + thinking.inAll)
  return {
    ghostwriting: writerOf(hurried, 'draft', description),
    interviewQuestions: writerOf(model, 'interview questions', interviewQuestions),
    jobDescription: writerOf(hurried, 'job description', jobDescription),
    personalityReport: writerOf(model, 'personality report', personalityReport),
    polishing: writerOf(hurried, 'wording', inBetterWords(polish)),
    translation: writerOf(model, 'translation', translation),
  }
}
