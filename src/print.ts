import type { CvBasic, Resume } from '@domain/records'
import { createApp } from 'vue'
import ResumeDocument from './components/resume/ResumeDocument.vue'
import './style.css'
import './print.css'

/** The server's printing browser opens this page and says what shall stand on the paper. */
async function show(printed: { resume: Resume, basic: CvBasic }) {
  createApp(ResumeDocument, { ...printed, mode: 'print' }).mount('#app')
  await Promise.all([document.fonts.ready, ...[...document.images].map(image => image.decode().catch(() => {}))])
}

Object.assign(globalThis, { show })
