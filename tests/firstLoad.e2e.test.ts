/*
 * Checks the built app in `dist/app` and the pages that the server sends for it: the size of the
 * first load, compression, preload headers and the preview tags of shared pages. The build must
 * exist before these tests run. The preview test changes records and then requests the page again,
 * so it relies on tags made from current data.
 */
import { existsSync, readFileSync } from 'node:fs'
import { brotliDecompressSync, gzipSync } from 'node:zlib'
import { createServer } from '@server/app'
import { appFiles } from '@server/routes/staticFiles'
import { expect, it } from 'vitest'

it('the first page loads less than 120 kB', () => {
  const page = readFileSync('dist/app/index.html', 'utf8')
  // Finds the scripts and styles that the page itself names; parts that are loaded later don't
  // count.
  const files = [...page.matchAll(/(?:src|href)="(\/assets\/[^"]+)"/g)].map(([, path]) => readFileSync(`dist/app${path}`))
  // Without this, a pattern that no longer matches would let the size check pass with the page
  // alone.
  expect(files.length).toBeGreaterThan(1)
  expect([page, ...files].reduce((sum, file) => sum + gzipSync(file).length, 0) / 1000).toBeLessThan(120)
})

it('the server sends files compressed, or uncompressed to clients that don\'t accept that', async () => {
  const page = async (accepted: string) => {
    const answer = await appFiles().request('/pages/my/my', { headers: { 'accept-encoding': accepted } })
    return { encoding: answer.headers.get('content-encoding'), content: Buffer.from(await answer.arrayBuffer()) }
  }
  const { encoding, content } = await page('gzip, deflate, br')
  expect(encoding).toBe('br')
  // The unpacked Brotli answer must equal the plain one byte for byte.
  expect(await page('')).toEqual({ encoding: null, content: brotliDecompressSync(content) })
})

it('the response for a page preloads the files that all pages need, except for tabs', async () => {
  const link = async (path: string) => (await appFiles().request(path)).headers.get('link')
  // The `Link` header lists each file in angle brackets; the capture group drops the brackets.
  const files = [...(await link('/pages/community/articleInfo?id=1'))!.matchAll(/<([^>]+)>/g)].map(([, file]) => file)
  expect(files.join()).toMatch(/parts-.*\.js/)
  expect(files.filter(file => !existsSync(`dist/app${file}`))).toEqual([])
  expect(await link('/pages/my/my')).toBeNull()
})

it('a shared page has meta tags for the previews of chat apps', async () => {
  const { fetch, services } = createServer({ address: 'https://velto.example' })
  // Quotes and angle brackets must arrive escaped, or they would end the attribute early.
  services.positions.records.update(1, { jobName: '"产品" <经理>' })
  const page = async (path: string) => (await fetch(new Request(`http://localhost/pages/${path}`))).text()
  // Dropping the whole match leaves pairs of name and content, in page order.
  const head = async (path: string) => [...(await page(path)).matchAll(/<meta property="og:(\w+)" [^>]*content="([^"]*)">/g)].map(([, ...line]) => line)
  expect(await head('recruitment/positionDetailShare?jobId=1')).toEqual([
    ['title', '&quot;产品&quot; &lt;经理&gt;'],
    ['description', '星河互动|上海|应届生|本科|校招|12-18K'],
    ['image', 'https://velto.example/file/images/thumbnail/sample/company1.svg.jpg'],
  ])
  expect(await head('project/index?projectId=1&projectType=camp')).toContainEqual(['title', services.camps.get(1).projectName])
  // An unknown job yields a page without tags, not an error.
  expect(await head('recruitment/positionDetailShare?jobId=999999')).toEqual([])
  // The preview of a resume only contains its name.
  const { id, desId } = services.resumes.records.first({ delFlag: 1 })!
  services.resumes.records.update(id, { resumeName: '产品实习' })
  expect(await head(`cv/shareCv?cvId=${desId}`)).toEqual([
    ['title', '产品实习'],
    ['description', '来自Velto简历velto.example'],
    ['image', 'https://velto.example/file/images/thumbnail/course/resume.svg.jpg'],
  ])
  // Links to removed answers have no preview.
  const answer = services.questions.answers.first({ ifReply: 1 })!
  const link = `community/answerInfoShare?replyId=${answer.id}`
  expect(await head(link)).toContainEqual(['title', services.questions.of(answer).question])
  services.questions.answers.update(answer.id, { ifReply: -3 })
  expect(await head(link)).toEqual([])
  // The image is the third tag, after title and description.
  expect((await head('packageA/mall/tmplMallDetailById?id=785'))[2]).toEqual(['image', 'https://velto.example/file/images/template-785.webp'])
})
