import type { FindIcons, Story } from '@domain/courses/story'
import type { Course, Lesson, User } from '@domain/records'
import type { Provides, Services } from '..'
import { Buffer } from 'node:buffer'
import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { captions, createStory } from '@domain/courses/story'
import { videoLimits } from '../../limits'
import { WorkQueue } from '../workQueue'
import { findIcons } from './drawings'

const texts = import.meta.glob<string>('./texts/lessons/*.md', { eager: true, query: '?raw', import: 'default' })

declare module '..' {
  interface Services { videos: Videos }
}

export const provides: Provides = { videos: services => new Videos(services) }

/** Tells buyers what lessons look like. Remove this text when you replace the generated videos with real recordings. */
export const howLessonsLook = { question: '课程是什么形式？', answer: '图文动画，配字幕，由手机朗读，没有真人出镜。' }

interface LessonInCourse { course: Pick<Course, 'id' | 'name'>, lesson: Pick<Lesson, 'id' | 'directoryName'> }

/** How long the address of a video is valid, in milliseconds. This allows for pauses. */
const validity = 6 * 3_600_000

/** Videos of lessons and reports. They are made from texts at the first request, and then kept. */
export class Videos {
  private queue = new WorkQueue(videoLimits)
  /**
   * The key that signs the addresses of videos. The server creates a new key when it starts; players then request a new
   * address.
   */
  private secret = randomBytes(32)
  private stories = new Map<number, Story>()
  /** The files of videos that were requested, by lesson and size. */
  private paths = new Map<string, string>()

  constructor(private services: Pick<Services, 'files' | 'now' | 'printer'>) {}

  /** The script of a lesson's video. The length of the video is known from the script before the video is created. */
  story(source: LessonInCourse) {
    const { id } = source.lesson
    const story = this.stories.get(id) ?? this.createStory(source)
    this.stories.set(id, story)
    return story
  }

  captions(source: LessonInCourse) {
    return captions(this.story(source))
  }

  async prepare(source: LessonInCourse, caller: string, small = false) {
    const story = { ...this.createStory(source, findIcons), ...small && { small } }
    const { id } = source.lesson
    this.paths.set(`${id}-${small}`, await this.create(`lesson-${id}`, story, caller))
  }

  /** Makes a video if there is none yet, and returns its path. Simultaneous requests wait for the same video. */
  async create(name: string, story: Story, caller: string) {
    const file = `${name}-${createHash('sha256').update(JSON.stringify(story)).digest('hex').slice(0, 12)}.mp4`
    const record = () => this.services.printer.video(story, caller)
    await this.services.files.generateOnce(file, () => this.queue.run(caller, record))
    return this.services.files.path({ url: file })
  }

  path(lessonId: number, small: boolean) {
    return this.paths.get(`${lessonId}-${small}`)
  }

  /** An address that is valid for one user, or for guests (0). */
  address(lessonId: number, { id }: Pick<User, 'id'> = { id: 0 }) {
    const until = this.services.now().getTime() + validity
    return `${lessonId}-${id}-${until}-${this.sign(lessonId, id, until)}`
  }

  /** The lesson and the user that an address is for; undefined if it is invalid or has expired. */
  read(address: string) {
    const [lessonId, userId, until, signature = ''] = address.split('-')
    const [actual, expected] = [signature, this.sign(Number(lessonId), Number(userId), Number(until))].map(text =>
      Buffer.from(text),
    )
    const isValid
      = actual.length === expected.length
        && timingSafeEqual(actual, expected)
        && Number(until) > this.services.now().getTime()
    return isValid ? { lessonId: Number(lessonId), userId: Number(userId) } : undefined
  }

  private sign(...parts: number[]) {
    return createHmac('sha256', this.secret).update(parts.join('-')).digest('hex')
  }

  private createStory({ course, lesson }: LessonInCourse, findIcons?: FindIcons) {
    const text = texts[`./texts/lessons/${course.name}.md`] ?? ''
    const sections = text.split(/^# /m).map(part => part.split(/\n(.*)/s))
    const [, content = ''] = sections.find(([title]) => title.trim() === lesson.directoryName) ?? []
    return createStory(lesson.directoryName, content, findIcons, course.id)
  }
}
