import { readFileSync } from 'node:fs'
import { it } from 'vitest'
import { pointsOf } from './points'
it('x', () => {
  for (const line of readFileSync('/tmp/team/writing/mine.txt', 'utf8').trim().split('\n')) {
    const [text, job = ''] = line.split('|')
    const start = performance.now()
    const found = pointsOf(text, job).join('\n      · ')
    const time = performance.now() - start
    console.log(`${text}  (${job})${time > 60 ? ` SLOW ${time}` : ''}\n      · ${found || '-'}`)
  }
})
