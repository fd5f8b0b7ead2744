import type { Story } from '@domain/courses/story'
import type { CvBasic, Resume } from '@domain/records'
import type { App } from 'vue'
import { resumeTitle } from '@domain/resumes/fileName'
import { fontOf } from '@domain/resumes/paper/fonts'
import { createApp } from 'vue'
import { markAccentedWords } from './components/resumes/paper/accented'
import { loadFont } from './components/resumes/paper/fonts'
import { linksEnabled } from './components/resumes/paper/links'
import ResumeDocument from './components/resumes/paper/ResumeDocument.vue'
import './styles'
import './print.css'

// The server's headless browser opens this page, calls the functions at the end of this file, and prints the result.

interface PrintedResume { resume: Resume, basic: CvBasic }

let shown: App | undefined

/** Shows a resume, or SVG or HTML that the server has generated. Resolves once everything has been rendered. */
function showContent(content: PrintedResume | string) {
  shown?.unmount()
  shown = undefined
  return typeof content === 'string' ? showMarkup(content) : showResume(content)
}

async function showResume({ resume, basic }: PrintedResume) {
  // Becomes the title of the PDF.
  document.title = resumeTitle(resume, basic)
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

async function showMarkup(content: string) {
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

/** Renders the slides of a lesson as a video. Returns it in base64. */
const renderVideo = async (story: Story) => (await import('./components/courses/lessonVideo')).lessonVideo(story)

/** Shows the text that was recognised (OCR) in the picture at `address`. */
const showRecognizedText = async (address: string) =>
  showMarkup(await (await import('./components/resumes/recognizeText')).recognizeText(address))

Object.assign(globalThis, { showContent, renderVideo, showRecognizedText })
