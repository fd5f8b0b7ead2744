import type { Context } from 'hono'
import type { Services } from '../services'
import { Hono } from 'hono'
import { deviceCookie } from '../http/cookies'
import { filenameParameter, sendFile } from './staticFiles'

/** Serves the files of courses: videos and captions by personal links, and downloads. */
export function courseFiles({ courses, materials, sessions, videos }: Services) {
  const app = new Hono()

  /**
   * Returns the lesson of a link if the link is valid, is opened on the device of its viewer, and the viewer may still
   * watch the course.
   */
  function watchableLesson(context: Context) {
    const { lessonId = 0, userId = 0 } = videos.read(context.req.param('address') ?? '') ?? {}
    const viewer = userId ? sessions.lastUserOn(deviceCookie(context)) : undefined
    const lesson = lessonId && (!userId || viewer?.id === userId) ? courses.lesson(lessonId) : undefined
    return lesson && courses.mayWatch(viewer, lesson) ? lesson : undefined
  }
  const expired = (context: Context) => context.text('播放地址已失效，请从课程页重新打开', 403)

  app.get('/file/course/film/:address', (context) => {
    const lesson = watchableLesson(context)
    const path = lesson && videos.path(lesson.lesson.id, !!context.req.query('small'))
    return path ? sendFile(context, path, { 'content-type': 'video/mp4', 'cache-control': 'private, no-store' }) : expired(context)
  })
  app.get('/file/course/captions/:address', (context) => {
    const lesson = watchableLesson(context)
    return lesson
      ? context.body(videos.captions(lesson), 200, {
          'content-type': 'text/vtt; charset=utf-8',
          'cache-control': 'private, no-store',
        })
      : expired(context)
  })

  const download = (context: Context, bytes: Uint8Array, name: string) => context.body(new Uint8Array(bytes), 200, {
    'content-type': 'application/octet-stream',
    'content-disposition': `attachment; ${filenameParameter(name)}`,
  })
  app.get('/file/course/:id{\\d+}/:index{\\d+}', async (context) => {
    const course = courses.records.get(context.req.param('id'))
    const file = course && await materials.read(course, Number(context.req.param('index')))
    return file ? download(context, file.bytes, file.name) : context.text('文件不存在', 404)
  })
  // This download requires no sign-in, because users open its link in other browsers, for example on a computer.
  app.get('/halvorin/ignore/downZip/downCourseFileZipBatch', async (context) => {
    const course = courses.records.get(context.req.query('courseId'))
    return course ? download(context, await materials.archive(course), `${course.courseName}-课程资料.zip`) : context.text('课程不存在', 404)
  })
  return app
}
