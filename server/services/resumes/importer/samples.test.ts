// @vitest-environment node
import type { SectionEntry } from '@domain/records'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { sections } from '@domain/resumes/sections'
import { expect, it } from 'vitest'
import { readResume } from './resume'
import { pdfOf } from './samples/pdf'

/** How many facts of a sample are still read wrongly. After an improvement, the lower number goes here. */
const known: Record<string, number> = {
  'cashier-form.pdf.txt': 2,
  'designer.pdf.txt': 2,
  'nurse-en.pdf.txt': 2,
  'student.txt': 2,
}

const filled = (one: object) => Object.entries(one)
  .filter(([field, value]) => value && !['birthdayShow', 'customModuleId'].includes(field))
  .map(([field, value]) => `${field} ${value}`)
  .sort()

const textLines = (html = '') => html
  .replace(/<li[^<>]*>/g, '• ')
  .split(/<[^<>]+>/)
  .filter(Boolean)

/** The facts of a resume, one in each line. */
const factsOf = ({ basic, info, sort }: Awaited<ReturnType<typeof readResume>>) => [
  ...filled(basic),
  ...sort.filter(({ delFlag }) => delFlag).flatMap(({ resumeModule: key, customModuleName, id }) => [
    `# ${key} ${customModuleName}`,
    ...info[key]!.filter(item => key !== 'custom' || item.customModuleId === id).flatMap((item) => {
      const { [sections[key].text as keyof SectionEntry]: text, ...others } = item
      return [...filled(others), ...textLines(text as string)]
    }),
  ]),
]

/** The number of lines that both lists have in the same order. */
function inCommon(one: string[], other: string[]) {
  let counts = other.map(() => 0)
  for (const line of one) {
    const [before, now] = [counts, [] as number[]]
    other.forEach((text, index) =>
      now.push(line === text ? (before[index - 1] ?? 0) + 1 : Math.max(before[index], now[index - 1] ?? 0)))
    counts = now
  }
  return counts.at(-1) ?? 0
}

const folder = `${import.meta.dirname}/samples`

/**
 * Each file in `samples/files` is a whole resume. PDFs are given by the positions of their texts. `samples/read` has
 * the facts that a reader sees. For a new file, the test writes down what it reads, to be corrected by hand.
 */
it('reads whole resumes as well as before', async () => {
  const worse = { read: {} as Record<string, string[]>, wanted: {} as Record<string, string[]> }
  const sum = { right: 0, all: 0 }
  for (const file of readdirSync(`${folder}/files`)) {
    const bytes = readFileSync(`${folder}/files/${file}`)
    const resume = file.endsWith('.pdf.txt')
      ? await readResume(pdfOf(String(bytes)), '简历.pdf')
      : await readResume(bytes, file.replace(/^.*\./, '简历.'))
    const facts = factsOf(resume)
    const path = `${folder}/read/${file.replace(/(?:\.txt)?$/, '.txt')}`
    if (!existsSync(path))
      writeFileSync(path, `${facts.join('\n')}\n`)
    const wanted = String(readFileSync(path)).trimEnd().split('\n')
    const right = inCommon(wanted, facts)
    const all = Math.max(wanted.length, facts.length)
    process.stdout.write(`${right}/${all} ${file}\n`)
    sum.right += right
    sum.all += all
    if (all - right > (known[file] ?? 0)) {
      worse.read[file] = facts
      worse.wanted[file] = wanted
    }
  }
  process.stdout.write(`${sum.right}/${sum.all} facts of all samples are right\n`)
  expect(worse.read).toEqual(worse.wanted)
})
