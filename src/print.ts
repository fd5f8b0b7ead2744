import type { Story } from '@domain/courses/story'
import type { CvBasic, Resume } from '@domain/records'
import type { App } from 'vue'
import { titleOf } from '@domain/resumes/fileName'
import { fontOf } from '@domain/resumes/paper/fonts'
import { createApp } from 'vue'
import { keepWhole } from './components/resumes/paper/accented'
import { loadFont } from './components/resumes/paper/fonts'
import { reachable } from './components/resumes/paper/links'
import ResumeDocument from './components/resumes/paper/ResumeDocument.vue'
import './styles'
import './print.css'

let shown: App | undefined

/**
 * The server's printing browser opens this page and says what shall stand on the paper. Resolves once all of it does.
 */
async function show(content: { resume: Resume, basic: CvBasic } | string) {
  shown?.unmount()
  shown = undefined
  if (typeof content === 'string')
    return draw(content)
  const { resume, basic } = content
  // A PDF bears it, and readers show it above the page.
  document.title = titleOf(resume, basic)
  document.documentElement.lang = resume.lang === 1 ? 'en' : 'zh-CN'
  await loadFont(fontOf(resume.fontFamily, resume.lang).id)
  shown = createApp(ResumeDocument, { resume, basic, mode: 'print' }).provide(reachable, true)
  shown.mount('#app')
  // Backgrounds and icons are masks, which count as pictures only once somebody asks for them as such.
  const masks = [...document.querySelectorAll('.resume-main i')].map(mask =>
    Object.assign(new Image(), { crossOrigin: 'anonymous', src: getComputedStyle(mask).maskImage.slice(5, -2) }).decode().catch(() => {}))
  const pictures = [...document.images].map(image => image.decode().catch(() => {}))
  // The browser asks for the letters it needs only once it knows where they stand.
  void document.body.offsetHeight
  await Promise.all([document.fonts.ready, ...pictures, ...masks])
  await new Promise(requestAnimationFrame)
}

/** A drawing or a document of the server's own. */
async function draw(content: string) {
  await loadFont(1)
  const place = document.querySelector('#app')!
  place.innerHTML = content
  keepWhole(place)
  document.title = document.querySelector<HTMLElement>('.document')?.dataset.title ?? ''
  const addresses = [...[...document.querySelectorAll('image')].map(({ href }) => href.baseVal), ...[...document.images].map(({ src }) => src)]
  const pictures = addresses.map(src => Object.assign(new Image(), { src }).decode().catch(() => {}))
  void document.body.offsetHeight
  await Promise.all([document.fonts.ready, ...pictures])
}

/** A lesson as a film. */
const film = async (story: Story) => (await import('./components/courses/lessonFilm')).lessonFilm(story)

/** A picture of a text as that text. */
const read = async (address: string) => draw(await (await import('./components/resumes/writtenIn')).writtenIn(address))

Object.assign(globalThis, { show, film, read })
