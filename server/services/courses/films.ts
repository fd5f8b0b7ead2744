import type { Draw, Story } from '@domain/courses/story'
import type { Course, Lesson, User } from '@domain/records'
import type { Provides, Services } from '..'
import { Buffer } from 'node:buffer'
import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { captions, tell } from '@domain/courses/story'
import { filming } from '../../limits'
import { WorkQueue } from '../workQueue'
import { draw } from './drawings'

const texts = import.meta.glob<string>('./texts/lessons/*.md', { eager: true, query: '?raw', import: 'default' })

declare module '..' {
  interface Services { films: Films }
}

export const provides: Provides = { films: services => new Films(services) }

/** Tells buyers what they get. Remove it when you replace these films with real recordings. */
export const howLessonsLook = { question: '课程是什么形式？', answer: '图文动画，配字幕，由手机朗读，没有真人出镜。' }

interface Told { course: Pick<Course, 'id' | 'name'>, lesson: Pick<Lesson, 'id' | 'directoryName'> }

/** An address is good for so long: enough for a lesson with pauses. */
const lasts = 6 * 3_600_000

/** Films, those of lessons above all: made out of texts when somebody first asks for one, and then kept. */
export class Films {
  private line = new WorkQueue(filming)
  /** Addresses end with the server; whoever is watching asks for a new one. */
  private secret = randomBytes(32)
  private stories = new Map<number, Story>()
  /** Where the films lie that somebody has asked for, by lesson and size. */
  private paths = new Map<string, string>()

  constructor(private services: Pick<Services, 'files' | 'now' | 'printer'>) {}

  /** How a lesson is told. Its length is known before there is a film. */
  story(told: Told) {
    const known = this.stories.get(told.lesson.id) ?? this.tell(told)
    this.stories.set(told.lesson.id, known)
    return known
  }

  captions(told: Told) {
    return captions(this.story(told))
  }

  async make(told: Told, caller: string, small = false) {
    const story = { ...this.tell(told, draw), ...small && { small } }
    this.paths.set(`${told.lesson.id}-${small}`, await this.film(`lesson-${told.lesson.id}`, story, caller))
  }

  /**
   * Sees to it that there is a film, and answers where it lies. Whoever asks while it is being made waits for the same
   * one.
   */
  async film(about: string, story: Story, caller: string) {
    const name = `${about}-${createHash('sha256').update(JSON.stringify(story)).digest('hex').slice(0, 12)}.mp4`
    await this.services.files.made(name, () => this.line.run(caller, () => this.services.printer.film(story, caller)))
    return this.services.files.path({ url: name })
  }

  path(lessonId: number, small: boolean) {
    return this.paths.get(`${lessonId}-${small}`)
  }

  /** An address for one viewer, 0 for a guest. */
  address(lessonId: number, { id }: Pick<User, 'id'> = { id: 0 }) {
    const until = this.services.now().getTime() + lasts
    return `${lessonId}-${id}-${until}-${this.sign(lessonId, id, until)}`
  }

  /** The lesson and viewer that an address is for, while it is good. */
  read(address: string) {
    const [lessonId, userId, until, signature = ''] = address.split('-')
    const [given, right] = [signature, this.sign(Number(lessonId), Number(userId), Number(until))].map(text =>
      Buffer.from(text),
    )
    const isGood
      = given.length === right.length && timingSafeEqual(given, right) && Number(until) > this.services.now().getTime()
    return isGood ? { lessonId: Number(lessonId), userId: Number(userId) } : undefined
  }

  private sign(...parts: number[]) {
    return createHmac('sha256', this.secret).update(parts.join('-')).digest('hex')
  }

  private tell({ course, lesson }: Told, draw?: Draw) {
    const text = texts[`./texts/lessons/${course.name}.md`] ?? ''
    const [, told = ''] = text.split(/^# /m).map(part => part.split(/\n(.*)/s)).find(([title]) => title.trim() === lesson.directoryName) ?? []
    return tell(lesson.directoryName, told, draw, course.id)
  }
}
