// @vitest-environment node
import type { SectionItem } from '@domain/records'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { sections } from '@domain/resumes/sections'
import { expect, it } from 'vitest'
import { readResume } from './resume'
import { pdfOf } from './samples/pdf'

/** How many facts of a sample are still wrong. Whoever mends some writes the lower number here. */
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

/** What a resume says, a line for each fact. */
const factsOf = ({ basic, info, sort }: Awaited<ReturnType<typeof readResume>>) => [
  ...filled(basic),
  ...sort.filter(({ delFlag }) => delFlag).flatMap(({ resumeModule: key, customModuleName, id }) => [
    `# ${key} ${customModuleName}`,
    ...info[key]!.filter(item => key !== 'custom' || item.customModuleId === id).flatMap((item) => {
      const { [sections[key].text as keyof SectionItem]: text, ...others } = item
      return [...filled(others), ...textLines(text as string)]
    }),
  ]),
]

/** How many lines both have in the same order. */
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
 * Each file of `samples/files` is a whole resume, PDFs by what stands where on them, and `samples/read` tells what its
 * owner would see. For a new one, the test writes down what is read, to be corrected by hand.
 */
it('reads whole resumes as well as ever', async () => {
  const fallen = { read: {} as Record<string, string[]>, wanted: {} as Record<string, string[]> }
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
      fallen.read[file] = facts
      fallen.wanted[file] = wanted
    }
  }
  process.stdout.write(`${sum.right}/${sum.all} facts of all samples are right\n`)
  expect(fallen.read).toEqual(fallen.wanted)
})
