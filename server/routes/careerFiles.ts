import type { SubjectKind } from '@domain/records'
import type { Services } from '../services'
import { createHash } from 'node:crypto'
import { captions } from '@domain/courses/story'
import { Hono } from 'hono'
import { industryReport, videoStory } from '../services/career/pages'
import { filenameParameter, sendFile } from './staticFiles'

/**
 * Serves a video with captions about each major, industry and job of the career encyclopedia, and a report on each
 * industry. Limits per caller don't apply, as a whole class may share one address.
 */
export function careerFiles({ files, printer, videos }: Services) {
  const app = new Hono()
  app.get('/file/career/:name{[123]-\\d+\\.(?:mp4|vtt)}', async (context) => {
    const [kind, id, type] = context.req.param('name').split(/[-.]/)
    const story = videoStory(Number(kind) as SubjectKind, Number(id))
    if (!story)
      return context.text('文件不存在', 404)
    return type === 'vtt'
      ? context.body(captions(story), 200, { 'content-type': 'text/vtt; charset=utf-8' })
      : sendFile(context, await videos.create(`subject-${kind}-${id}`, story, ''), { 'content-type': 'video/mp4' })
  })
  app.get('/file/images/static/career/industry_report/:name{.+\\.pdf}', async (context) => {
    const title = context.req.param('name').slice(0, -'.pdf'.length)
    const html = industryReport(title)
    if (!html)
      return context.text('文件不存在', 404)
    const fileName = `industry-${createHash('sha256').update(html).digest('hex').slice(0, 12)}.pdf`
    const bytes = await files.generateOnce(fileName, () => printer.document(title, html, ''))
    return context.body(new Uint8Array(bytes), 200, {
      'content-type': 'application/pdf',
      'content-disposition': `attachment; ${filenameParameter(`${title}.pdf`)}`,
    })
  })
  return app
}
