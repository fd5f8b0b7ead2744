export { readResume } from './importer/resume'
