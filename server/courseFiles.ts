import type { Context } from 'hono'
import type { Services } from './services'
import { Hono } from 'hono'
import { deviceIn } from './cookies'
import { fileNamed, handOut } from './web'

/** What a course hands out beside its page: films and captions for one viewer each, and its files. */
export function courseFiles({ courses, films, materials, sessions }: Services) {
  const app = new Hono()

  /** The lesson, if the address is good, asked for on its viewer's device, and they may still watch it. */
  function allowed(context: Context) {
    const { lessonId = 0, userId = 0 } = films.read(context.req.param('address') ?? '') ?? {}
    const viewer = userId ? sessions.lastOn(deviceIn(context)) : undefined
    const lesson = lessonId && (!userId || viewer?.id === userId) ? courses.lesson(lessonId) : undefined
    return lesson && courses.mayWatch(viewer, lesson) ? lesson : undefined
  }
  const gone = (context: Context) => context.text('播放地址已失效，请从课程页重新打开', 403)

  app.get('/file/course/film/:address', (context) => {
    const lesson = allowed(context)
    const path = lesson && films.path(lesson.lesson.id, !!context.req.query('small'))
    return path ? handOut(context, path, { 'content-type': 'video/mp4', 'cache-control': 'private, no-store' }) : gone(context)
  })
  app.get('/file/course/captions/:address', (context) => {
    const lesson = allowed(context)
    return lesson
      ? context.body(films.captions(lesson), 200, {
          'content-type': 'text/vtt; charset=utf-8',
          'cache-control': 'private, no-store',
        })
      : gone(context)
  })

  const download = (context: Context, bytes: Uint8Array, name: string) => context.body(new Uint8Array(bytes), 200, {
    'content-type': 'application/octet-stream',
    'content-disposition': `attachment; ${fileNamed(name)}`,
  })
  app.get('/file/course/:id{\\d+}/:index{\\d+}', async (context) => {
    const course = courses.records.get(context.req.param('id'))
    const file = course && await materials.read(course, Number(context.req.param('index')))
    return file ? download(context, file.bytes, file.name) : context.text('文件不存在', 404)
  })
  // Pasted into a browser, where nobody is signed in.
  app.get('/halvorin/ignore/downZip/downCourseFileZipBatch', async (context) => {
    const course = courses.records.get(context.req.query('courseId'))
    return course ? download(context, await materials.archive(course), `${course.courseName}-课程资料.zip`) : context.text('课程不存在', 404)
  })
  return app
}
