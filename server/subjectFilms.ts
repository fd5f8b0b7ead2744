/*
 * Serves films and their captions from one route, both made from the same story, which is looked
 * up by the kind and id in the file name.
 */
import type { SubjectKind } from '@domain/records'
import type { Services } from './services'
import { captions } from '@domain/courses/story'
import { Hono } from 'hono'
import { addressOf } from './caller'
import { storyOf } from './services/career/pages'
import { handOut } from './web'

/** A film about each major, industry and job of the encyclopedia, and its captions, for everybody. */
export function subjectFilms({ films }: Services) {
  const app = new Hono()
  app.get('/file/career/:name{[123]-\\d+\\.(?:mp4|vtt)}', async (context) => {
    // `1-12.mp4` gives kind 1, id 12 and type mp4. The route's pattern guarantees all three parts.
    const [kind, id, type] = context.req.param('name').split(/[-.]/)
    const story = storyOf(Number(kind) as SubjectKind, Number(id))
    // Checked first, so that no film is requested for an unknown subject.
    if (!story)
      return context.text('文件不存在', 404)
    return type === 'vtt'
      ? context.body(captions(story), 200, { 'content-type': 'text/vtt; charset=utf-8' })
      : handOut(context, await films.film(`subject-${kind}-${id}`, story, addressOf(context)), { 'content-type': 'video/mp4' })
  })
  return app
}
