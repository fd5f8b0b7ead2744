import { it } from 'vitest'
import { pointsOf } from './points'
import told from '/work/shared/data/writing/told.tsv?raw'
it('x', () => {
  let wrong = 0
  for (const line of told.trim().split('\n').slice(1)) {
    const [text, job, points] = line.split('\t')
    let found = ''
    try { found = pointsOf(text, job === '-' ? '' : job).join('｜') || '-' } catch (e) { found = String((e as Error).stack).slice(0, 400) }
    if (found !== points) {
      wrong++
      console.log(`${text}\n   ${points}\n → ${found}`)
    }
  }
  console.log('wrong:', wrong)
})
