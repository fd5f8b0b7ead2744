// @vitest-environment node
import type { SectionEntry, User } from '@domain/records'
import { fonts } from '@domain/resumes/paper/fonts'
import { templates } from '@domain/resumes/paper/templates'
import { asResume, findSample } from '@domain/resumes/samples'
import { PDFiumLibrary } from '@hyzyla/pdfium'
import { createServer } from '@server/app'
import { convertToHtml } from 'mammoth'
import { extractText, getDocumentProxy } from 'unpdf'
import { afterAll, beforeEach, expect, it, vi } from 'vitest'

/**
 * The server asks for the time through a closure over this variable, so a test reaches the next
 * day by assigning a new date, without restarting anything.
 */
let today = '2026-03-01'
const { fetch, services } = createServer({ now: () => new Date(`${today} 12:00`) })
afterAll(() => services.printer.close())
const pdfium = await PDFiumLibrary.init()

/**
 * Starts a new session for the user on every call. Without a body the spread adds nothing and the
 * request stays a GET; with one it becomes a POST.
 */
async function call(path: string, user: User, body?: object) {
  const response = await fetch(new Request(`http://localhost/halvorin/${path}`, {
    headers: { token: services.sessions.start(user) },
    ...body && { method: 'POST', body: JSON.stringify(body) },
  }))
  return response.json()
}

/**
 * A relative `url` is resolved below `/file/images/`, while one that starts with a slash or a host
 * replaces that path.
 */
const file = async (url: string) => new Uint8Array(await (await fetch(new Request(new URL(url, 'http://localhost/file/images/')))).arrayBuffer())

/** The text of each page without spaces, and the width of the paper. */
async function read(bytes: Uint8Array) {
  // Reads a copy, because PDF.js may take over the buffer it is given, which would leave the
  // caller's bytes empty.
  const pdf = await getDocumentProxy(new Uint8Array(bytes))
  // The view is `[left, bottom, right, top]` in points, so its third value is the width of a page
  // that starts at 0.
  const [,, width] = (await pdf.getPage(1)).view
  const { text } = await extractText(pdf)
  return { pages: text.map(page => page.replace(/\s+/g, '')), width: Math.round(width) }
}

let owner: User
let id: number
let people = 0
// Each test gets a new owner with an unused phone number, 13800000000, then 13800000001 and so on,
// so download limits and memberships don't carry over. The slash in the resume name is there for
// the checks of file names.
beforeEach(() => {
  owner = services.users.create({ tel: String(13800000000 + people++) })
  id = services.resumes.create(owner, { ...findSample(780)! }, { resumeName: '赵启航/后端' }).id
})

it('the PDF has a valid file name, and contains neither hidden contacts nor hints for the author', async () => {
  const pdf = (more = '') => call(`app/ignore/toPdf/resumeToPdfApp/V3/${id}${more}`, owner)
  const { url, name } = await pdf()
  expect(name).toBe('赵启航_后端.pdf')
  // `more` holds the pages after the first and must be empty: the resume fits on one page. 596
  // points is about the width of A4.
  const { pages: [text, ...more], width } = await read(await file(url))
  expect([more, width]).toEqual([[], 596])
  expect(text).toContain('138-0000-0017')
  expect(text).toContain('重写库存扣减')
  expect(text).not.toContain('一页')

  services.resumes.records.update(id, { ifHideInfo: 1 })
  // The letter format is 8.5 inches wide, and 8.5 × 72 = 612 points. The content must still be
  // there, but not the last digits of the phone number.
  const letter = await read(await file((await pdf('?cvDownloadSizeType=1')).url))
  expect(letter.width).toBe(612)
  expect(letter.pages[0]).toContain('重写库存扣减')
  expect(letter.pages[0]).not.toContain('0017')
})

/** The lines that two different PDF libraries find in a file. */
async function readBy(bytes: Uint8Array) {
  // Each library gets a copy of its own, since the first may detach the buffer before the second
  // reads it.
  const [first, second] = [
    await getDocumentProxy(new Uint8Array(bytes)),
    await pdfium.loadDocument(new Uint8Array(bytes)),
  ]
  const pages = [...second.pages()]
  // Some programs ignore text in transparency groups, so all of it must be directly on the page.
  expect(pages.filter(page => ![...page.objects()].some(({ type }) => type === 'text'))).toEqual([])
  const texts = [(await extractText(first)).text.join('\n'), pages.map(page => page.getText()).join('\n')]
  // PDFium keeps the document in WebAssembly memory, which the garbage collector doesn't free.
  // This has to wait until the text of the pages has been read.
  second.destroy()
  // The libraries may end lines differently and leave spaces around them, so both are evened out
  // before lines are compared.
  return texts.map(text => text.split(/\r?\n/).map(line => line.trim()))
}

// Every template is printed with two samples, so a failure names the template and the sample.
it.each(templates.flatMap(({ styleId }) => [[styleId, 785], [styleId, 816]]))('pDF libraries read all facts from template %i (%i)', async (styleId, tmplId) => {
  const picture = 'university/campus1.svg'
  const { resume, basic } = asResume(findSample(tmplId)!, {
    styleId,
    universityTmplBg1: picture,
    universityTmplBg2: picture,
    universityMotto: '自强不息',
    ifShowUniversityMotto: 1,
  })
  const pdf = await services.printer.pdf({ resume, basic: { ...basic, email: 'firstname.lastname2026@postgraduate.example.com' } })
  // Gradients to transparent use this type of shading, which some browsers render in pink.
  expect(pdf.includes('/ShadingType 1')).toBe(false)

  const [{ education = [], practice = [] }] = resume.info
  // Turns a stored month into its printed form, such as 2023-07 into 2023.07. A missing date
  // becomes an empty string, which any line contains, so it can't fail the check.
  const dated = (text = '') => text.replace('-', '.')
  // The phone number gets a hyphen wherever exactly four or eight characters remain: 13800000012
  // has 11 digits, so it is cut after the third and the seventh, giving 138-0000-0012.
  const facts = [
    basic.name,
    basic.phone.replace(/(?=(?:.{4}){1,2}$)/g, '-'),
    'firstname.lastname2026@postgraduate.example.com',
    ...[...education, ...practice].flatMap(({ schoolName, companyName, startTime, endTime }: SectionEntry) => [
      schoolName ?? companyName ?? '',
      dated(startTime),
      dated(endTime),
    ]),
  ]
  const titles = resume.sort.filter(({ isShow }) => isShow).map(row => row.customModuleName)
  for (const lines of await readBy(pdf)) {
    // Comparing the list of missing facts with an empty one makes a failure show which facts were
    // lost.
    expect(facts.filter(fact => !lines.some(line => line.includes(fact)))).toEqual([])
    // Titles must be whole lines, in the order of the resume and without repetition, or the two
    // lists differ.
    expect(lines.filter(line => titles.includes(line))).toEqual(titles)
  }
})

it('pDF libraries find whole lines in an almost empty PDF', async () => {
  const { basic: { name, phone }, info, ...sample } = findSample(785)!
  // Empties the job descriptions too, so hardly any text is left from which a library could infer
  // how lines belong together.
  const practice = info.practice!.map(job => ({ ...job, jobDescription: '' }))
  const printed = asResume({ ...sample, basic: { name, phone }, info: { practice } })
  for (const lines of await readBy(await services.printer.pdf(printed)))
    expect(lines).toContain('138-0000-0012')
})

// `lang` serves as an index here: 0 picks sample 785 and 1 picks sample 816.
it.each(fonts)('pDF libraries find foreign names in one piece in a PDF with the font $name', async ({ id: fontFamily, lang }) => {
  const { resume, basic } = asResume(findSample([785, 816][lang])!, { fontFamily })
  for (const name of ['Nguyễn Thị Hồng Ánh', 'Łukasz Żółć', '古丽·买买提', '𠮷田']) {
    // Puts the name into a sentence as well, so that it is expected in two lines: alone in the
    // first one, and within this description.
    resume.info[0].practice![0].jobDescription = `<p>与${name}一起完成</p>`
    const pdf = await services.printer.pdf({ resume, basic: { ...basic, name } })
    // Latin-1 maps each byte to one character, so the binary file can be searched as text.
    // Splitting gives one part more than there are matches, so at most 13 embedded fonts pass.
    expect(pdf.toString('latin1').split('/FontFile2').length).toBeLessThan(15)
    for (const lines of await readBy(pdf))
      expect([lines[0], lines.filter(line => line.includes(name)).length]).toEqual([name, 2])
  }
})

it('a PDF has tags, an outline and links, and contains rare characters', async () => {
  const { resume, basic } = asResume(findSample(785)!)
  const pdf = await services.printer.pdf({ resume, basic: { ...basic, name: '𠮷䶮', grade: '𠮷 😀', website: 'a.cn' } })
  // `WideBlank` keeps a company and its dates in one line: see `print.css`.
  for (const font of ['NotoSansRare', 'NotoEmoji', 'WideBlank'])
    expect(pdf.includes(font), font).toBe(true)
  // With many embedded fonts, PDF readers would split the text into single characters.
  expect(pdf.toString('latin1').split('/FontFile2').length).toBeLessThan(9)
  for (const lines of await readBy(pdf))
    expect(lines[0]).toBe('𠮷䶮')

  const document = await getDocumentProxy(new Uint8Array(pdf))
  expect(await document.getMarkInfo()).toMatchObject({ Marked: true })
  expect((await document.getMetadata()).info).toMatchObject({ Language: 'zh-CN' })
  // The name is the root of the outline and the sections are its children. An empty object matches
  // any section, but the list must still have exactly five.
  expect((await document.getOutline())[0]).toMatchObject({ title: '𠮷䶮', items: [{ title: '教育经历' }, { title: '实习经历' }, {}, {}, {}] })
  const links = await (await document.getPage(1)).getAnnotations()
  // The website was entered as `a.cn`; the link needs the scheme, or a reader couldn't open it.
  expect(links.map(({ url }) => url)).toEqual(['tel:13800000012', 'mailto:songjiayi@example.com', 'https://a.cn/'])
})

it('a long resume has several pages, and no entry is split between them', async () => {
  const sample = findSample(780)!
  // Repeats one job twelve times under numbered company names, which makes the entries countable
  // and the resume longer than a page.
  const practice = Array.from({ length: 12 }, (_, index) => ({ ...sample.info.practice![0], companyName: `第${index}家公司` }))
  const { pages } = await read(await services.printer.pdf(asResume({ ...sample, info: { ...sample.info, practice } })))
  expect(pages.length).toBeGreaterThan(1)
  // Searches page by page for a company name followed by the end of its description, with no other
  // company between them. An entry split by a page break matches on neither page, so the count
  // would fall below 12.
  expect(pages.flatMap(page => page.match(/第\d+家公司(?:(?!家公司).)*?提交代码/g) ?? [])).toHaveLength(12)
})

it('a school whose name just fits into its line isn\'t followed by an empty line', async () => {
  const { resume, basic } = asResume(findSample(785)!, { styleId: 7, fontSize: 15, pageMargins: 20, dateAlignType: 0 })
  const heights = []
  // The changes add up, as they are assigned to the same entry: the third picture has the longer
  // school name, but neither dates nor a city.
  for (const changes of [{ schoolName: '中国地质大学' }, { schoolName: '中国地质大学（武汉）' }, { startTime: '', endTime: '', city: '' }]) {
    Object.assign(resume.info[0].education![0], changes)
    // In a PNG file the width is stored at byte 16 and the height at byte 20, both as big-endian
    // 32-bit numbers.
    heights.push((await services.printer.picture({ resume, basic })).readUInt32BE(20))
  }
  expect(heights[1]).toBe(heights[0])
  // A resume entry without dates and a city takes less space.
  expect(heights[2]).toBeLessThan(heights[0])
})

it('the picture contains the whole resume, and can be imported again', async () => {
  const { url } = await call(`ignore/toPdf/app/resumeImgReviewDown/v3?resumeId=${id}`, owner)
  const png = Buffer.from(await file(url))
  // Bytes 1 to 3 of a PNG file spell its name. The picture is 1588 pixels wide, twice the 794 of
  // the layout.
  expect([png.toString('latin1', 1, 4), png.readUInt32BE(16)]).toEqual(['PNG', 794 * 2])
  const readIn = (bytes: Buffer) => call(`app/parsingCv?cvUrl=${services.files.save(bytes, '旧简历.png', owner).url}`, owner)
  // The first 99 bytes begin like a PNG file but hold no complete picture, so the import must
  // answer with a message instead of failing.
  expect((await readIn(png.subarray(0, 99))).msg).toContain('没有认出文字')
  const again = await readIn(png)
  expect(again.msg).toBe('success')
  const { practice } = services.resumes.whole(services.resumes.records.get(again.id)!).info[0]
  expect(services.resumes.basic(again.id)).toMatchObject({ name: '赵启航', email: 'zhaoqihang@example.com' })
  expect(practice).toMatchObject([{ companyName: '箱行科技', startTime: '2023-07' }, { companyName: '某第三方支付公司' }])
  // These companies aren't in any table: only the space shows where their names end. The OCR model doesn't know
  // the character 飏.
  const lines = ['工作经历', '2022.07-2024.08　蓝湾咖啡　店长', '2021.03-2022.06　海飏广告　文员']
    .map((line, at) => `<text x="20" y="${40 + 40 * at}" font-size="16">${line}</text>`)
  // Draws the three lines at heights 40, 80 and 120, so that the import has to recognize them from
  // pixels alone.
  const drawn = await services.printer.drawing(`<svg width="794" height="200">${lines.join('')}</svg>`, '')
  services.users.records.update(owner.id, { importNum: 1 })
  const { info } = services.resumes.whole(services.resumes.records.get((await readIn(drawn)).id)!)
  expect(info[0].practice).toMatchObject([{ companyName: '蓝湾咖啡', jobName: '店长' }, { companyName: '海广告', jobName: '文员' }])
})

it('only lifetime members get Word files, which contain headings, lists and emphasis', async () => {
  const start = (user: User) => call(`ignore/toPdf/resumeToWord/v2/${id}`, user)
  expect(await start(owner)).toMatchObject({ code: 403 })

  services.users.records.update(owner.id, { ifLifeMember: 1 })
  async function word() {
    const { response: { result: { token } } } = await start(owner)
    // The token belongs to the user who started the export: another user who asks with it is told
    // that it failed.
    const poll = async (user = owner) => (await call(`ignore/toPdf/downWordResume/${token}`, user)).response.result
    expect(await poll(services.users.create({}))).toEqual({ status: 'Failed' })
    // The expectation throws while the file is still being made, and `waitFor` then asks again.
    // Once the status is right, the remaining fields are returned.
    const { fileurl, name } = await vi.waitFor(async () => {
      const { status, ...made } = await poll()
      expect(status).toBe('Done')
      return made
    })
    expect(name).toBe('赵启航_后端.docx')
    // Asking again returns the same file, because the response may have been lost.
    expect(await poll()).toMatchObject({ status: 'Done', fileurl })
    const { value } = await convertToHtml({ buffer: Buffer.from(await file(fileurl)) })
    // Mammoth embeds pictures as long data URIs, so a short placeholder keeps the patterns below
    // readable.
    return value.replace(/<img[^>]+>/g, '[picture]')
  }
  expect(await word()).toMatch(/<p>赵启航<\/p>.*138-0000-0017.*<h1>专业技能<\/h1><ul><li><strong>语言与框架.*<h2><strong>箱行科技<\/strong>.*2023\.07-至今<\/h2><p>仓储平台组.*?<\/p><ul><li>/)

  services.resumes.records.update(id, { styleId: 110, schoolId: 1, schoolBadge: 'badge/1.svg', universityMotto: '自强不息', ifShowUniversityMotto: 1 })
  // This template puts two pictures before the name, and the motto ahead of the first heading.
  expect(await word()).toMatch(/^<p>(?:\[picture\]){2}<\/p><p>赵启航\s.*<p>自强不息<\/p><h1>/)

  // Rejects a single call, so the next export runs without a page layout. The file must still be
  // made, with name, contacts, motto and sections, but it begins without the pictures.
  vi.spyOn(services.printer, 'pageLayout').mockRejectedValueOnce('no browser here')
  expect(await word()).toMatch(/^<p>赵启航<\/p>.*138-0000-0017.*自强不息<\/p><h1>.*箱行科技/)

  services.resumes.records.update(id, { styleId: 5 })
  expect((await start(owner)).msg).toBe('此模板暂不支持下载Word格式,请切换其他模板！')
})

it('users without a membership download at most five files a day from the menu, and any number from the pages', async () => {
  const pdf = (from: string) => call(`app/ignore/toPdf/resumeToPdfApp/V3/${id}?from=${from}`, owner)
  // Records how many downloads are stored while the PDF is being printed, then lets the printing
  // fail. The count must be 0 at that moment, so that an export which never finishes doesn't use
  // up the daily limit.
  let countDuringExport: number | undefined
  vi.spyOn(services.printer, 'pdf').mockImplementationOnce(async () => {
    countDuringExport = services.store.records('download').count({ userId: owner.id })
    throw new Error('the server is stopped')
  })
  await pdf('sheet')
  expect(countDuringExport).toBe(0)
  // All five succeed although one attempt failed before them, which shows that the failure wasn't
  // counted.
  for (let count = 0; count < 5; count++)
    expect((await pdf('sheet')).code).toBe(0)
  expect(await pdf('sheet')).toMatchObject({ code: 403, msg: '非会员用户每日仅限下载5份简历!' })
  expect(await call('app/checkCvDownNum', owner)).toMatchObject({ ifDown: false })
  // The limit for the menu is already reached here, yet a download from a page still goes through.
  expect((await pdf('page')).code).toBe(0)
  today = '2026-03-02'
  expect(await call('app/checkCvDownNum', owner)).toMatchObject({ ifDown: true })
})

it('a user can email their own resume, but not that of another user', async () => {
  const { cvName } = await call(`app/ignore/toPdf/resumeToPdfTemp/V3/${id}`, owner)
  const attachmentList = [{ url: `temp_cv_pdf/${cvName}`, name: '赵启航/后端', suffix: 'pdf' }]
  const send = (user: User, receivedBy: string) => call('app/email/sendemail/sendCvToEmail', user, { receivedBy, emailTitle: '后端/三年', attachmentList })
  expect((await send(owner, 'hr@')).msg).toBe('请输入正确的邮箱地址')
  // The attachment exists, but belongs to the owner, so another user gets the same answer as for a
  // missing file.
  expect((await send(services.users.create({}), 'hr@example.com')).msg).toBe('附件不存在，请重新添加')
  expect((await send(owner, 'hr-team@example.company')).code).toBe(0)
  const { subject, attachments: [attached] } = services.outbox.lastTo('hr-team@example.company')!
  // The subject keeps its slash, while in the file name it becomes an underscore and the suffix is
  // appended.
  expect([subject, attached.name]).toEqual(['后端/三年', '赵启航_后端.pdf'])
  expect((await read(await file(attached.url))).pages[0]).toContain('箱行科技')
})
