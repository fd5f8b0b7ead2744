import type { CvBasic, Resume } from '@domain/records'
import { fontOf } from '@domain/resume/fonts'
import { createApp } from 'vue'
import { loadFont } from './components/resume/fonts'
import ResumeDocument from './components/resume/ResumeDocument.vue'
import './style.css'
import './print.css'

/** The server's printing browser opens this page and says what shall stand on the paper. Resolves once all of it does. */
async function show({ resume, basic }: { resume: Resume, basic: CvBasic }) {
  await loadFont(fontOf(resume.fontFamily, resume.lang).id)
  createApp(ResumeDocument, { resume, basic, mode: 'print' }).mount('#app')
  const backgrounds = [...document.querySelectorAll('use')].map(use => new Promise((done) => {
    use.addEventListener('load', done)
    use.addEventListener('error', done)
  }))
  const pictures = [...document.images].map(image => image.decode().catch(() => {}))
  // The browser asks for the letters it needs only once it knows where they stand.
  void document.body.offsetHeight
  await Promise.all([document.fonts.ready, ...pictures, ...backgrounds])
}

Object.assign(globalThis, { show })
