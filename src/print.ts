import type { Story } from '@domain/courses/story'
import type { CvBasic, Resume } from '@domain/records'
import type { App } from 'vue'
import { titleOf } from '@domain/resumes/fileName'
import { fontOf } from '@domain/resumes/paper/fonts'
import { createApp } from 'vue'
import { markAccentedWords } from './components/resumes/paper/accented'
import { loadFont } from './components/resumes/paper/fonts'
import { linksEnabled } from './components/resumes/paper/links'
import ResumeDocument from './components/resumes/paper/ResumeDocument.vue'
import './styles'
import './print.css'

let shown: App | undefined

/** Called by the server's headless browser, which prints this page. Resolves once everything has been rendered. */
async function show(content: { resume: Resume, basic: CvBasic } | string) {
  shown?.unmount()
  shown = undefined
  if (typeof content === 'string')
    return draw(content)
  const { resume, basic } = content
  // Becomes the title of the PDF.
  document.title = titleOf(resume, basic)
  document.documentElement.lang = resume.lang === 1 ? 'en' : 'zh-CN'
  await loadFont(fontOf(resume.fontFamily, resume.lang).id)
  shown = createApp(ResumeDocument, { resume, basic, mode: 'print' }).provide(linksEnabled, true)
  shown.mount('#app')
  // Icons and backgrounds are CSS masks, which `document.images` doesn't include: they are loaded separately.
  const masks = [...document.querySelectorAll('.resume-main i')].map(mask =>
    Object.assign(new Image(), { crossOrigin: 'anonymous', src: getComputedStyle(mask).maskImage.slice(5, -2) }).decode().catch(() => {}))
  const pictures = [...document.images].map(image => image.decode().catch(() => {}))
  // Forces a layout, which makes the browser request the font files that the text needs.
  void document.body.offsetHeight
  await Promise.all([document.fonts.ready, ...pictures, ...masks])
  await new Promise(requestAnimationFrame)
}

/** Shows SVG or HTML that the server has generated. */
async function draw(content: string) {
  await loadFont(1)
  const root = document.querySelector('#app')!
  root.innerHTML = content
  markAccentedWords(root)
  document.title = document.querySelector<HTMLElement>('.document')?.dataset.title ?? ''
  const addresses = [...[...document.querySelectorAll('image')].map(({ href }) => href.baseVal), ...[...document.images].map(({ src }) => src)]
  const pictures = addresses.map(src => Object.assign(new Image(), { src }).decode().catch(() => {}))
  void document.body.offsetHeight
  await Promise.all([document.fonts.ready, ...pictures])
}

/** Renders the slides of a lesson as a video. */
const film = async (story: Story) => (await import('./components/courses/lessonFilm')).lessonFilm(story)

/** Shows the text that was recognised (OCR) in the picture at `address`. */
const read = async (address: string) => draw(await (await import('./components/resumes/recognizeText')).recognizeText(address))

Object.assign(globalThis, { show, film, read })
