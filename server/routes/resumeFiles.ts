/*
 * Answers the link of a shared resume with a PDF that is printed for each request and shown
 * inline. Refusals on the way become plain-text answers.
 */
import type { Services } from '../services'
import { resumeFileName } from '@domain/resumes/fileName'
import { Hono } from 'hono'
import { networkOf } from '../http/caller'
import { Refusal } from '../refusals'
import { seenByOthers, sharedResume } from '../services/resumes/sharedResumes'
import { filenameParameter } from './staticFiles'

/** Serves shared resumes as PDF. The links work without signing in. */
export function resumeFiles({ printer, resumes }: Services) {
  const app = new Hono()
  const path = '/halvorin/app/ignore/toPdf/resume/v3'
  // Catches links that were cut off before the id.
  app.get(path, context => context.text('链接不完整，请让对方重新发一次', 400))
  app.get(`${path}/:desId/:paper?`, async (context) => {
    const { id, userId } = sharedResume(resumes, context.req.param('desId'))
    const shown = seenByOthers(resumes.toPrint(id, { id: userId }))
    // Only a `paper` of exactly `1` gives Letter; a missing or different value gives A4.
    const pdf = await printer.pdf(shown, context.req.param('paper') === '1' ? 'Letter' : 'A4', networkOf(context))
    return context.body(new Uint8Array(pdf), 200, {
      'content-type': 'application/pdf',
      'content-disposition': `inline; ${filenameParameter(resumeFileName(shown, 'pdf'))}`,
      'cache-control': 'private, no-store',
    })
  })
  app.onError((fault, context) => {
    if (!(fault instanceof Refusal))
      throw fault
    // Refusals other than 404 are all reported as 503, whatever their own code.
    return context.text(fault.message, fault.code === 404 ? 404 : 503)
  })
  return app
}
