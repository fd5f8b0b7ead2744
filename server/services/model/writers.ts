import type { Writers } from '../aiTasks'
import type { ModelSettings } from './model'
import { modelLimits } from '../../limits'
import { polish } from '../writing/polish'
import { Model } from './model'
import { writerOf } from './modelTask'
import { description } from './tasks/description'
import { interviewQuestions } from './tasks/interviewQuestions'
import { jobDescription } from './tasks/jobDescription'
import { personalityReport } from './tasks/personalityReport'
import { improveWording } from './tasks/polishing'
import { translation } from './tasks/translation'

/** Writers that use a language model instead of the rules. */
export function modelWriters(settings: ModelSettings): Writers {
  const model = () => new Model(settings)
  /** A model for texts that the app waits for in a single request. */
  const modelWithDeadline = () => new Model(settings, Date.now() + modelLimits.totalTimeout)
  return {
    ghostwriting: writerOf(modelWithDeadline, 'draft', description),
    interviewQuestions: writerOf(model, 'interview questions', interviewQuestions),
    jobDescription: writerOf(modelWithDeadline, 'job description', jobDescription),
    personalityReport: writerOf(model, 'personality report', personalityReport),
    polishing: writerOf(modelWithDeadline, 'wording', improveWording(polish)),
    translation: writerOf(model, 'translation', translation),
  }
}
