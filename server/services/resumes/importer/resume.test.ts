// @vitest-environment node
import { Document, Header, HeadingLevel, Packer, Paragraph, Table, TableCell, TableRow, Textbox, TextRun } from 'docx'
import JSZip from 'jszip'
import { expect, it } from 'vitest'
import { readResume } from './resume'
import { pdfOf } from './samples/pdf'
import { topicOf } from './words/headings'

/**
 * Packer builds the Word file in memory and asynchronously, so a caller has to await the bytes.
 * There is a single section, and its children keep the order of the arguments, which matters
 * because the cases below depend on what stands above what.
 */
const document = async (...children: (Paragraph | Table)[]) =>
  Packer.toBuffer(new Document({ sections: [{ children }] }))
/**
 * A line break within a cell's text makes a new paragraph, not a break within one: '工\n作\n经\n历'
 * becomes four paragraphs of one character each, as in a narrow cell. An empty text still gives a
 * cell with one empty paragraph, because ''.split('\n') is ['']. Rows may differ in their number
 * of cells, and a row with a single text has a single cell without any span.
 */
const rows = (...texts: string[][]) => new Table({
  rows: texts.map(cells => new TableRow({
    children: cells.map(cell => new TableCell({ children: cell.split('\n').map(text => new Paragraph(text)) })),
  })),
})

// Three ways of parting facts meet here: bars between the contacts, tabs within the entries and
// real list items below the job. The index of the map is also the list level, so the first point
// is on level 0 and the second on level 1, which has to come back as the class ql-indent-1.
it('reads a Word document with tabs and lists', async () => {
  const bytes = await document(
    ...[
      '王小明',
      '电话：138-0013-8000 | 邮箱：xiaoming.wang@qq.com | 求职意向：产品经理',
      '教育背景',
      '2018.09 - 2022.06\t复旦大学\t计算机科学与技术\t本科',
      '实习经历',
      '2021.07 - 2021.12\t深圳市腾飞计算机系统有限公司\t产品经理实习生',
    ].map(text => new Paragraph(text)),
    ...['搜索页改版，点击率提升12%', '拆分指标'].map((text, level) => new Paragraph({ text, bullet: { level } })),
    new Paragraph({ children: [new TextRun({ text: '只给自己看', vanish: true })] }),
  )
  // The description is compared as a whole string, so the run marked with vanish must not be added
  // to the last job. The phone loses its hyphens, as withPhones in phones.ts does it: the groups
  // 138, 0013 and 8000 of the mobile pattern are joined to 13800138000. toMatchObject ignores
  // further keys of an object, but an array must have exactly the expected number of entries.
  expect(await readResume(bytes, '我的简历.docx')).toMatchObject({
    lang: 0,
    basic: { name: '王小明', phone: '13800138000', email: 'xiaoming.wang@qq.com', expectJob: '产品经理' },
    info: {
      education: [{ schoolName: '复旦大学', specialtyName: '计算机科学与技术', educationBackground: 4, startTime: '2018-09', endTime: '2022-06' }],
      practice: [{ companyName: '深圳市腾飞计算机系统有限公司', jobName: '产品经理实习生', jobDescription: '<ul><li>搜索页改版，点击率提升12%</li><li class="ql-indent-1">拆分指标</li></ul>' }],
    },
  })
})

// Two known titles show how titles look in this document: bold and with size 32, which docx counts
// in half points, so 16 pt. The third has the same look but a wording of its own, 我的足迹. Without
// the comparison of formats it would be one more line below the last job.
it('recognizes an unknown title in a Word document by its format', async () => {
  const title = (text: string) => new Paragraph({ children: [new TextRun({ text, bold: true, size: 32 })] })
  const bytes = await document(
    new Paragraph('王小明 13800138000'),
    title('教育背景'),
    new Paragraph('2018.09 - 2022.06\t复旦大学\t计算机科学与技术\t本科'),
    title('工作经历'),
    new Paragraph('2022.07 - 2024.12\t麦田公司\t会计'),
    new Paragraph('负责报税'),
    title('我的足迹'),
    new Paragraph('走过二十个城市'),
  )
  // Only the job is compared, so the case leaves open where the text below the unknown title goes.
  // What it requires is that the job stays a single entry and that its description doesn't take in
  // the title.
  const { info } = await readResume(bytes, 'a.docx')
  expect(info.practice).toMatchObject([{ companyName: '麦田公司', jobDescription: expect.not.stringContaining('足迹') }])
})

// In the first two rows labels and values alternate, so one row gives two facts. A row with one
// cell is a title for the rows below it. The cell beside the period holds the employer and the job
// in its first paragraph and the work in the second.
it('reads a form made of a table', async () => {
  const bytes = await document(rows(
    ['姓名', '李晓华', '性别', '女'],
    ['出生年月', '1999年5月', '联系电话', '15927001234'],
    ['工作经历'],
    ['2021年7月至今', '立信会计师事务所 审计员\n1、参与12家企业年报审计'],
    ['荣誉证书'],
    ['2021年3月 初级会计职称\n2019年12月 大学英语六级'],
  ))
  // The dates come out in one format, whatever they looked like: 1999年5月 becomes 1999-05, with a
  // zero before the month, and 至今 sets ifNow to 1. The mark 1、 is replaced by a list item. The
  // last cell has two paragraphs, and each of them must become a certificate with its own month.
  expect(await readResume(bytes, 'a.docx')).toMatchObject({
    basic: { name: '李晓华', gender: 2, birthday: '1999-05', phone: '15927001234' },
    info: {
      practice: [{ companyName: '立信会计师事务所', jobName: '审计员', startTime: '2021-07', ifNow: 1, jobDescription: '<ul><li>参与12家企业年报审计</li></ul>' }],
      cert: [{ cert: '初级会计职称', gmtGet: '2021-03' }, { cert: '大学英语六级', gmtGet: '2019-12' }],
    },
  })
})

// Here a title is in the first cell and its section in the cell beside it. The title of the jobs
// is written from top to bottom, one character in each paragraph, and some labels are spread with
// blanks, both plain and ideographic ones. The row for projects holds the title and the names of
// the columns at once, so the next row, with an empty first cell, is the actual entry.
it('reads a form with sections beside their titles', async () => {
  const bytes = await document(new Paragraph('个 人 简 历'), rows(
    ['姓 名', '赵敏', '性　　别', '女'],
    ['毕业院校', '南京财经大学', '专 业', '会计学'],
    ['学 历', '本科', '毕业时间', '2024年6月'],
    ['工\n作\n经\n历', '2024年7月—2025年12月 南京苏果超市有限公司 财务部 会计\n负责日常账务处理，每月审核凭证600余张；\n2023年7月至2023年9月 立信会计师事务所 审计实习生\n参与3家企业的货币资金审计。'],
    ['项目经历', '起止时间', '名称', '职务'],
    ['', '2025.03-2025.05', '费用报销改造', '负责人'],
    ['自我评价', '细心踏实，有责任心。'],
  ))
  // One cell holds two jobs, and a new period begins the second. The school is put together from
  // three labels in two rows, and its graduation date becomes an endTime. In the project, the
  // order of the column names decides: the third cell is below 名称 and gives projectName, the
  // fourth is below 职务 and gives roleInProject.
  expect(await readResume(bytes, '表格简历.docx')).toMatchObject({
    basic: { name: '赵敏', gender: 2 },
    info: {
      education: [{ schoolName: '南京财经大学', specialtyName: '会计学', educationBackground: 4, endTime: '2024-06' }],
      practice: [{ companyName: '南京苏果超市有限公司', bumenName: '财务部', jobName: '会计', startTime: '2024-07' }, { companyName: '立信会计师事务所', jobName: '审计实习生' }],
      project: [{ projectName: '费用报销改造', roleInProject: '负责人', endTime: '2025-05' }],
      personal: [{ description: '<p>细心踏实，有责任心。</p>' }],
    },
  })
})

// There are five tables, and the same label means different things in them: 时间 beside a school is
// its end, while 时间 beside a company is the period of a job. The title 工作经历 is written once, above
// the first job only, so the second job's table must still count as work. The last table has a
// numbered title in a cell, with the whole entry beside it.
it('reads a separate table for each job', async () => {
  const bytes = await document(
    rows(['姓名', '李华', '联系电话', '13900000000'], ['毕业院校', '江南大学', '时间', '2015.7']),
    new Paragraph('工作经历'),
    rows(['公司名称', '麦田物流有限公司', '时间', '2018.03-2022.05'], ['职位', '调度员', '部门', '运营部'], ['工作内容', '1、排班\n2、对账']),
    rows(['公司名称', '永辉超市', '时间', '2015.07-2018.02'], ['职位', '理货员', '部门', '生鲜部'], ['工作内容', '盘点']),
    rows(['工作经历三', '2013.09-2015.06 步步高超市 收银员'], ['工作内容', '收银']),
  )
  // The three jobs must come in the order of their tables, each with its own description. A label
  // such as 工作内容 isn't part of that description: the text 1、排班 and 2、对账 becomes a list, while the
  // single word below the last job becomes a plain paragraph.
  expect((await readResume(bytes, 'a.docx')).info).toMatchObject({
    education: [{ schoolName: '江南大学', endTime: '2015-07' }],
    practice: [
      { companyName: '麦田物流有限公司', jobName: '调度员', startTime: '2018-03', jobDescription: '<ul><li>排班</li><li>对账</li></ul>' },
      { companyName: '永辉超市', jobName: '理货员', startTime: '2015-07', endTime: '2018-02' },
      { companyName: '步步高超市', jobName: '收银员', startTime: '2013-09', jobDescription: '<p>收银</p>' },
    ],
  })
})

// The same table is read twice, once drawn in a PDF and once as a table in Word, and both must
// give the same result. 技术栈 and 项目业绩 resemble titles of sections, but here they stand in the label
// column of a project. 自我评价, in the same column, does begin a section.
it('the labels 技术栈 and 项目业绩 in the table of a project begin no section, even on the next page', async () => {
  // The fourth row has two lines in its right cell, so the list in the description depends on
  // keeping the lines of a cell apart. The last row shows where the project has to end.
  const table = [['项目名称', '仓库搬迁'], ['项目时间', '2021.03-2021.06'], ['技术栈', 'Vue'], ['本人职责', '1、排期\n2、盘点'], ['项目业绩', '三天搬完'], ['自我评价', '踏实']]
  // Each row draws its own frame: upright lines at x 50, 120 and 500 and level lines at its top
  // and 40 below. The label is 14 below the top, and further lines of the text follow 20 lower.
  // With a top of 740 the frame reaches down to 700 and the two lines of a text are at 726 and
  // 706, so both stay inside.
  const drawn = ([label, text]: string[], top: number) => [
    ...[50, 120, 500].map(x => `box ${x} ${top - 40} ${x + 1} ${top}`),
    ...[top, top - 40].map(y => `box 50 ${y} 500 ${y + 1}`),
    `0 10 60 ${top - 14} 40 ${label}`,
    ...text.split('\n').map((line, index) => `0 10 130 ${top - 14 - index * 20} ${line.length * 10} ${line}`),
  ]
  // The rows have their tops at 740, 700, 660 and 620 on the first page. Before the row with index
  // 4, 项目业绩, a new page begins, and that row is drawn at 580. The second page therefore starts in
  // the middle of the table without repeating the title or the name of the project.
  const pdf = pdfOf([
    ...['page 595 842', '0 10 60 780 20 李华', '0 10 60 760 40 项目经验'],
    ...table.flatMap((row, index) => [...index === 4 ? ['page 595 842'] : [], ...drawn(row, 740 - index * 40)]),
  ].join('\n'))
  const word = await document(new Paragraph('李华'), new Paragraph('项目经验'), rows(...table))
  // The texts keep their labels in the description, so nothing of an unknown label gets lost: a
  // short value stays beside its label, and a list goes below it. The period is the exception,
  // since it has a field of its own and must not be repeated there.
  for (const info of [(await readResume(pdf, 'a.pdf')).info, (await readResume(word, 'a.docx')).info]) {
    expect(info).toMatchObject({
      project: [{ projectName: '仓库搬迁', startTime: '2021-03', projectDescription: '<p>技术栈：Vue</p><p>本人职责：</p><ul><li>排期</li><li>盘点</li></ul><p>项目业绩：三天搬完</p>' }],
      personal: [{ description: '<p>踏实</p>' }],
    })
  }
})

// Labels are broken into two paragraphs here, such as 学历 and 学位 or 毕业院校 and 及专业, and have to be
// read as one label. 时间 occurs twice with different meanings. The cell beside 简历 mixes a school
// and a job, which only their texts tell apart.
it('reads an official form whose narrow cells break the labels', async () => {
  const bytes = await document(
    new Paragraph('身份证号：420101199001010011      联系电话：13900000000'),
    new Paragraph('报考单位：市图书馆      报考岗位：馆员'),
    rows(
      ['姓名', '李华', '出生年月\n（  岁）', '1990.01'],
      ['学历\n学位', '本科', '毕业院校\n及专业', '江南大学 历史学'],
      ['时间', '2026年3月', '政治\n面貌', '群众'],
      ['时间', '周末'],
      ['简\n历', '2008.09-2012.06 江南大学历史学专业学习\n2012.07-至今 麦田公司 编辑'],
      ['奖惩\n情况', '优秀员工'],
    ),
  )
  // The end of the school is 2012-06 from the entry in the life story, not the 2026年3月 that stands
  // in the row of another 时间. The value 周末 is no date, so it's kept with its label as a text about
  // the person. Since personal has exactly one entry here, the first 时间 must not turn up as a
  // second one.
  expect(await readResume(bytes, 'a.docx')).toMatchObject({
    basic: { name: '李华', phone: '13900000000', birthday: '1990-01', politicalStatus: '4', expectJob: '馆员' },
    info: {
      education: [{ schoolName: '江南大学', specialtyName: '历史学', educationBackground: 4, endTime: '2012-06' }],
      practice: [{ companyName: '麦田公司', jobName: '编辑' }],
      cert: [{ cert: '优秀员工' }],
      personal: [{ description: '<p>时间：周末</p>' }],
    },
  })
})

// A title can stand beside its section, and a subtitle beside its list. Best results isn't a
// section, so it belongs to the job above and has to precede the points. In the last row the cell
// with the period also names the project and the role, while the list is beside it.
it('a title beside a list in a table goes above the list', async () => {
  const bytes = await document(new Paragraph('Jane Doe'), new Paragraph('jane@example.com'), rows(
    ['Work Experience', '2016 - 2018 Mercy Hospital, Nurse'],
    ['Best results', '• Trained eight nurses\n• Cut waiting time'],
    ['Projects', ''],
    ['2018.03-2018.09 校史馆 组长', '• 采访20人\n• 写展板'],
  ))
  // The order within the description matters: the subtitle as a paragraph first, then the list. In
  // sort, arrayContaining asks only for one entry with the heading as the document writes it, Work
  // Experience, and leaves the order and the other entries open.
  expect(await readResume(bytes, 'a.docx')).toMatchObject({
    info: {
      practice: [{ jobDescription: '<p>Best results</p><ul><li>Trained eight nurses</li><li>Cut waiting time</li></ul>' }],
      project: [{ projectName: '校史馆', roleInProject: '组长' }],
    },
    sort: expect.arrayContaining([expect.objectContaining({ customModuleName: 'Work Experience' })]),
  })
})

// The form mixes facts about the applicant with facts about others. The label 联系电话 occurs twice,
// and the second one follows the emergency contact. The rows below 以下由公司填写 are filled in by the
// employer, and the first line of the work history is a school, not a job.
it('reads personal details from any row of a form, and leaves out what only concerns employers', async () => {
  const bytes = await document(new Paragraph('职工履历表'), rows(
    ['姓名', '邓国平', '婚姻状况', '☑已婚 □未婚', '照\n片'],
    ['毕业学校及专业', '荆门市工业学校  机电设备维修', '职称', '助理工程师'],
    ['资格证书', '高级钳工证'],
    ['联系电话', '13986950417', '身份证号', '420881198205140031'],
    ['紧急联系人', '李红', '联系电话', '13986950418'],
    ['工 作 简 历'],
    ['起止年月', '工作单位及部门', '职务/工种', '离职原因'],
    ['1998.09-2001.07', '荆门市工业学校', '学生', '毕业'],
    ['2001.08-2010.03', '湖北荆源化工有限公司 机修车间', '钳工', '调动'],
    ['家庭主要成员', '妻子  李红  超市员工\n女儿  邓雨欣  学生'],
    ['家庭住址', '荆门市东宝区泉口路7栋302'],
    ['自我评价', '认真负责。'],
    ['以下由公司填写'],
    ['录用意见', '同意'],
  ), new Paragraph('填表日期：2022年3月'))
  // toEqual allows no section besides these four, so the relatives, the reason for leaving, the
  // employer's remarks and the date of the form must not appear anywhere in info. The row with 学生
  // gives the school its start, 1998-09, and no job. The address is reduced to its city, and the
  // ticked box alone decides the marriage.
  const { basic, info } = await readResume(bytes, 'a.docx')
  expect(basic).toMatchObject({ name: '邓国平', phone: '13986950417', marriage: '2', nowCityName: '荆门' })
  expect(info).toEqual({
    education: [expect.objectContaining({ schoolName: '荆门市工业学校', specialtyName: '机电设备维修', startTime: '1998-09' })],
    practice: [expect.objectContaining({ companyName: '湖北荆源化工有限公司', bumenName: '机修车间', jobName: '钳工', jobDescription: '' })],
    cert: [expect.objectContaining({ cert: '高级钳工证' }), expect.objectContaining({ cert: '助理工程师' })],
    personal: [{ description: '<p>认真负责。</p>' }],
  })
})

// The employer and its place are above the line with the job, the department and the dates. So the
// entry begins one line before its period, and the line with the second employer must not end up
// in the description of the first job.
it('reads an English text with titles above the dates', async () => {
  const text = 'Emily Zhang\nemily@bu.edu\nWORK EXPERIENCE\nWayfair LLC   Boston, MA\nData Analyst Intern, Supply Chain Team   Jun. 2022 - Aug. 2022\n- Cut <b>excess</b> stock by 14%\nDeloitte   Shanghai, China\nAudit Intern   Jan. 2021 - Mar. 2021\n- Tested 400 transactions'
  const { lang, basic, info } = await readResume(Buffer.from(text), 'a.txt')
  // The English text gives lang 1, whereas the Chinese document in the first case gives 0. The
  // tags in the description are written by the applicant, so they are escaped and come out as
  // &lt;b&gt;, while the list tags around them are markup of the result.
  expect([lang, basic.name]).toEqual([1, 'Emily Zhang'])
  expect(info.practice).toMatchObject([
    {
      companyName: 'Wayfair LLC',
      jobName: 'Data Analyst Intern',
      bumenName: 'Supply Chain Team',
      city: 'Boston, MA',
      endTime: '2022-08',
      jobDescription: '<ul><li>Cut &lt;b&gt;excess&lt;/b&gt; stock by 14%</li></ul>',
    },
    { companyName: 'Deloitte', startTime: '2021-01' },
  ])
  // Without a table, tabs can still put the title to the left of its section. Employment and
  // Certifications each share their line with the first fact below them. The line Data Analyst has
  // no tab and must go on with the job above it.
  const beside = 'Emily Zhang\nemily@bu.edu\nEmployment\tWayfair LLC\t2022 - 2024\nData Analyst\nCertifications\tCPA'
  expect((await readResume(Buffer.from(beside), 'a.txt')).info).toMatchObject({
    practice: [{ companyName: 'Wayfair LLC', jobName: 'Data Analyst' }],
    cert: [{ cert: 'CPA' }],
  })
})

// The text has what such programs add: a fence around the whole, rules between the sections,
// pictographs in titles, links and bold dates. None of it may remain in a field, and yet signs
// that only look like Markdown have to stay.
it('reads Markdown from writing assistants', async () => {
  const text = '```markdown\n# 李华\n\n**求职意向：** 产品经理\n📞 138-1234-5678 | [lihua@qq.com](mailto:lihua@qq.com) | 微信：li\\_hua\n\n---\n\n## 🎓 教育背景\n### **北京大学** | 计算机科学与技术 | 本科\n*2019.09 - 2023.06*\n\n## 💼 工作经历\n### [字节跳动科技有限公司](https://a.cn) — 产品经理\n**2023.07 - 至今** | 北京\n- 负责**搜索**，`DAU` 提升 20%，适配1920*1080、750*1334，[works](https://a.cn/works)\n  - ![海报](https://a.cn/1.png)，日志 D:\\app\\.logs\n\n---\n\n## 开源贡献\n维护两个项目\n```'
  // The stars in 1920*1080、750*1334 aren't emphasis and stay, while those around 搜索 disappear. The
  // backslash in li\_hua is an escape and goes, but the one before .logs belongs to a path. A link
  // in the description keeps its address behind the text, whereas the employer's name comes
  // without it. The nested point, indented by two blanks, gets the class ql-indent-1. The unknown
  // title is kept in sort, although its text goes to personal.
  expect(await readResume(Buffer.from(text), 'a.txt')).toMatchObject({
    basic: { name: '李华', phone: '13812345678', email: 'lihua@qq.com', wechat: 'li_hua', expectJob: '产品经理' },
    info: {
      education: [{ schoolName: '北京大学', specialtyName: '计算机科学与技术', startTime: '2019-09', honor: '' }],
      practice: [
        {
          companyName: '字节跳动科技有限公司',
          jobName: '产品经理',
          ifNow: 1,
          city: '北京',
          jobDescription: '<ul><li>负责搜索，DAU 提升 20%，适配1920*1080、750*1334，works https://a.cn/works</li><li class="ql-indent-1">!海报 https://a.cn/1.png，日志 D:\\app\\.logs</li></ul>',
        },
      ],
      personal: [{ description: '<p>维护两个项目</p>' }],
    },
    // The hidden section for projects follows the work, and isn't at the end.
    sort: [
      { customModuleName: '教育背景' },
      { customModuleName: '工作经历' },
      { resumeModule: 'project', delFlag: 0 },
      ...Array.from({ length: 7 }, () => ({})),
      { customModuleName: '开源贡献' },
    ],
  })
})

// Each row holds the text of a resume without name and phone, and the jobs expected from it. The
// number of jobs is part of the test: a year within a description, such as 2015年 升任高级经理, would
// fail its row if it began a job. An expected empty string means that the field has to be there
// and empty, so a text that can't be assigned must not be put into it by guessing.
it.each([
  // Markdown in which each entry is a list item, and a table.
  ['## 工作经历\n- **2020 年 7 月 — 2022 年 6 月**｜成都天府软件有限公司｜测试工程师\n  - 编写用例\n- **2022年7月 – 至今**｜锦江数据科技｜测试主管', [
    { companyName: '成都天府软件有限公司', jobName: '测试工程师', startTime: '2020-07', endTime: '2022-06' },
    { companyName: '锦江数据科技', jobName: '测试主管', startTime: '2022-07', ifNow: 1 },
  ]],
  ['## 工作经历\n| 时间 | 公司 | 职位 |\n|---|---|---|\n| 2022年3月 – 至今 | **麦田出行科技有限公司** | 产品经理 |', [{ companyName: '麦田出行科技有限公司', jobName: '产品经理', startTime: '2022-03' }]],
  // The last list item above a heading stays in its entry.
  ['## 工作经历\n### 云栈信息技术有限公司\n开发工程师 2020年7月 - 2023年4月\n- 重写接口\n- 缩短部署\n### 星图数据有限公司（2023年5月至今）\n架构师', [
    { companyName: '云栈信息技术有限公司', jobDescription: '<ul><li>重写接口</li><li>缩短部署</li></ul>' },
    { companyName: '星图数据有限公司', jobName: '架构师', ifNow: 1 },
  ]],
  [
    '工作经历\n公司名称：海西重工\n职位：焊接班长\n时间：2021年9月-至今\n1、管理8人',
    [
      {
        companyName: '海西重工',
        jobName: '焊接班长',
        startTime: '2021-09',
        jobDescription: '<ul><li>管理8人</li></ul>',
      },
    ],
  ],
  ['工作经历\n2015.09－2019.06 东莞永丰五金厂 车间主任\n管排班\n2 0 1 9 . 0 7 - 2 0 2 3 . 0 5   佛山华美制衣厂   主管', [
    { companyName: '东莞永丰五金厂', jobName: '车间主任', startTime: '2015-09', endTime: '2019-06', jobDescription: '<p>管排班</p>' },
    { companyName: '佛山华美制衣厂', jobName: '主管', startTime: '2019-07', endTime: '2023-05' },
  ]],
  // The description of a job isn't an employer, but a company in the line below is.
  ['工作经历\n手机维修员 2018年3月-2023年5月\n换屏换电池\n产品经理 2016年3月-2018年2月\n字节跳动\nResearcher 2012.09-2015.08\nRan the cryostat', [
    { companyName: '', jobName: '手机维修员', jobDescription: '<p>换屏换电池</p>' },
    { companyName: '字节跳动', jobName: '产品经理' },
    { companyName: '', jobDescription: '<p>Ran the cryostat</p>' },
  ]],
  ['工作经历\n2019-至今 社区护士\n为社区老人上门换药、测量血压\n2012-2019 培训师\n为明教育集团', [
    { companyName: '', jobName: '社区护士', jobDescription: '<p>为社区老人上门换药、测量血压</p>' },
    { companyName: '为明教育集团', jobName: '培训师' },
  ]],
  ['工作经历\n2015.07-2020.01 川北医院 呼吸内科主任医师\n2012.07-2015.06 南充市中心医院护士\n夜班管32张床位\n2011.07-2011.08 暑假在超市做过收银员\n2010.03-2011.06 在青岛养殖场 饲养员', [
    { companyName: '川北医院', jobName: '呼吸内科主任医师' },
    { companyName: '南充市中心医院', jobName: '护士', jobDescription: '<p>夜班管32张床位</p>' },
    { companyName: '超市', jobName: '收银员' },
    { jobName: '饲养员' },
  ]],
  // Websites put the dates below each title.
  ['工作经历\n麦田公司\n2021/09 - 2022/06\n会计\n记账\n教育经历\n2016/09 - 2020/06\n安徽财经大学', [
    { companyName: '麦田公司', jobName: '会计', jobDescription: '<p>记账</p>' },
  ]],
  ['工作经历\n2012/07 -- 2018/04\n南通纺织公司（5年9个月）\n人事专员 | 4001-6000元/月\n纺织 | 企业性质：国企\n工作描述：\n办社保\n————————\n证书\n驾驶证（2015年） 护士证（2016年，有效期至2026年）', [
    { companyName: '南通纺织公司', jobName: '人事专员', jobDescription: '<p>办社保</p>' },
  ]],
  // Several positions at one employer.
  ['工作经历\n海尔集团（2012.07-至今）\n采购经理（2018.03-至今）\n- 管五个人\n采购专员（2012.07-2018.02）\n2011.07-2012.06 衡南县委组织部干部一科 科员', [
    { companyName: '海尔集团', jobName: '采购经理', startTime: '2018-03' },
    { companyName: '海尔集团', jobName: '采购专员' },
    { companyName: '衡南县委组织部干部一科', jobName: '科员' },
  ]],
  ['工作经历\n2015.07-2018.03 永辉超市\n2016.01-2017.06 兼职家教', [
    { companyName: '永辉超市', startTime: '2015-07' },
    { companyName: '', jobName: '兼职家教' },
  ]],
  ['工作经历\n2021.03-至今 麦田公司 法务\n知识产权\n申请商标42件\n2018.07-2021.02 河畔律所 助理', [
    { companyName: '麦田公司', jobDescription: '<p>知识产权</p><p>申请商标42件</p>' },
    { companyName: '河畔律所' },
  ]],
  // Pay, documents and numbers can be part of the work.
  ['工作经历\n2019.03-2022.05 麦田公司 人事\n薪酬：120人的月度核算\n核发工作证、居住证\n薪资 1200 人调整\n考勤 150 2024 2025\n98.5 96.0 99.5\n按 _id 合并', [
    { jobDescription: '<p>薪酬：120人的月度核算</p><p>核发工作证、居住证</p><p>薪资 1200 人调整</p><p>考勤 150 2024 2025</p><p>98.5 96.0 99.5</p><p>按 _id 合并</p>' },
  ]],
  ['Education\nLeeds College 2012 - 2014\nKitchen Experience\nThe Crown 2018 - 2020\nChef\nBrand experience\nFed 300 a day', [
    { companyName: 'The Crown', jobName: 'Chef', jobDescription: '<p>Brand experience</p><p>Fed 300 a day</p>' },
  ]],
  ['1.2004-2009 富士康 质检\n2.2009-2012 永辉超市 店员\n3.2012-现在 河畔餐厅 领班', [
    { companyName: '富士康', startTime: '2004' },
    { companyName: '永辉超市', startTime: '2009' },
    { companyName: '河畔餐厅', startTime: '2012', ifNow: 1 },
  ]],
  // Without dates, the duration stays.
  ['工作经历\n海底捞（2年3个月） 服务员', [{ companyName: '海底捞（2年3个月）', jobName: '服务员' }]],
  // The month comes first.
  ['工作经历\n9.2021 - 至今 永辉超市 店长\n09.2020-至今 麦田公司 会计\n09.2018-06.2020 河畔公司 出纳', [
    { companyName: '永辉超市', startTime: '2021-09', ifNow: 1 },
    { companyName: '麦田公司', startTime: '2020-09', ifNow: 1 },
    { companyName: '河畔公司', startTime: '2018-09' },
  ]],
  // Each cell of a table has a line of its own.
  ['工作经历\n起止时间\n工作单位\n职务\n2016.8-2020.3\n郑州市中心医院\n心内科\n护士\n1、负责输液\n2020.4-至今\n颐和医院\n急诊科\n护士长\n1、分诊', [
    { companyName: '郑州市中心医院', bumenName: '心内科', jobName: '护士', startTime: '2016-08', jobDescription: '<ul><li>负责输液</li></ul>' },
    { companyName: '颐和医院', bumenName: '急诊科', jobName: '护士长' },
  ]],
  // A date in another format within a job belongs to that job.
  ['工作经历\n2009.03—至今 湖南建工集团 项目经理\n项目一：万家丽路改造（2013.05—2016.09）\n2015年 升任高级经理\n2000.07—2009.02 长沙市政公司 施工员', [
    { companyName: '湖南建工集团', jobDescription: '<p>项目一：万家丽路改造（2013.05—2016.09）</p><p>2015年 升任高级经理</p>' },
    { companyName: '长沙市政公司', jobName: '施工员', jobDescription: '' },
  ]],
  ['工作经历\n2019.03-至今 京东集团 后端工程师\n项目：订单拆分（2020.01-2021.02）\n2016.07-2019.02 用友公司 产品经理 微信支付\n学历\n高中', [
    { companyName: '京东集团', jobDescription: '<p>项目：订单拆分（2020.01-2021.02）</p>' },
    { companyName: '用友公司', bumenName: '微信支付', jobName: '产品经理', jobDescription: '' },
  ]],
  // The line below a job may be its department, but not a team that the applicant led, or a project.
  ['工作经历\n2012.07-2016.06 荣耀终端 质检员\n电池车间\n2016.07-2018.06 中建三局 施工员\n项目：武汉绿地中心\n2018.07-2020.12 华联商厦 楼层主管\n管理5个部门\n其中2020.03-2020.05 支援武汉分店\n2021.01-至今 中国平安 保险代理人\n电话销售', [
    { companyName: '荣耀终端', bumenName: '电池车间', jobName: '质检员' },
    { companyName: '中建三局', bumenName: '', jobDescription: '<p>项目：武汉绿地中心</p>' },
    { companyName: '华联商厦', bumenName: '', jobDescription: '<p>管理5个部门</p><p>其中2020.03-2020.05 支援武汉分店</p>' },
    { companyName: '中国平安', bumenName: '', jobName: '保险代理人' },
  ]],
  // Students do several things at the same time.
  ['实习经历\n2021.09-2022.06\t校医院\t护理员\n2021.12\t市血站\t志愿者', [
    { companyName: '校医院', jobDescription: '' },
    { companyName: '市血站', jobName: '志愿者', endTime: '2021-12' },
  ]],
  ['个人经历\n2011.9-2014.6 潍坊第四中学 高中\n2014.9-2019.9 中国人民解放军某部 战士\n2021.3-2023.7 国家开放大学 法学 大专', [
    { companyName: '中国人民解放军某部', jobName: '战士' },
  ]],
  ['2014.6-2018.9\n长沙中原地产代理有限公司\n置业顾问\n年均成交42套\n2010.9-2014.6\n湖南涉外经济学院\n市场营销 本科', [
    { companyName: '长沙中原地产代理有限公司', jobName: '置业顾问', jobDescription: '<p>年均成交42套</p>' },
  ]],
  // Sentences, and texts that can't be split with certainty, stay as they are.
  ['工作经历\n2022-2024 广州好宝贝托育中心 前台接待\n2014-2017 一直在北京做月嫂 带过50个宝宝\n2003-2008 成都红杏酒家 打荷 切配', [
    { companyName: '广州好宝贝托育中心', bumenName: '', jobName: '前台接待' },
    { companyName: '', bumenName: '', jobName: '', jobDescription: '<p>一直在北京做月嫂 带过50个宝宝</p>' },
    { companyName: '成都红杏酒家', bumenName: '', jobName: '打荷 切配' },
  ]],
  ['工作经历\n2022.07-至今 富士康 ― 模具工\n用UG编程\n2021.07-2021.09 海底捞 清洁工\n负责3层楼的公共区域\n2020.07-2020.09 在字节跳动实习', [
    { companyName: '富士康', bumenName: '', jobName: '模具工', jobDescription: '<p>用UG编程</p>' },
    { companyName: '海底捞', bumenName: '', jobDescription: '<p>负责3层楼的公共区域</p>' },
    { companyName: '字节跳动', jobName: '实习' },
  ]],
  ['工作经历\n时间：2004.3-2012.6\n单位：东莞台达电子厂\n职位：设备维修员\n时间：2012.8-2024.7\n单位：赣州腾远钴业\n职位：电工班长', [
    { companyName: '东莞台达电子厂', jobName: '设备维修员', endTime: '2012-06' },
    { companyName: '赣州腾远钴业', jobName: '电工班长', endTime: '2024-07' },
  ]],
  // If the other jobs have everything beside their dates, the line below the last one is its description.
  ['工作经历\n2012-2018 链家 房产经纪人 成交35套\n2018-2019 扬子江药业 医药代表 负责6家三甲医院\n2019到现在 自己开小饭馆\n川菜 湘菜都做', [
    { companyName: '链家', bumenName: '', jobName: '房产经纪人', jobDescription: '<p>成交35套</p>' },
    { companyName: '扬子江药业', jobName: '医药代表', jobDescription: '<p>负责6家三甲医院</p>' },
    { companyName: '自己开小饭馆', bumenName: '', jobName: '', jobDescription: '<p>川菜 湘菜都做</p>' },
  ]],
  ['工作经历\n2009.3-2014.8 锦江食堂 厨师 1.每天切配600人的菜\n2.管冷库', [
    { companyName: '锦江食堂', jobName: '厨师', jobDescription: '<ul><li>每天切配600人的菜</li><li>管冷库</li></ul>' },
  ]],
  // Some unknown titles are above jobs, others aren't.
  ['比赛经历\n2016.05-2016.08 武汉大学 领队\n演出经历\n2015.09-2020.06 江城歌舞团 舞蹈演员', [{ companyName: '江城歌舞团', jobName: '舞蹈演员' }]],
  ['演出经历\n2022.12 江城大剧院 首席\n工作经历\n2020.07-至今 江城乐团 小提琴手', [{ companyName: '江城乐团' }]],
  ['带团经历\n2020.07-至今 康辉旅行社 导游\n过往经历\n2018.07-2020.06 永辉超市 收银员', [{ companyName: '康辉旅行社' }, { companyName: '永辉超市' }]],
  ['工作经历\n2020年6月-至今\n公司名称：苏州汇川（自动化，500人）\n所属行业：工业\n职位名称：测试工程师\n工作描述：写脚本', [
    { companyName: '苏州汇川（自动化，500人）', jobName: '测试工程师' },
  ]],
])('finds the work in %j', async (text, practice) => {
  // The name and a phone number come first, so that the rows only need to hold what they are
  // about, and the text begins on the third line. Fields that a row doesn't name aren't compared,
  // which lets it state only the decision it is there for.
  expect((await readResume(Buffer.from(`李华\n13812345678\n${text}`), 'a.txt')).info.practice).toMatchObject(practice)
})

// A line such as 学历：大专 names a degree but no school. The cases go through what can happen to it: a
// school without a degree takes it, a school with the same degree makes it superfluous, and a
// school with another one leaves it as an entry without a name.
it('a separate degree belongs to the school without a degree, or to another school', async () => {
  // The helper puts 学历：大专 above whatever it is given, so in each call the question is where that
  // degree, the value 3, ends up.
  const schools = async (text: string) =>
    (await readResume(Buffer.from(`马强\n13812345678\n学历：大专\n${text}`), 'a.txt')).info.education
  expect(await schools('工作经历\n2015-2018 东莞电子厂 普工')).toMatchObject([{ schoolName: '', educationBackground: 3 }])
  // Below a job, the line with the degree could be taken for work. It has to end the description,
  // which keeps only 组装手机, and make an entry in education with the value 2 for 高中.
  const below = await readResume(Buffer.from('马强\n13812345678\n2015-2018 东莞电子厂普工\n组装手机\n学历：高中'), 'a.txt')
  expect(below.info).toMatchObject({ education: [{ educationBackground: 2 }], practice: [{ jobDescription: '<p>组装手机</p>' }] })
  // Of two schools without a degree, the college gets the 3 and not the middle school listed
  // first. So neither the first place in the list nor a missing degree is enough.
  expect(await schools('教育经历\n2003-2006 绵阳中学\n2006-2009 重庆财经职业学院 会计')).toMatchObject([
    { schoolName: '绵阳中学' },
    { schoolName: '重庆财经职业学院', educationBackground: 3 },
  ])
  // The entry names its own degree, 本科, so its value is 4, not the 3 of the separate line. One
  // entry is expected, so the separate degree must not add a second one here. GPA 3.6/4.0 contains
  // numbers with points, but goes to honor and isn't read as a period.
  expect(await schools('教育经历\n2019.09-2023.06 江南大学\n会计学 | 本科 | GPA 3.6/4.0')).toMatchObject([
    { schoolName: '江南大学', specialtyName: '会计学', educationBackground: 4, honor: '<p>GPA 3.6/4.0</p>' },
  ])
  // With 初中 above and a middle school below, there must still be one entry: the separate degree
  // adds no school of its own. In the next text, 中专 goes to the single school and gives it the
  // value 1.
  const low = await readResume(Buffer.from('马强\n13812345678\n学历：初中\n教育经历\n2003-2006 绵阳第一中学'), 'a.txt')
  expect(low.info.education).toMatchObject([{ schoolName: '绵阳第一中学' }])
  const skilled = await readResume(Buffer.from('马强\n13812345678\n学历：中专\n教育经历\n2006-2009 潍坊技师学院 汽车维修'), 'a.txt')
  expect(skilled.info.education).toMatchObject([{ educationBackground: 1 }])
  expect(await schools('留学经历\n2021.09-2022.11 爱丁堡大学 教育学 硕士')).toMatchObject([{ schoolName: '爱丁堡大学' }])
  // This name has no ending such as 大学 that would mark it as a school, but it stands below the
  // title for education and takes the separate degree. In the next call the school already has 高中,
  // a different degree, so the 3 becomes a second entry.
  expect(await schools('教育经历\n2017-2019 帝国理工 金融学')).toMatchObject([{ schoolName: '帝国理工', educationBackground: 3 }])
  expect(await schools('教育经历\n2003-2006 绵阳中学 高中')).toMatchObject([{ schoolName: '绵阳中学' }, { educationBackground: 3 }])
  // The line below the name mentions a doctorate, and the entry of the school has the same degree.
  // They are one and the same, so a single entry is expected, and the employer in that line must
  // not become a second school.
  const lecturer = '李华\n历史学博士 | 江南大学 讲师\n13812345678\n教育经历\n2014-2019 复旦大学 历史学 博士\n工作经历\n2019-至今 江南大学 讲师'
  expect((await readResume(Buffer.from(lecturer), 'a.txt')).info.education).toHaveLength(1)
  // Replacing the degree at the school with 本科 changes the result: now nothing in the entries
  // accounts for the doctorate. It becomes an entry of its own with the value 6 and an empty
  // school, because the university beside it is the employer.
  const graduate = lecturer.replace('复旦大学 历史学 博士', '复旦大学 历史学 本科')
  expect((await readResume(Buffer.from(graduate), 'a.txt')).info.education).toMatchObject([
    { schoolName: '复旦大学' },
    { schoolName: '', educationBackground: 6 },
  ])
  // Here the degree and the subject stand behind an address with a house number. Both must be
  // found without any title or label, and the street must not become the school.
  const nurse = await readResume(Buffer.from('马强\n13812345678\n杭州市沿河新村 12 幢 大专 护理'), 'a.txt')
  expect(nurse.info.education).toMatchObject([{ educationBackground: 3, specialtyName: '护理' }])
})

// The lines vary in what parts them: double blanks, commas, ideographic blanks and brackets. The
// dates may be at the front or at the end, and the month may be a name or a number.
it('separates a school from its city', async () => {
  const text = '李华\n教育背景\n2018.09 - 2023.06  南京大学，南京  中国史  博士，导师：李明\n2015.09 - 2018.06  西北大学（西安）  历史学  硕士\n浙江工业大学，软件工程，本科，2011年9月—2015年6月\nUniversity of Leeds, Leeds, UK  Sep 2010 – Jun 2011\n2008.09-2010.06　江城技工学校　焊接加工　中专\n2004.09-2008.06 湖北大学 数学与应用数学（师范） 理学学士\n2003.09-2004.06 利兹大学（QS82） 商业分析 硕士'
  // Brackets have three outcomes here. 西安 is a place and becomes the city, 师范 is part of the
  // subject and stays in it, and QS82 is neither and goes to honor. In the first line the city
  // repeats the beginning of the school's name, so the name must be kept whole when the city is
  // taken out.
  expect((await readResume(Buffer.from(text), 'a.txt')).info.education).toMatchObject([
    { schoolName: '南京大学', city: '南京', specialtyName: '中国史', educationBackground: 6 },
    { schoolName: '西北大学', city: '西安', specialtyName: '历史学' },
    { schoolName: '浙江工业大学', specialtyName: '软件工程', endTime: '2015-06' },
    { schoolName: 'University of Leeds', city: 'Leeds, UK' },
    { schoolName: '江城技工学校', specialtyName: '焊接加工', educationBackground: 1 },
    { schoolName: '湖北大学', specialtyName: '数学与应用数学（师范）', educationBackground: 4 },
    { schoolName: '利兹大学', specialtyName: '商业分析', honor: '<p>QS82</p>' },
  ])
})

// The name, the phone number and the birthday are in the last thing on the page, below the
// sections, and the mail address is in the header. They must be found there without becoming a
// part of the section above.
it('reads contacts from a text box at the end, and from the header of the pages', async () => {
  const box = (...texts: string[]) => new Textbox({ style: { width: '5cm' }, children: texts.map(text => new Paragraph(text)) })
  const body = ['教育背景', '2017.09-2020.06\t襄阳职业技术学院\t护理', '自我评价', '做事细心。'].map(text => new Paragraph(text))
  // The header also holds a page number. It shares its place with the mail address, so the header
  // can't simply be left out or taken over as a whole.
  const headers = { default: new Header({ children: [new Paragraph('第1页'), new Paragraph('wangxiulan@example.com')] }) }
  const bytes = await Packer.toBuffer(new Document({ sections: [{ headers, children: [...body, box('王秀兰', '136 0727 1190', '出生年月：1999.03')] }] }))
  // The summary is exactly its own sentence, which proves that nothing from the text box was added
  // to it, although the box follows directly. The number written as 136 0727 1190 comes out
  // without blanks.
  expect(await readResume(bytes, 'a.docx')).toMatchObject({
    basic: { name: '王秀兰', phone: '13607271190', birthday: '1999-03', email: 'wangxiulan@example.com' },
    info: { personal: [{ description: '<p>做事细心。</p>' }] },
  })
})

// The line with the job and the dates is once a heading of the third level and once an ordinary
// paragraph, for which the style is undefined. In both forms the employer is a heading above it,
// and the two lines must make one job rather than two.
it.each([HeadingLevel.HEADING_3, undefined])('dates below the heading of a job belong to it, in the style %s', async (heading) => {
  const { TITLE, HEADING_1, HEADING_2 } = HeadingLevel
  const headings = [['李华', TITLE], ['工作经历', HEADING_1], ['麦田公司', HEADING_2], ['会计 2020.03-2023.05', heading]] as const
  const bytes = await document(...headings.map(([text, heading]) => new Paragraph({ text, heading })))
  expect((await readResume(bytes, 'a.docx')).info.practice).toMatchObject([{ companyName: '麦田公司', jobName: '会计', startTime: '2020-03' }])
})

// No date shows where a job begins, so only the headings of the second level can. Lines without a
// second element give undefined as their heading and become ordinary paragraphs. The second job
// must not be read as the description of the first.
it('separates jobs without dates in a document like our own', async () => {
  const { TITLE, HEADING_1, HEADING_2 } = HeadingLevel
  const lines = [['李华', TITLE], ['工作经历', HEADING_1], ['麦田公司', HEADING_2], ['会计\t上海'], ['记账'], ['永辉超市', HEADING_2], ['出纳']] as const
  const bytes = await document(...lines.map(([text, heading]) => new Paragraph({ text, heading })))
  expect((await readResume(bytes, 'a.docx')).info.practice).toMatchObject([{ companyName: '麦田公司' }, { companyName: '永辉超市' }])
})

// The first project has dates and the second has none, but its text mentions 2018-2022年. Since a
// period often begins an entry, this one could be mistaken for the start of a project, or for the
// time of the second one.
it('a project without dates may mention years in a document like our own', async () => {
  const { TITLE, HEADING_1, HEADING_2, HEADING_3 } = HeadingLevel
  const first = [['李华', TITLE], ['项目经历', HEADING_1], ['校园拼单\t2021.03-2021.06', HEADING_2], ['技术负责人\t杭州'], ['经过', HEADING_3]] as const
  // The rows have two or three parts after the spread, so the cast to object is needed to let the
  // options with a heading that may be undefined pass the type check.
  const bytes = await document(...[...first, ['图书漂流', HEADING_2], ['整理2018-2022年的书单']].map(([text, heading]) => new Paragraph({ text, heading } as object)))
  // A heading of the third level doesn't begin a project: 经过 stays in the description of the
  // first. The line with the years is kept in full as the description of the second, which still
  // begins at its own heading.
  expect((await readResume(bytes, 'a.docx')).info.project).toMatchObject([
    { projectName: '校园拼单', roleInProject: '技术负责人', city: '杭州', projectDescription: '<p>经过</p>' },
    { projectName: '图书漂流', projectDescription: '<p>整理2018-2022年的书单</p>' },
  ])
})

// The docx library isn't used for the box itself. Its XML is put into a finished document, because
// the case needs a Choice that holds the text beside a Fallback that is empty.
it('reads a text box that older programs only show as a picture', async () => {
  const zip = await JSZip.loadAsync(await document(new Paragraph('王秀兰')))
  const box = '<w:p><w:r><mc:AlternateContent><mc:Choice><w:txbxContent><w:p><w:r><w:t>13607271190</w:t></w:r></w:p></w:txbxContent></mc:Choice><mc:Fallback/></mc:AlternateContent></w:r></w:p>'
  // The box has to come before the section properties, which close the body. In a replacement, $&
  // stands for the text that was found, so <w:sectPr remains behind the inserted paragraph and the
  // XML stays well formed.
  zip.file('word/document.xml', (await zip.file('word/document.xml')!.async('string')).replace('<w:sectPr', `${box}$&`))
  // toEqual permits no other facts, so the number must be read once as the phone and the name from
  // the ordinary paragraph, with nothing left over from the added markup.
  expect((await readResume(await zip.generateAsync({ type: 'nodebuffer' }), 'a.docx')).basic).toEqual({ name: '王秀兰', phone: '13607271190' })
})

/** A PDF with texts in 10 pt at these positions, upright or turned. */
const pdf = (...pages: [text: string, x: number, y: number, turned?: true][][]) => pdfOf(pages.map(texts => [
  'page 595 842',
  ...texts.map(([text, x, y, turned]) =>
    `${turned ? 'turned ' : ''}0 10 ${x} ${y} ${text.length * 5 + text.replace(/[\x20-\x7E]/g, '').length * 5} ${text}`),
].join('\n')).join('\n'))

// Four things disturb the reading order here: a text turned by a right angle at the edge, dates
// with a blank between all figures, a line repeated at the top of both pages, and page numbers at
// the bottom.
it('reads a PDF with a side bar, spread letters and page headers', async () => {
  const head: [string, number, number] = ['田秀芳 | 137 6451 2345', 60, 820]
  // 每周擦窗 is on both pages at the same position, 60 and 660, just as a header would be. It is part
  // of the work, though, and has to be kept twice, while the line at height 820 and the page
  // numbers must not get into the description.
  const bytes = pdf([
    head,
    ['保洁组长 上海 1978.03', 20, 300, true],
    ['工作经历', 60, 700],
    ['2 0 1 2 . 0 3 - 2 0 1 8 . 0 5', 60, 680],
    ['上海好慷家政服务有限公司', 260, 680],
    ['保洁员', 450, 680],
    ['每周擦窗', 60, 660],
    ['第1页', 280, 20],
  ], [head, ['负责8户家庭的日常保洁', 60, 760], ['每周擦窗', 60, 660], ['记账', 60, 640], ['第2页', 280, 20]])
  // The turned line gives three facts that appear nowhere else: the wanted job, the city and the
  // birthday. The single description shows that the second page continues the job of the first,
  // without a break at the page's end.
  expect(await readResume(bytes, 'a.pdf')).toMatchObject({
    basic: { name: '田秀芳', phone: '13764512345', birthday: '1978-03', nowCityName: '上海', expectJob: '保洁组长' },
    info: {
      practice: [{
        companyName: '上海好慷家政服务有限公司',
        jobName: '保洁员',
        startTime: '2012-03',
        jobDescription: '<p>每周擦窗</p><p>负责8户家庭的日常保洁</p><p>每周擦窗</p><p>记账</p>',
      }],
    },
  })
})

// The narrow column at x 400 holds the name and the contacts, so it's read before the work. The
// dates at x 290 are also in a place of their own, but belong to the jobs in the same rows and
// must not be taken for a column.
it('reads a right column before the work beside it, which continues on the next page', async () => {
  const bytes = pdf([
    ['工作经历', 60, 700],
    ['尚层装饰公司', 60, 680],
    ['2022.03-至今', 290, 680],
    ['设计师', 60, 665],
    ['罗佳怡', 400, 700],
    ['13550001111', 400, 686],
    ['技能', 400, 650],
    ['绘图', 400, 633],
  ], [['东易日盛公司', 60, 780], ['2019.07-2022.02', 290, 780], ['助理', 60, 765], ['预算', 400, 772]])
  // On the second page both columns go on without titles. 预算, again at x 400, has to be added to
  // the skills, and the second employer to the work, which is only possible if the page is parted
  // at the same place as the first.
  expect(await readResume(bytes, 'a.pdf')).toMatchObject({
    basic: { name: '罗佳怡', phone: '13550001111' },
    info: {
      practice: [{ companyName: '尚层装饰公司', jobName: '设计师' }, { companyName: '东易日盛公司', jobName: '助理', startTime: '2019-07' }],
      skill: [{ description: '<p>绘图</p><p>预算</p>' }],
    },
  })
})

// On the first page the skills at x 30 are a column beside the work at x 200. The second page has
// three texts in one row, at 60, 240 and 450, which are one entry. The division of the first page
// must therefore not be carried over to it.
it('reads a page without columns by its rows, even after a page with a side bar', async () => {
  const bytes = pdf([
    ['李华', 30, 780],
    ['技能', 30, 764],
    ['绘图', 30, 748],
    ['工作经历', 200, 780],
    ['麦田公司', 200, 764],
    ['2022.03-至今', 450, 764],
  ], [['永辉超市', 60, 780], ['店员', 240, 780], ['2019.07-2022.02', 450, 780], ['盘点', 60, 764]])
  expect((await readResume(bytes, 'a.pdf')).info.practice).toMatchObject([
    { companyName: '麦田公司', startTime: '2022-03' },
    { companyName: '永辉超市', jobName: '店员', startTime: '2019-07', jobDescription: '<p>盘点</p>' },
  ])
})

// Both titles are at height 700, so a reading by rows would mix the work with the schools. In the
// left column the widest line ends at 70 + 150 = 220. The website ends at 60 + 110 = 170, which is
// less than 220 - 25, so by the rule of goesOn in pieces.ts it ended by itself and the line below
// isn't a part of it.
it('recognizes columns whose titles have the same height, and doesn\'t join addresses or entries', async () => {
  const bytes = pdfOf([
    'page 595 842',
    ...['1 10 60 800 30 李小华', '0 10 60 784 110 www.example.com/u/1234567', '0 10 60 768 55 lixh0505xyz', '0 10 60 752 60 13550001111'],
    ...['1 10 60 700 40 工作经历', '1 10 60 684 40 岳麓书社', '0 10 60 668 40 助理编辑', '0 10 60 652 70 2022.08-至今'],
    ...['0 10 70 636 150 • 审读书稿约四百万字，核对引文', '1 10 60 620 120 中南民间文艺出版有限公司', '0 10 60 604 20 校对', '0 10 60 588 80 2020.08-2022.07'],
    ...['1 10 320 700 40 教育背景', '1 10 320 684 40 北京大学', '0 10 320 668 60 中国史 博士', '0 10 320 652 80 2018.09-2022.07'],
    ...['1 10 320 620 40 武汉大学', '0 10 320 604 60 中国史 硕士', '0 10 320 588 80 2015.09-2018.07'],
  ].join('\n'))
  expect(await readResume(bytes, 'a.pdf')).toMatchObject({
    basic: { name: '李小华', website: 'www.example.com/u/1234567' },
    info: {
      practice: [{ companyName: '岳麓书社', jobName: '助理编辑' }, { companyName: '中南民间文艺出版有限公司', jobName: '校对' }],
      education: [{ schoolName: '北京大学', educationBackground: 6 }, { schoolName: '武汉大学', educationBackground: 5 }],
    },
  })
})

// The same heights mean two different things on this page. At 668 and 652 the texts on the right
// are the dates of the jobs on the left, but at 636 and 620 they are a section of their own. The
// page can't be split into two columns from top to bottom.
it('two sections side by side at the end of a page don\'t separate the jobs above from their dates', async () => {
  // The heights follow from 700 - index * 16: the jobs have the indexes 2 and 3, so they are at
  // 668 and 652 like their dates, and the title of the skills with index 4 is at 636 like that of
  // the certificates.
  const bytes = pdf([
    ['13812345678', 60, 716],
    ['li@example.com', 320, 716],
    ...['李华', '工作经历', '麦田公司 会计', '永辉超市 出纳', '技能', '用友、金蝶']
      .map((text, index): [string, number, number] => [text, 60, 700 - index * 16]),
    ['2022.03-至今', 460, 668],
    ['2019.07-2022.02', 460, 652],
    ['证书', 320, 636],
    ['初级会计师', 320, 620],
  ])
  expect((await readResume(bytes, 'a.pdf')).info).toMatchObject({
    practice: [{ companyName: '麦田公司', startTime: '2022-03' }, { companyName: '永辉超市', startTime: '2019-07' }],
    skill: [{ description: '<p>用友、金蝶</p>' }],
    cert: [{ cert: '初级会计师' }],
  })
})

// The columns exist only between heights 708 and 660. The work below starts at 636 and uses the
// whole width, with its dates on the right at 620 and 588, the heights of the two employers.
it('two sections side by side in the middle of a page don\'t split the section below them', async () => {
  // Each text goes 16 below the one before it, so the same starting height and the same index put
  // texts of two columns in one row.
  const column = (x: number, y: number, ...texts: string[]) =>
    texts.map((text, index): [string, number, number] => [text, x, y - index * 16])
  const bytes = pdf([
    ...column(60, 740, '李华', '13812345678', '教育经历', '武汉大学', '会计学 本科', '2014.09-2018.06'),
    ...column(320, 708, '技能', '用友、金蝶', '证书', '初级会计师'),
    ...column(60, 636, '工作经历', '麦田公司', '会计', '永辉超市', '出纳'),
    ['2022.03-至今', 460, 620],
    ['2019.07-2022.02', 460, 588],
  ], column(60, 780, '每天核对三个收银台的现金', '每月盘点'))
  // The lines at the top of the second page belong to the last job, although the page before had
  // columns. They are expected as two paragraphs, since the first of them is a complete line and
  // doesn't run on into the second.
  expect((await readResume(bytes, 'a.pdf')).info).toMatchObject({
    education: [{ schoolName: '武汉大学', startTime: '2014-09' }],
    practice: [
      { companyName: '麦田公司', startTime: '2022-03' },
      { companyName: '永辉超市', startTime: '2019-07', jobDescription: '<p>每天核对三个收银台的现金</p><p>每月盘点</p>' },
    ],
    skill: [{ description: '<p>用友、金蝶</p>' }],
  })
})

// The four layouts put the dates on the left of an entry, beside a narrow side column, between two
// columns, and in two rows of their own. A bar moves to the next place, so '|荣誉奖项' leaves the
// first place empty and stands in the second.
it.each([
  [['教育经历', '2014.09-2018.06|武汉大学', '|荣誉奖项', '|国家奖学金', '工作经历', '2018.07-2020.05|麦田公司', '2020.06-2023.05|永辉超市']],
  [['13812345678|工作经历', '技能|2018.07-2020.05|麦田公司', '会用表格|2020.06-2023.05|永辉超市', '证书|教育经历', '驾驶证|2014.09-2018.06|武汉大学']],
  [['工作经历||教育经历', '麦田公司|2018.07-2020.05|武汉大学|2014.09-2018.06', '永辉超市|2020.06-2023.05|武汉一中|2011.09-2014.06']],
  [['教育经历', '2014.09|武汉大学', '- 2018.06|历史学', '工作经历', '2018.07|麦田公司', '- 2020.05|店长', '2020.06|永辉超市', '- 至今|领班']],
])('dates belong to the entry beside them: %j', async (rows) => {
  // The places are at x 60, 190, 330 and 440, and the rows are 16 apart. An empty text is dropped
  // only after its place has been counted. In '工作经历||教育经历' the second title therefore has place 2
  // and is drawn at 330.
  const bytes = pdf(['李华', ...rows].flatMap((row, index) => row.split('|').flatMap((text, place): [string, number, number][] =>
    text ? [[text, [60, 190, 330, 440][place], 700 - index * 16]] : [])))
  const { education, practice } = (await readResume(bytes, 'a.pdf')).info
  // Only the first school is compared, because the third layout has two of them. All layouts share
  // the same two jobs, though, so those are compared as a full list, and a date given to the wrong
  // side would show in a startTime.
  expect(education![0]).toMatchObject({ schoolName: '武汉大学', startTime: '2014-09' })
  expect(practice).toMatchObject([{ companyName: '麦田公司', startTime: '2018-07' }, { companyName: '永辉超市', startTime: '2020-06' }])
})

// Two months below each other look like the halves of a broken period, from 2011年10月 to 2015年12月.
// Here each has its own text beside it, and none has a dash, so they are two separate facts.
it.each(['证书及技能', '培训经历'])('months in consecutive rows are no period in %s', async (title) => {
  const bytes = pdf([['李华', 60, 720], [title, 60, 700], ...['2011年10月|焊接质量检验', '2015年12月|六西格玛绿带'].flatMap((row, index) =>
    row.split('|').map((text, place): [string, number, number] => [text, 60 + place * 130, 684 - index * 16]))])
  // The two titles lead to different sections, and so the pattern has two alternatives: either the
  // month stays in front of its text as it was written, or it follows the text as a date field. In
  // both, each month must be beside its own certificate. The JSON is a single line, since line
  // breaks within texts are escaped, so the dots can reach across all of it.
  expect(JSON.stringify((await readResume(bytes, 'a.pdf')).info)).toMatch(/2011年10月 焊接质量检验.*2015年12月 六西格玛绿带|焊接质量检验.*2011-10.*六西格玛绿带.*2015-12/)
})

// The dash is at the beginning of the second row, or missing before 至今, unlike the form 2022.09-
// that joined in pieces.ts puts together. Each of these second rows has to complete the period
// above it instead of beginning an entry.
it('joins the two rows of a period, in trainings as well', async () => {
  const rows = ['李华', '培训经历', '2021.09|六西格玛绿带', '- 2022.03|湖北省质量协会', '2022.05|精益生产', '至今|']
  // Empty parts are removed before the places are counted. That does no harm here because only the
  // last part of a row is empty: 至今 keeps place 0 and is drawn at x 60 below the dates.
  const bytes = pdf(rows.flatMap((row, index) => row.split('|').filter(Boolean).map((text, place): [string, number, number] =>
    [text, 60 + place * 130, 700 - index * 16])))
  expect((await readResume(bytes, 'a.pdf')).info.custom).toMatchObject([
    { customName: '六西格玛绿带', startTime: '2021-09', endTime: '2022-03' },
    { customName: '精益生产', startTime: '2022-05', ifNow: 1 },
  ])
})

// Both columns have eight texts at the same eight heights, so the rows look like those of a table.
// The period of the first job, at 658, is beside the subject of the school, and the period of the
// school, at 642, is beside a line about work. Reading by rows would give the dates to the wrong
// entries.
it('dates in their own rows belong to their column, even if both columns have the same rows', async () => {
  const columns = [
    ['工作经历', '麦田公司', '2018.07-2020.05', '管理两家门店的陈列', '每月盘点', '永辉超市', '2020.06-2023.05', '给六个人排班'],
    ['教育经历', '武汉大学', '市场营销 本科', '2014.09-2018.06', '国家奖学金', '校辩论队队长', '组织二十场比赛', '管理三万元经费'],
  ]
  // There is an icon before each title.
  const bytes = pdf([['李华', 60, 720], ...columns.flatMap((column, side) => column.map(
    (text, index): [string, number, number] => [text, [60, 330][side] + (index ? 0 : 12), 690 - index * 16],
  ))])
  const { education, practice } = (await readResume(bytes, 'a.pdf')).info
  expect(education).toMatchObject([{ schoolName: '武汉大学', startTime: '2014-09' }])
  expect(practice).toMatchObject([{ companyName: '麦田公司', startTime: '2018-07' }, { companyName: '永辉超市', startTime: '2020-06' }])
})

it('reads an email address in two lines from its link', async () => {
  const bytes = pdfOf([
    'page 595 842',
    '0 10 60 700 20 李华',
    '0 10 60 684 20 xiao-',
    '0 10 60 670 80 hua@example.com',
    'link 60 682 80 694 mailto:xiaohua@example.com',
    'link 60 668 140 680 mailto:xiaohua@example.com',
  ].join('\n'))
  expect((await readResume(bytes, 'a.pdf')).basic).toMatchObject({ name: '李华', email: 'xiaohua@example.com' })
})

// The longest line of the first page takes 205 of its 595 points, so reaching the end of the
// longest line doesn't prove that a line was full. The short description must stay separate from
// the job above it.
it('doesn\'t join lines that are all short', async () => {
  const lines = ['李华', '工作经历', '2018.03-2023.05 迅捷手机维修店 手机维修员', '换屏换电池', '2016.01-2018.02 好味道餐饮公司 服务员', '点菜上菜']
  const bytes = pdf(lines.map((text, index) => [text, 60, 700 - index * 16]))
  expect((await readResume(bytes, 'a.pdf')).info.practice).toMatchObject([
    { jobName: '手机维修员', jobDescription: '<p>换屏换电池</p>' },
    { jobName: '服务员', jobDescription: '<p>点菜上菜</p>' },
  ])
  // This line has 96 Latin characters at 5 points each, so it is 480 wide and ends at 540, as the
  // rightmost text of the page. By goesOn it went on below, and joined puts a blank before the
  // next word, because neither side of the break is Chinese.
  const told = 'Analyst with five years of work in retail and logistics who writes weekly reports by hand and in'
  const english = pdf(['Jane Doe', 'Summary', told, 'Python'].map((text, index) => [text, 60, 700 - index * 16]))
  expect((await readResume(english, 'a.pdf')).info.personal).toMatchObject([{ description: `<p>${told} Python</p>` }])
})

// The first line of the sentence begins with a period, as an entry would, but continues with 期间.
// It is 455 wide and the last to reach the right edge at 515, so the short line below is its rest.
// Between Chinese characters no blank is added, hence the join with an empty string. The entry
// above ends at 235, far from the edge, and isn't continued.
it('joins the lines of a sentence that mentions a period', async () => {
  const told = ['2019.03-2022.05期间在华东大区的三个仓库之间安排每周的配送路线，带八名新人熟悉仓库，并且组织', '整理操作手册']
  const rows = ['李华', '工作经历', '麦田物流公司 调度员 2018.07-2023.05', ...told]
  const bytes = pdf(rows.map((text, index) => [text, 60, 700 - index * 16]))
  expect((await readResume(bytes, 'a.pdf')).info.practice).toMatchObject([{ jobDescription: `<p>${told.join('')}</p>` }])
})

// The sentence is 480 wide and ends at 540, close to the 550 that the same sentence reaches with
// its mark in front. By its width alone it would be continued. What keeps the next rows apart is
// what they say: one begins with a year, and the other, 证书, is the title of a section.
it('a line that fills the page isn\'t joined with a title, an entry or a certificate', async () => {
  const full = '为全市四十二家门店安排每周的配送路线，核对每一张出入库单据，并把每月的盘点误差控制在千分之三以内'
  const rows = ['李华', '工作经历', '2021.03-2023.05 麦田物流公司 调度员', `• ${full}`, '2019.03-2021.02 永辉超市 理货员', full, '证书']
  const bytes = pdf([
    ...rows.map((text, index): [string, number, number] => [text, 60, 700 - index * 16]),
    ...[['2021.05', '英语四级'], ['2022.06', '英语六级']].flatMap(([when, what], index): [string, number, number][] =>
      [[when, 60, 580 - index * 16], [what, 200, 580 - index * 16]]),
  ])
  expect((await readResume(bytes, 'a.pdf')).info).toMatchObject({
    practice: [{ companyName: '麦田物流公司' }, { companyName: '永辉超市', jobDescription: `<p>${full}</p>` }],
    cert: [{ cert: '英语四级', gmtGet: '2021-05' }, { cert: '英语六级', gmtGet: '2022-06' }],
  })
})

// The right cell ends at the line at x 390. The entries run from 130 to 380, which is more than
// 390 - 10 - 7 = 373, so by the measure goesOn uses for cells they had no more room. The next
// entries begin with a company and not with a year, so the check for a year at the start doesn't
// tell them apart either.
it('an entry that fills a table cell isn\'t joined with its description or the next entry', async () => {
  const rows = ['麦田物流有限公司 华东区 调度员 2021.03-2023.05', '负责排班', '永辉超市股份有限公司 理货员 2019.03-2021.02', '河畔快餐连锁公司 服务员 2017.03-2019.02']
  const bytes = pdfOf([
    'page 595 842',
    ...['box 50 630 390 631', 'box 50 710 390 711', 'box 50 630 51 710', 'box 120 630 121 710', 'box 390 630 391 710'],
    ...['0 10 60 760 20 李华', '0 10 60 694 40 工作经历'],
    ...rows.map((text, index) => `0 10 130 ${694 - index * 16} ${index === 1 ? 40 : 250} ${text}`),
  ].join('\n'))
  expect((await readResume(bytes, 'a.pdf')).info.practice).toMatchObject([
    { companyName: '麦田物流有限公司', jobDescription: '<p>负责排班</p>' },
    { companyName: '永辉超市股份有限公司', startTime: '2019-03' },
    { companyName: '河畔快餐连锁公司', startTime: '2017-03' },
  ])
})

// In the first table the period, 至今 and the job are broken within their cells. 项目 ends at 320,
// beyond 325 - 17 = 308, so 经理 belongs to it, and no blank goes between the two. In the second
// table the period is broken behind its dash and has the school in front of it, so the end of the
// studies stands alone in the second row.
it('joins texts that narrow table cells have broken', async () => {
  const bytes = pdfOf([
    'page 595 842',
    ...['box 50 660 390 661', 'box 50 710 390 711', ...[50, 120, 190, 290, 325, 390].map(x => `box ${x} 660 ${x + 1} 711`)],
    ...['0 10 60 760 20 李华', '0 10 60 684 40 工作经历', '0 10 125 692 60 2022/09 - 至', '0 10 125 676 10 今'],
    ...['0 10 195 684 60 麦田物流公司', '0 10 300 692 20 项目', '0 10 300 676 20 经理', '0 10 330 684 40 负责排班'],
    ...['box 50 610 390 611', ...[50, 120, 390].map(x => `box ${x} 610 ${x + 1} 660`)],
    ...['0 10 60 634 40 教育经历', '0 10 130 642 250 武汉大学 历史学 本科 2014.09-', '0 10 130 626 40 2018.06'],
  ].join('\n'))
  const { education, practice } = (await readResume(bytes, 'a.pdf')).info
  expect(education).toMatchObject([{ schoolName: '武汉大学', specialtyName: '历史学', startTime: '2014-09', endTime: '2018-06' }])
  expect(practice).toMatchObject([
    { companyName: '麦田物流公司', jobName: '项目经理', startTime: '2022-09', ifNow: 1, jobDescription: '<p>负责排班</p>' },
  ])
})

// The first character of a label ends at 70 and the second begins at 96, a gap of 2.6 times the
// size. That is more than the 1.6 at which textOf parts two texts, so the row arrives as 姓 and 名：…
// and the label has to be recognized across both.
it('joins labels that are spread in a PDF', async () => {
  const rows = ['姓|名：龚大鹏', '性|别：男', '年|龄：28岁', '籍|贯：江西赣州', '联系电话：18179700009']
  const bytes = pdf(rows.flatMap((row, index) => row.split('|').map((text, place): [string, number, number] =>
    [text, 60 + place * 36, 700 - index * 16])))
  expect((await readResume(bytes, 'a.pdf')).basic).toMatchObject({ name: '龚大鹏', gender: 1, hometown: '江西赣州', grade: '28岁' })
})

// The labels are spread within a cell: 姓 ends at 75 and 名 begins at 95, a gap of 2 sizes, though
// the lines of the table show that they belong together. The school is centred, so its second row
// begins at 170 while the first begins at 130, and the different left edge must not keep the two
// rows apart.
it('joins spread labels and centred texts in the table cells of a PDF', async () => {
  const bytes = pdfOf([
    'page 595 842',
    ...[50, 120, 240, 310, 430].map(x => `box ${x} 660 ${x + 1} 760`),
    ...[660, 710, 760].map(y => `box 50 ${y} 430 ${y + 1}`),
    ...['0 10 65 730 10 姓', '0 10 95 730 10 名', '0 10 170 730 20 李华', '0 10 255 730 10 籍', '0 10 285 730 10 贯', '0 10 350 730 40 湖北襄阳'],
    ...['0 10 65 685 40 毕业院校', '0 10 130 692 100 湖北汽车工业职业技术', '0 10 170 676 20 学院', '0 10 255 685 10 学', '0 10 285 685 10 历', '0 10 360 685 20 大专'],
  ].join('\n'))
  expect(await readResume(bytes, 'a.pdf')).toMatchObject({
    basic: { name: '李华', hometown: '湖北襄阳' },
    info: { education: [{ schoolName: '湖北汽车工业职业技术学院', educationBackground: 3 }] },
  })
})

// The first row of each table isn't an entry but tells which field each cell below belongs to. The
// employer's name, 荣事达, has nothing that marks it as a company, so only the column name 单位名称 can
// tell. The period is written with ~ here.
it('reads tables by the names of their columns', async () => {
  const table = await document(new Paragraph('李华'), new Paragraph('工作经历'), rows(
    ['起止时间', '单位名称', '职务', '工作内容'],
    ['2013.08~2017.04', '荣事达', '行政专员', '采购办公用品，年省8万元'],
  ), new Paragraph('获奖情况'), rows(['时间', '奖项名称'], ['2021.05', '歌咏比赛一等奖']))
  expect((await readResume(table, 'a.docx')).info).toMatchObject({
    practice: [{ companyName: '荣事达', jobName: '行政专员', startTime: '2013-08', jobDescription: '<p>采购办公用品，年省8万元</p>' }],
    cert: [{ cert: '歌咏比赛一等奖', gmtGet: '2021-05' }],
  })
})

// The table has columns that have no field for trainings. Their cells must not get lost, so they
// go to the description, each with the name of its column in front.
it('reads a table of trainings with unknown column names', async () => {
  const table = await document(
    rows(['姓名', '李华', '性别', '女'], ['联系电话', '13900000000', '学历', '本科']),
    new Paragraph('培训经历'),
    rows(['时间', '培训内容', '培训机构', '证书'], ['2015.03', '六西格玛绿带', '湖北省质量协会', '绿带证书']),
  )
  // A single month becomes the endTime. The title of the section is between two tables, so the
  // table of personal details above it, which also has label cells, must not be read as trainings.
  expect((await readResume(table, 'a.docx')).info.custom).toEqual([expect.objectContaining({
    customName: '六西格玛绿带',
    endTime: '2015-03',
    description: '<p>培训机构：湖北省质量协会</p><p>证书：绿带证书</p>',
  })])
})

// What no field takes is added behind the applicant's own summary. The test compares the complete
// text, and so it also shows what must be missing: the title, the label of a picture, the
// emergency contact, the identity number and the school that is listed again below.
it('adds texts without a field to the summary, but no titles, labels or repetitions', async () => {
  const text = '个人简历\n照片\n周宁 | 女 | 32岁（1992年6月） | 已婚\n13512345678 / 备用 13612345678\n2024.06\n驾照：C1\n湖北省优秀毕业生 2019\n一带一路 2019\n紧急联系人：李女士\n身份证号：320102199206010021\n毕业院校：江南大学\n教育经历\n2010.09-2014.06 江南大学\n自我评价\n踏实。'
  const { basic, info } = await readResume(Buffer.from(text), 'a.txt')
  expect(basic).toMatchObject({ name: '周宁', phone: '13512345678', gender: 2, birthday: '1992-06', marriage: '2' })
  // The order is fixed: first the written summary, then the rest in the order of the document. The
  // second phone number keeps its label 备用, since basic has room for one number, and the lone
  // 2024.06 stays a text because nothing says what happened then.
  expect(info.personal).toEqual([{ description: '<p>踏实。</p><p>备用 13612345678</p><p>2024.06</p><p>驾照：C1</p><p>湖北省优秀毕业生 2019</p><p>一带一路 2019</p>' }])
})

// An address is reduced to its city, or to the province and county if no city is named, as in
// 四川省大竹县. Where only a street is given, as in 北京西路 18 号 25, no city may be guessed from the name
// of the street, and the expected facts are empty.
it.each([
  ['现住地址：湖北省武汉市蔡甸区沿河路 18 号 鲁园小区 25 栋 1803 本科', { nowCityName: '武汉' }],
  ['现居城市：拉萨\n家庭详细地址：武汉市，蔡甸区，沿河路18号，可出差', { nowCityName: '拉萨' }],
  ['户口所在地：河南省周口市太康县沿河村 18 号\n现住地址：同上', { hometown: '周口' }],
  ['户籍地址：四川省大竹县竹阳镇东湖社区18组', { hometown: '四川省大竹县' }],
  ['住址：北京西路 18 号 25', {}],
  ['住址：江苏省镇江市京口区沿河路 18 号', { nowCityName: '镇江' }],
  ['Address: 18 Yanhe Street, London, SW1A 2AA', { nowCityName: 'London' }],
  ['期望地点：上海市沿河路 25 号', { targetCityName: '上海' }],
  ['男 湖北武汉沿河路 18 号 党员', { nowCityName: '武汉', gender: 1, politicalStatus: '1' }],
  ['女 上海市沿河路 会计', { nowCityName: '上海', gender: 2, expectJob: '会计' }],
  ['家在台州路桥，可出差\n期望城市：北京、乡村', { nowCityName: '台州', targetCityName: '北京、乡村' }],
  ['Room 18, No. 25 Yanhe Road, Shanghai 200040', { nowCityName: 'Shanghai' }],
  ['Building 18, 25 Yanhe Road, Shanghai 200040', { nowCityName: 'Shanghai' }],
  ['Address: 18 Yanhe Street, Apt 25, Boston, MA 02115', { nowCityName: 'Boston, MA' }],
])('leaves out the exact address in %j, and doesn\'t take its number for an age', async (text, basic) => {
  // The job has the dates 2016.03-2017.05 on purpose without an 18 or a 25: the pattern below
  // looks for these numbers in everything that was read, and a date that contained them would make
  // the check fail by itself.
  const read = await readResume(Buffer.from(`李华\n13900000000\n${text}\n工作经历\n2016.03-2017.05 麦田公司 店长`), 'a.txt')
  // toEqual is needed to see that no age was made of a house number: a grade such as 18 would be
  // an additional key. It also proves that no part of the street went into another personal field.
  expect(read.basic).toEqual({ name: '李华', phone: '13900000000', ...basic })
  expect(JSON.stringify(read.info)).not.toMatch(/沿河|鲁园|18|25|Yanhe|02115/)
  // The address is often in one line with something worth keeping. 可出差 must survive exactly where
  // the input has it, which shows that the remainder of the line isn't thrown away with the
  // street.
  expect(JSON.stringify(read.info).includes('可出差')).toBe(text.includes('可出差'))
})

// Each row has the beginning of a resume and the facts to be found in it, mostly without labels.
// Names are the hard part: they can be spread, in two scripts, broken into lines, followed by a
// title or equal to a town. An expected empty name means that a job or a degree on the first line
// must not be taken for a person.
it.each([
  ['姓名:高峰 男 1986.8出生 现居城市：临沂', { name: '高峰', gender: 1, birthday: '1986-08', nowCityName: '临沂' }],
  ['Jane Doe\n12 Elm St, Boston, MA 02115\njane@example.com', { name: 'Jane Doe', nowCityName: 'Boston, MA' }],
  ['PERSONAL INFORMATION  anh@example.vn\nNguyễn Thị Hồng Ánh', { name: 'Nguyễn Thị Hồng Ánh', email: 'anh@example.vn' }],
  ['李勇\n男\n陕西安康', { name: '李勇', nowCityName: '安康' }],
  ['Sitong Liu\nPolitical Status: The Masses', { name: 'Sitong Liu', politicalStatus: '4' }],
  ['Sitong Liu\nLeague Member', { name: 'Sitong Liu', politicalStatus: '3' }],
  ['Sitong Liu\nNo Party Affiliation', { name: 'Sitong Liu', politicalStatus: '4' }],
  // Texts beside a known fact are further facts.
  ['李华\n女 22岁 138 2888 0125 上海', { name: '李华', gender: 2, phone: '13828880125', nowCityName: '上海' }],
  ['谭晶\n+86 138 2888 0125 ‖ tj@qq.com ‖ 深圳\n期望城市：深圳/广州', { phone: '13828880125', email: 'tj@qq.com', targetCityName: '深圳/广州' }],
  ['王雨桐\n求职意向：数据分析师 | 上海 / 深圳', { name: '王雨桐', expectJob: '数据分析师', targetCityName: '上海、深圳' }],
  ['李华\n女 | 北京 | 朝阳', { name: '李华', gender: 2, nowCityName: '北京' }],
  // The wanted job 安检 is kept, although the resume has the job 安检员.
  ['求职意向：列车乘务 / 安检\n工作经历\n2018-2024 沈阳地铁 安检员', { expectJob: '列车乘务、安检' }],
  // The city isn't a heading, although headings have the same format.
  ['【电话】13500000029\n【现居城市】太原\n【教育背景】\n江南大学 法学 2015-2019\n【工作经历】\n麦田公司 出纳 2019-2022\n【技能】\nExcel', { nowCityName: '太原' }],
  ['联系方式：13500000029，tx@ouc.edu.cn\n学历：大专（旅游英语）', { phone: '13500000029', email: 'tx@ouc.edu.cn' }],
  ['姓名：阿杰（陈志杰）\n年龄：26', { name: '阿杰（陈志杰）', grade: '26岁' }],
  ['Jack Chen\n阿杰（陈志杰）', { name: '阿杰（陈志杰）' }],
  ['Emily Zhang\n上海（徐汇）', { name: 'Emily Zhang' }],
  ['李华的简历\n导师（王伟）', { name: '李华' }],
  ['# 李华\n## 产品经理\n13812345678\n## 教育经历\n江南大学\n## 专业技能\nSQL', { phone: '13812345678', expectJob: '产品经理' }],
  ['姓名：林 悦 (Yue Lin)', { name: '林悦' }],
  ['周雨婷 | 儿子：3岁 | 13812345678\n杭州', { name: '周雨婷', phone: '13812345678' }],
  ['周雨婷，丈夫：李强，13900001111，本人13812345678，杭州', { phone: '13812345678', nowCityName: '杭州' }],
  ['托尼（真名：唐小宝）\n发型师', { name: '托尼（真名：唐小宝）' }],
  ['马丽\n河南·郑州', { nowCityName: '郑州' }],
  ['Sofia Marino\nwww.linkedin.com/in/sofia-\nmarino (LinkedIn)', { website: 'www.linkedin.com/in/sofia-marino' }],
  ['Ann O\'Donnell, RN, BSN, MSc\nBoston, MA', { name: 'Ann O\'Donnell, RN, BSN, MSc', nowCityName: 'Boston, MA' }],
  ['Sofia Marino\nParma, Emilia-Romagna, Italy', { nowCityName: 'Parma, Emilia-Romagna, Italy' }],
  ['李华\n求职意向\n期望工作性质：全职\n期望从事职业：会计', { expectJob: '会计' }],
  ['【姓名】秦奋【电话】13900000001【意向】瓦工', { name: '秦奋', phone: '13900000001', expectJob: '瓦工' }],
  ['赵 一 鸣 13900000001\nzhao @ qq.com', { name: '赵一鸣', email: 'zhao@qq.com' }],
  ['姓名：张三丰（曾用名：张君宝）\n年龄：二十八岁', { name: '张三丰', grade: '二十八岁' }],
  ['姓名：罗敏（女，28岁，性格开朗）', { name: '罗敏', gender: 2, grade: '28岁' }],
  ['姓名：罗  敏      性别：女', { name: '罗敏', gender: 2 }],
  ['姓名：王 小 明 性别：男', { name: '王小明', gender: 1 }],
  ['林悦（Yue Lin）\n采购', { name: '林悦', expectJob: '采购' }],
  ['李娜（Lily）\n采购', { name: '李娜（Lily）' }],
  ['本科\n采购', { name: '' }],
  ['司机', { name: '', expectJob: '司机' }],
  ['李华\n数据分析师（可实习6个月）', { name: '李华', expectJob: '数据分析师（可实习6个月）' }],
  ['李胜男\n采购', { name: '李胜男', expectJob: '采购' }],
  ['刘成长\n采购', { name: '刘成长' }],
  ['安装工\n扎西多吉', { name: '扎西多吉', expectJob: '安装工' }],
  ['Yue Lin (林悦)', { name: 'Yue Lin' }],
  ['【基本资料】姓名：布和\n【求职意向】期望城市：上海', { name: '布和', targetCityName: '上海' }],
  ['郑国栋, 财务经理', { name: '郑国栋', expectJob: '财务经理' }],
  ['李敏\n女 | 1995-03-12 | 南昌', { name: '李敏', gender: 2, birthday: '1995-03-12', nowCityName: '南昌' }],
  ['古丽•买买提 | 上海·未婚', { name: '古丽·买买提', nowCityName: '上海', marriage: '1' }],
  ['古丽．买买提', { name: '古丽·买买提' }],
  ['行政助理\n吃苦耐劳.工作认真', { name: '' }],
  ['姓名：阿依古丽 · 买买提江 性别：女', { name: '阿依古丽·买买提江', gender: 2 }],
  ['姓名：张伟 · 性格开朗', { name: '张伟' }],
  ['Omar Al-Hassan\nomar.al-hassan@student.school-of-medicine.example.edu.cn', { email: 'omar.al-hassan@student.school-of-medicine.example.edu.cn' }],
  ['𠮷田', { name: '𠮷田' }],
  ['姓名：张 𬭎 性别：男', { name: '张𬭎' }],
  ['张小𬭎（男，28岁）', { name: '张小𬭎', gender: 1, grade: '28岁' }],
  ['古丽·买买提的简历', { name: '古丽·买买提' }],
  ['古丽·买买提（女，可出差）', { name: '古丽·买买提', gender: 2 }],
  ['王芳 女（28岁）', { name: '王芳' }],
  ['周宁·护士的简历', { name: '周宁' }],
  ['乌云其木格 | 女 | 蒙古族', { name: '乌云其木格', ethnic: '蒙古族' }],
  ['陈\uE863', { name: '陈䶮' }],
  ['阮氏明玉 NGUYEN THI MINH NGOC\n国际贸易', { name: '阮氏明玉' }],
  ['阮氏明玉（Nguyễn Thị Minh Ngọc）', { name: '阮氏明玉（Nguyễn Thị Minh Ngọc）' }],
  ['姓名：穆罕默德（Muhammad Al-Hassan）', { name: '穆罕默德（Muhammad Al-Hassan）' }],
  ['Maria del Carmen García López', { name: 'Maria del Carmen García López' }],
  ['沈\n雨\n桐\n女\n13800001111', { name: '沈雨桐', gender: 2 }],
  ['Emily\nZhang\nGuangzhou', { name: 'Emily Zhang' }],
  // Xinyi is also the name of a town.
  ['Xinyi Zhao\nShanghai', { name: 'Xinyi Zhao', nowCityName: 'Shanghai' }],
  ['Zhao, Xinyi\nHangzhou Binjiang', { name: 'Zhao, Xinyi', nowCityName: 'Hangzhou' }],
  ['Beijing Chaoyang\nXinyi (Cindy) Zhao', { name: 'Xinyi (Cindy) Zhao', nowCityName: 'Beijing' }],
  ['Xinyi\nZhao\nShanghai', { name: 'Xinyi Zhao', nowCityName: 'Shanghai' }],
  ['赵欣怡\nXinyi Zhao\n上海', { name: '赵欣怡', nowCityName: '上海' }],
  ['Lin Na, Fuzhou', { name: 'Lin Na', nowCityName: 'Fuzhou' }],
  ['李华\n微信：momo_\n邮箱：___li__hua@example.com', { wechat: 'momo_', email: 'li__hua@example.com' }],
  ['Name: __Jane Doe__\n1998-05-01 13812345678 jane@example.com', { name: 'Jane Doe', birthday: '1998-05-01', phone: '13812345678' }],
  ['周子航\n13912340003 | Blog zhouzh.dev', { website: 'zhouzh.dev' }],
  ['周子航\nhttps://www.behance.net/gallery/123456789/city-library-signage', { website: 'https://www.behance.net/gallery/123456789/city-library-signage' }],
  ['Xi\'an, Shaanxi\nWei Chen 13812345678 wei@example.com', { name: 'Wei Chen', nowCityName: 'Xi\'an, Shaanxi' }],
  ['姓    名：徐强        性    别    男\n民    族：汉族        求职意向：出纳 期望月薪6000', { name: '徐强', gender: 1, ethnic: '汉族', expectJob: '出纳', expectSalary: '6000' }],
  ['姓名\n王丽\n学历\n大专\n现住址\n郑州市二七区', { name: '王丽', nowCityName: '郑州' }],
  ['姓名 牛勇 年龄 38 微信/电话 15200000023\n厨师，有10年经验', { name: '牛勇', phone: '15200000023', expectJob: '厨师' }],
  ['本人周婷，女，1986年生', { name: '周婷', birthday: '1986' }],
  ['姓名\t梅兰\n职称\t主管护师\t资格证\t护士证\n资格证\t护士证\n邮箱\tmei@163.com', { name: '梅兰', email: 'mei@163.com' }],
  ['Curriculum Vitae\nName / Surname: Jane Doe\nPersonal Email\tjane@example.com', { name: 'Jane Doe', email: 'jane@example.com' }],
  ['姓名：__梁文忠__  性别：_男_  期望工资：_4500_  微信：_wz_1988_', { name: '梁文忠', gender: 1, expectSalary: '4500', wechat: 'wz_1988' }],
  ['何敏\n求职意向\n门诊护士，杭州，8000-10000元/月，一周内到岗', { name: '何敏', expectJob: '门诊护士', expectSalary: '8000-10000元/月' }],
  ['李华 +(86) 138 1234 5678', { name: '李华', phone: '13812345678' }],
  ['姓名：王芳（+86 138 1234 5678）', { name: '王芳', phone: '13812345678' }],
  ['张 伟   男   13812345678', { name: '张伟', gender: 1, phone: '13812345678' }],
  ['刘 亚 男 （＋86）13812345678\n女', { name: '刘亚男', gender: 2, phone: '13812345678' }],
  ['李华\n工作经历\n2020.03-2023.05 麦田公司 会计\n电话 138 1234 5678', { name: '李华', phone: '13812345678' }],
  ['王芳\n邮箱.........wf@example.com\n籍贯.........江西赣州', { name: '王芳', email: 'wf@example.com', hometown: '江西赣州' }],
  ['王芳\n电话：1 3 9 9 8 8 1 2 3 4 5', { name: '王芳', phone: '13998812345' }],
  ['【王芳】 电话：13998812345\n会计', { name: '王芳', expectJob: '会计' }],
])('reads the person from %j', async (text, basic) => {
  // A number is added as the last line, so each text has at least one contact. Where a row has its
  // own number, the expected phone is that one and not the added 13512345678, so the person's
  // earlier or labelled number has to win.
  expect((await readResume(Buffer.from(`${text}\n13512345678`), 'a.txt')).basic).toMatchObject(basic)
})

// Nothing announces the work here, so the line itself must show that it is a job. The rows also
// test short dates: 07/09—12/09 means 2007-09 to 2012-09, with the year first, and 18年到20年 gets
// the century added.
it.each([
  ['2009/1–至今，西安交通大学材料学院，教授', { companyName: '西安交通大学材料学院', jobName: '教授', startTime: '2009-01', ifNow: 1 }],
  ['07/09—12/09 临工集团 装配工', { companyName: '临工集团', jobName: '装配工', startTime: '2007-09', endTime: '2012-09' }],
  ['18年到20年 苏州电子厂 操作工', { companyName: '苏州电子厂', jobName: '操作工', startTime: '2018', endTime: '2020' }],
  ['2018年到20年 海底捞 服务员', { companyName: '海底捞', startTime: '2018', endTime: '2020' }],
  ['实习：2025年7月-2025年12月 顺达汽修厂 学徒\n有健康证', { companyName: '顺达汽修厂', jobName: '学徒', startTime: '2025-07', jobDescription: '<p>有健康证</p>' }],
  ['开始时间\t结束时间\t单位\t职务\t离职原因\n2012.3\t2024.5\t麦田公司\t店长', { companyName: '麦田公司', jobName: '店长', startTime: '2012-03', endTime: '2024-05' }],
  ['2021.07-2023.03 麦田公司 用户研究\n访谈用户', { companyName: '麦田公司', jobName: '用户研究', jobDescription: '<p>访谈用户</p>' }],
  ['2012.03-2024.05 麦田公司 店长\n2011.11 国家奖学金', { companyName: '麦田公司', jobName: '店长' }],
  ['2012年8月至今，在麦田公司担任店长，带8个人。', { companyName: '麦田公司', jobName: '店长', jobDescription: '<p>带8个人。</p>' }],
  ['2022.07-2023.05 麦田公司 QS专员\n巡检', { companyName: '麦田公司', jobName: 'QS专员' }],
  ['2025.07-2025.09 H&M 会计助理\n对账', { companyName: 'H&M', jobName: '会计助理' }],
  ['2025.07-2025.09 EY 审计实习生\n对账', { companyName: 'EY', jobName: '审计实习生' }],
  ['2025.07-2025.09 Unity 开发工程师\n画图', { companyName: '', jobName: 'Unity 开发工程师' }],
  ['2026.05-2026.08 毕马威 KPMG\nData Analyst Intern 数据分析实习生\n清洗交易记录', { companyName: '毕马威 KPMG', jobName: 'Data Analyst Intern 数据分析实习生' }],
])('finds work without a heading in %j', async (text, practice) => {
  // The expected job is put into an array, so there must be exactly one. That matters for the row
  // in which a scholarship with a month follows the job, since the scholarship must not become a
  // second one.
  expect((await readResume(Buffer.from(`李华\n13812345678\n${text}`), 'a.txt')).info.practice).toMatchObject([practice])
})

// The line has commas, points, initials and a year, which elsewhere part facts or give dates. In a
// list of papers it must come back unchanged in one paragraph.
it('keeps a citation as it was written', async () => {
  const paper = 'Chen S., Li W. Quantum Transport. Phys. Rev. B, 2021'
  const { info } = await readResume(Buffer.from(`李华\n13812345678\n论文成果\n${paper}`), 'a.txt')
  expect(info.research).toMatchObject([{ researchDescription: `<p>${paper}</p>` }])
})

// MA is a state behind a town and a degree behind a subject, and both occur in this text. The
// number has eight figures behind the code of another place, and keeps its brackets and its hyphen
// instead of being reduced to figures.
it('distinguishes degrees from places, and foreign phone numbers from Chinese ones', async () => {
  const text = 'Jane Doe\nTel: (+852) 9123-4567, jane@example.com\nEducation\nTufts University, Medford, MA   2016 – 2020\nEconomics, BA\nBoston College, Boston, MA   2020 – 2022\nUrban Planning, MA'
  const { basic, info } = await readResume(Buffer.from(text), 'a.txt')
  expect(basic.phone).toBe('(+852) 9123-4567')
  // The number is followed by an age with only a blank between them. The pattern for foreign
  // numbers in phones.ts lets further groups follow only if they have at least three figures: it
  // takes 9123 and 4567, but stops before 22, which remains for the age.
  const abroad = await readResume(Buffer.from('李华 女 +852 9123 4567 22岁\n自我评价\n踏实'), 'a.txt')
  expect(abroad.basic).toEqual({ name: '李华', gender: 2, phone: '+852 9123 4567', grade: '22岁' })
  // In the first job the place is behind the employer. In the second, the line with the dates has
  // only a place, which must become the city and not the employer, since the company is named in
  // the line below.
  const work = 'Jane Doe\n+49 151 23456789\nExperience\nSiemens, Germany   2020 – 2022\nAnalyst, Gas Turbines\nSlough, UK   2018 – 2020\nHuawei Co., ltd.\nAnalyst'
  expect((await readResume(Buffer.from(work), 'a.txt')).info.practice).toMatchObject([
    { companyName: 'Siemens', city: 'Germany', jobName: 'Analyst' },
    { city: 'Slough, UK', jobName: 'Analyst' },
  ])
  // In each school the MA behind the town goes to the city. Only the one behind Urban Planning is
  // a degree, with the value 5, while BA gives 4.
  expect(info.education).toMatchObject([
    { schoolName: 'Tufts University', city: 'Medford, MA', specialtyName: 'Economics', educationBackground: 4 },
    { schoolName: 'Boston College', city: 'Boston, MA', specialtyName: 'Urban Planning', educationBackground: 5 },
  ])
})

// Titles are indented, spread with two blanks between the characters and end with a colon, but
// must still be recognized. The contacts follow the summary directly, without a title, and have to
// be taken out of it.
it('finds indented and spread headings, and contacts at the end', async () => {
  const text = '       张三\n窗体顶端\n   工  作  经  历 ：\n   2020.07-2022.08   招商银行   客户经理\n   自 我 评 价\n   踏实肯干。\n   联系电话：13912345678\n   邮箱：zhangsan@163.com\n   现居住地：南京'
  expect(await readResume(Buffer.from(text), 'a.txt')).toMatchObject({
    basic: { name: '张三', phone: '13912345678', email: 'zhangsan@163.com', nowCityName: '南京' },
    info: { practice: [{ companyName: '招商银行' }], personal: [{ description: '<p>踏实肯干。</p>' }] },
  })
  // Short lines below a title could be titles themselves. 文案撰写 and 活动组织 are skills and stay in the
  // description, while 证书 ends it and begins the next section.
  const skilled = await readResume(Buffer.from('李华\n13512345678\n技能\n文案撰写\n活动组织\n证书\n英语四级'), '简历.txt')
  expect(skilled.info.skill).toMatchObject([{ description: '<p>文案撰写</p><p>活动组织</p>' }])
})

// Some names are also names of towns. Here the first line is such a name, and a real city follows
// two lines later, so the place in the document and the other facts decide which is which.
it('distinguishes a person from a town of the same name', async () => {
  const { basic } = await readResume(Buffer.from('周宁\n13512345678\n上海\n教育背景\n2018.09-2022.06 江南大学'), '简历模板.txt')
  expect(basic).toMatchObject({ name: '周宁', nowCityName: '上海' })
  // If the text has no name, the name of the file can give it. In the other calls the file is
  // called 简历 or 简历模板, which isn't a person.
  const named = await readResume(Buffer.from('数据分析 SQL Python\n13512345678'), '李华.txt')
  expect(named.basic.name).toBe('李华')
  // The employer's name is also that of a town, and the school's name begins with a city. Neither
  // says where the person lives, so no city may be set. The name is found on the second line,
  // behind the wanted job.
  const other = await readResume(Buffer.from('销售代表\n王文昌 男 28岁\n西昌学院\n13512345678\n工作经历\n2020.09-2022.06 万宁 店长'), '简历.txt')
  expect(other).toMatchObject({ basic: { name: '王文昌' }, info: { education: [{ schoolName: '西昌学院' }] } })
  expect(other.basic.nowCityName).toBeFalsy()
  // Blanks within a value can belong to it or part it. The province and the city of 籍贯 stay
  // together, but 汉族 behind them is a different fact and goes to ethnic. Two wanted cities are
  // kept as they were written.
  const parted = await readResume(Buffer.from('李华\n13512345678\n籍贯：湖南 长沙 汉族\n意向城市：北京 上海'), '简历.txt')
  expect(parted.basic).toMatchObject({ hometown: '湖南 长沙', ethnic: '汉族', targetCityName: '北京 上海' })
})

// The label says 微信, but the value has the form of a mobile number, and the resume has no other.
// The number behind QQ has eight figures and must not be chosen.
it('uses the phone number after 微信 if there is no other', async () => {
  const { basic } = await readResume(Buffer.from('李华\n微信 13512345678 QQ 12345678\n工作经历\n2020.09-2022.06 麦田公司 店长'), '简历.txt')
  expect(basic.phone).toBe('13512345678')
})

// The last lines have their title and their content in one line, joined by a colon. They look like
// details of the club above them, but each has to begin its own section.
it('single lines after the last school or club don\'t belong to it', async () => {
  const lines = ['李勇', '求职意向：面点师 / 厨师', '教育经历', '2023.09-2026.06 成都七中 高中', '校园经历', '2024.09-2024.11 校运动会 志愿者']
  const more = ['证书：中式面点师、健康证（2024年5月）', '特长：粤菜、冷菜拼盘', '自我评价：手脚快，能上早班']
  const { basic, info } = await readResume(Buffer.from([...lines, ...more].join('\n')), 'a.txt')
  expect(basic.expectJob).toBe('面点师、厨师')
  // A month in brackets belongs only to the certificate directly before it: 健康证 gets 2024-05, and
  // the first certificate has an empty gmtGet. The title itself isn't repeated in any of the
  // descriptions.
  expect(info).toMatchObject({
    education: [{ schoolName: '成都七中', educationBackground: 2 }],
    schoolyard: [{ activityName: '校运动会', roleInActivity: '志愿者' }],
    cert: [{ cert: '中式面点师', gmtGet: '' }, { cert: '健康证', gmtGet: '2024-05' }],
    skill: [{ description: '<p>粤菜、冷菜拼盘</p>' }],
    personal: [{ description: '<p>手脚快，能上早班</p>' }],
  })
})

// The mark 1、 is directly before a year, so 1、2014-2018 has to be read as a number in a list and a
// period. The certificates follow the last job in a line of their own and must not be added to its
// description.
it('numbered jobs without a heading are jobs, not companies called 1', async () => {
  const lines = ['孙丽', '13622223333', '1、2014-2018 义乌小商品城 营业员', '卖饰品', '2、2018-2024 杭州衣恋服饰有限公司 客服', '证书：健康证、驾驶证C1']
  const { info } = await readResume(Buffer.from(lines.join('\n')), 'a.txt')
  expect(info).toMatchObject({
    practice: [{ companyName: '义乌小商品城', jobName: '营业员' }, { companyName: '杭州衣恋服饰有限公司', jobName: '客服' }],
    cert: [{ cert: '健康证' }, { cert: '驾驶证C1' }],
  })
})

// A fact is assigned by what it says and not only by the section above it. The courses and the GPA
// come after the certificates and still go to the school, while the language grade stays with the
// certificates. In 5、6年级 the first figure is part of the text, so it must not be cut off like the
// mark of a list.
it('facts about a school after its certificates belong to the school, and 5、6年级 is no numbered line', async () => {
  const lines = ['田英', '13800002223', '工作经历', '2015.09-2023.06 东关小学 教师', '5、6年级语文教学']
  const more = ['教育经历', '2011.09-2015.06 洛阳师范学院 汉语言文学 本科', '证书：教师资格证', '普通话：二级甲等', '主修课程：古代汉语、写作', 'GPA：3.6/4.0']
  expect((await readResume(Buffer.from([...lines, ...more].join('\n')), 'a.txt')).info).toMatchObject({
    practice: [{ jobDescription: '<p>5、6年级语文教学</p>' }],
    education: [{ honor: '<p>主修课程：古代汉语、写作</p><p>GPA：3.6/4.0</p>' }],
    cert: [{ cert: '教师资格证' }, { cert: '普通话：二级甲等' }],
  })
})

// The text has three phone numbers, and two of them follow relatives. The person's own is in a
// line that begins with the marital status. The papers are written in simplified and traditional
// characters, with and without a label.
it('leaves out what only concerns employers, and the contacts of other people', async () => {
  const lines = [
    '李华，女，身份证420101199001010011',
    '残疾人证号：42010119900101001143',
    '紧急联系人：李建国 电话 13900000003',
    '父亲：李建国 母亲：王芳 电话：13900000002',
    '婚姻状况：离异',
    '离异，手机13900000001',
    '有两个孩子',
  ]
  const papers = ['护照号：EJ1234567', '證件：港澳居民來往內地通行證（回鄉證）H12345678', '往来港澳通行证 C12345678']
  const more = ['工作经历', '2016.03-2017.05 麦田公司 店长', '排班', '离职原因：和老板吵架', '证明人：张三 13900000004', '月薪5000，带徒弟', '公司性质：外企；下属：3人']
  const { basic, info } = await readResume(Buffer.from([...lines, ...papers, ...more].join('\n')), 'a.txt')
  expect(basic).toEqual({ name: '李华', gender: 2, phone: '13900000001' })
  // toEqual leaves no place for a summary, so the identity numbers, the relatives and the children
  // must be gone completely. Lines are cleaned part by part: of 月薪5000，带徒弟 the second half is
  // kept. The last line stays whole, because the size of the team is a part of the work.
  expect(info).toEqual({ practice: [expect.objectContaining({ jobName: '店长', jobDescription: '<p>排班</p><p>带徒弟</p><p>公司性质：外企；下属：3人</p>' })] })
  // If there is only one phone number, it is the person's own, even beside a relative.
  const only = await readResume(Buffer.from('李华，配偶：李强，13900000001'), 'a.txt')
  expect(only.basic).toEqual({ name: '李华', phone: '13900000001' })
  // A child is mentioned here, too, but the line says that the person can travel for work. It is
  // therefore kept as a whole, in contrast to 有两个孩子 above.
  const atHome = await readResume(Buffer.from('李华\n13900000001\n孩子已上大学，可长期出差'), 'a.txt')
  expect(atHome.info).toEqual({ personal: [{ description: '<p>孩子已上大学，可长期出差</p>' }] })
})

// The three schools write their dates in three ways: in brackets behind the school, as a range,
// and behind the word Expected. The entries also differ in their order, since the degree is before
// the school in two of them and behind it in the last.
it('the time at a school ends at its own expected date, and not at that of the next school', async () => {
  const master = 'Jane Doe\n+1 647 555 0182\nEducation\nMSc Finance, Imperial College London (expected Sep 2027)'
  const text = `${master}\nBachelor of Commerce, Accounting, 2022 – 2025\nUniversity of Toronto   Expected June 2022\nCertificate in Law`
  // The first entry has no period, only an expected month, and the next line already has the range
  // of another school. So 2027-09 must be its end and not 2025. The last line, a certificate, is
  // no fourth school.
  expect((await readResume(Buffer.from(text), 'a.txt')).info.education).toMatchObject([
    { schoolName: 'Imperial College London', specialtyName: 'Finance', endTime: '2027-09' },
    { endTime: '2025' },
    { schoolName: 'University of Toronto', endTime: '2022-06' },
  ])
})

// Labels such as 地址 or GitHub usually introduce personal details, but within an entry they
// describe the entry. Lines like 性别 and 现居住地 can't be about a project, so they are taken from the
// same place for the person.
it('the website of a project and the address of an employer aren\'t the person\'s', async () => {
  const project = ['项目经历', '2022.03-2022.06 校园拼单 组长', 'GitHub：https://github.com/lihua/buy', '共三人', '性别：女', '现居住地：南京']
  const work = ['工作经历', '2020.03-2021.05 麦田公司 会计', '地址：上海', '记账']
  const { basic, info } = await readResume(Buffer.from(['李华', '13800002225', ...project, ...work].join('\n')), 'a.txt')
  // An exact comparison is needed because the point is what must be missing: there is no website,
  // and the city is the one behind 现居住地 rather than the employer's address.
  expect(basic).toEqual({ name: '李华', phone: '13800002225', gender: 2, nowCityName: '南京' })
  expect(info).toMatchObject({
    project: [{ projectDescription: '<p>GitHub：https://github.com/lihua/buy</p><p>共三人</p>' }],
    practice: [{ jobDescription: '<p>地址：上海</p><p>记账</p>' }],
  })
})

// The titles and labels are in traditional characters and must be understood like the simplified
// ones. The names of the person, the school and the employer have to come back as they were
// written, not converted.
it('reads a resume in traditional characters, and keeps them', async () => {
  const lines = ['何俊賢', '性別：男', '教育經歷', '2023.09-2027.06 暨南大學 國際貿易 本科', '實習經歷', '2026.07-2026.08 中國銀行 實習生']
  expect(await readResume(Buffer.from(lines.join('\n')), 'a.txt')).toMatchObject({
    basic: { name: '何俊賢', gender: 1 },
    info: { education: [{ schoolName: '暨南大學', specialtyName: '國際貿易' }], practice: [{ companyName: '中國銀行', jobName: '實習生' }] },
  })
})

// The text begins with a byte order mark, which in UTF-16 shows the order of the bytes. In both
// encodings it must not become a part of the name. The replacement character at the end stands for
// a byte that couldn't be read, and must not make the whole text count as another encoding.
it('reads UTF-16, and a text with a broken character', async () => {
  const text = '\uFEFF王丽\n13800002226\n自我评价\n踏实\uFFFD'
  for (const code of ['utf16le', 'utf8'] as const)
    expect((await readResume(Buffer.from(text, code), 'a.txt')).basic).toEqual({ name: '王丽', phone: '13800002226' })
})

// No title separates the last job from the certificates and the remark below them. The description
// must end after its first line, and the other two lines go to different sections.
it('certificates in a line after the last job don\'t belong to it', async () => {
  const lines = ['周德福', '18900002225', '2016.9-2022.12 河畔面馆 厨师', '一天卖300碗', '健康证，中式烹调师（四级）2013年考的', '不抽烟，能吃苦']
  expect((await readResume(Buffer.from(lines.join('\n')), 'a.txt')).info).toMatchObject({
    practice: [{ jobDescription: '<p>一天卖300碗</p>' }],
    cert: [{ cert: '健康证' }, { cert: '中式烹调师（四级）', gmtGet: '2013' }],
    personal: [{ description: '<p>不抽烟，能吃苦</p>' }],
  })
  // The job has no description of its own, so the line directly below it could easily be taken for
  // one. It lists nothing but certificates, and the empty jobDescription proves that it was read
  // as such.
  const nurse = ['李梅', '18900002226', '2016.9-2022.12 河畔医院 护士', '护士执业证、CPR证书、普通话二级甲等']
  const { practice, cert } = (await readResume(Buffer.from(nurse.join('\n')), 'a.txt')).info
  expect([practice, cert]).toMatchObject([[{ jobDescription: '' }], [{ cert: '护士执业证' }, { cert: 'CPR证书' }, { cert: '普通话二级甲等' }]])
})

// A year in brackets is the date of the certificate before it, but in 2023年度优秀员工 it belongs to the
// name of the award and must stay there. 学历：初中 stands below a job and has to leave its description
// empty.
it('each certificate has its own year, an award keeps the year in its name, and 初中 is kept', async () => {
  const lines = ['李兵', '13800002224', '工作经历', '2016.09-2021.09 陆军某部 义务兵', '学历：初中']
  const more = ['证书', '初级会计职称（2019）、中级会计职称（2022）', '2023年度优秀员工', '兴趣爱好：钢琴、舞蹈']
  expect((await readResume(Buffer.from([...lines, ...more].join('\n')), 'a.txt')).info).toMatchObject({
    practice: [{ companyName: '陆军某部', jobName: '义务兵', jobDescription: '' }],
    cert: [{ cert: '初级会计职称', gmtGet: '2019' }, { cert: '中级会计职称', gmtGet: '2022' }, { cert: '2023年度优秀员工' }],
    education: [{ schoolName: '初中' }],
    skill: [{ description: '<p>钢琴、舞蹈</p>' }],
  })
})

// As the value of 学历 the word means a degree, with the same value 4 that 本科 has. It ends like the
// name of a university, so the test asks for an empty schoolName.
it('大学 as a degree isn\'t the name of a school', async () => {
  const { info } = await readResume(Buffer.from('王丽\n13800002226\n学历：大学\n工作经历\n2019.3-2023.5 永辉超市 收银员'), 'a.txt')
  expect(info.education).toMatchObject([{ schoolName: '', educationBackground: 4 }])
})

// Behind the employer and the job, the rest of the line is the work that was done, as in 负责分拣.
// UI设计师 must not be split between its Latin and its Chinese part. Some lines name a job in a
// household without an employer, and there companyName has to be empty.
it('reads a description in the same line as its job, and a job in the same line as its title', async () => {
  const lines = ['何勇', '13800002225', '退伍军人 共产党员', '工作经历：2018.03-2020.05 永辉超市 理货员 补货、盘点']
  const more = ['2017.01-2017.08 腾讯 UI设计师', '2016.10-2016.12 京东物流 分拣员 负责分拣', '2010年-2016年 住家保姆', '照顾老人', '2008.03-2009.12 月嫂']
  // The last line has a label for the degree, but goes on with a school, a subject and a period.
  // It must make a full entry in education instead of a further job or a degree without a school.
  const { basic, info } = await readResume(Buffer.from([...lines, ...more, '学历：中专 桐乡职业技术学校 机电 2009.09-2012.06'].join('\n')), 'a.txt')
  expect(basic).toEqual({ name: '何勇', phone: '13800002225', politicalStatus: '1' })
  expect(info).toMatchObject({
    practice: [
      { companyName: '永辉超市', bumenName: '', jobName: '理货员', jobDescription: '<p>补货、盘点</p>' },
      { companyName: '腾讯', jobName: 'UI设计师' },
      { companyName: '京东物流', jobName: '分拣员', jobDescription: '<p>负责分拣</p>' },
      { companyName: '', jobName: '住家保姆', startTime: '2010', endTime: '2016', jobDescription: '<p>照顾老人</p>' },
      { companyName: '', jobName: '月嫂', startTime: '2008-03', endTime: '2009-12' },
    ],
    education: [{ schoolName: '桐乡职业技术学校', specialtyName: '机电', startTime: '2009-09' }],
  })
})

// The brackets follow the degree immediately. They must not hide it, so 硕士 is still read as 5, and
// a remark such as the GPA is kept with its brackets in honor. In the research, the title is long
// and has no employer, and only the last words are the role.
it('reads a degree with a supervisor in brackets, and a role in research', async () => {
  const lines = ['周可', '17766665555', '教育背景', '2022.09-至今 中国药科大学 药物化学 硕士（导师：李明教授）']
  const more = ['2018.09-2022.06 江南大学 药学 本科（GPA：3.7/4.0）', '科研经历', '2023.03-至今 激酶抑制剂的设计与合成 主要参与人']
  expect((await readResume(Buffer.from([...lines, ...more].join('\n')), 'a.txt')).info).toMatchObject({
    education: [{ schoolName: '中国药科大学', specialtyName: '药物化学', educationBackground: 5, startTime: '2022-09', ifNow: 1 }, { honor: '<p>（GPA：3.7/4.0）</p>' }],
    research: [{ researchName: '激酶抑制剂的设计与合成', roleInResearch: '主要参与人', startTime: '2023-03' }],
  })
  // 大三 tells the year of study and not a subject or a degree. The school has neither a title nor
  // dates, and must still be found above the section for internships.
  const { info } = await readResume(Buffer.from('周可\n17766665555\n山东大学 社会学 大三\n实习经历\n2025.07-2025.08 麦田公司 实习生'), 'a.txt')
  expect(info.education).toMatchObject([{ schoolName: '山东大学', specialtyName: '社会学' }])
})

// The entry begins with its employer, and the dates come a line later. Since nothing before it
// announces the work, a reading that starts a job at its dates would lose the company.
it('reads a first employer that is above its dates and has no heading', async () => {
  const lines = ['何丽', '13500002222', '工作单位：正泰五金厂', '时间：2008年7月—2015年3月', '职务：出纳']
  const { info } = await readResume(Buffer.from(lines.join('\n')), 'a.txt')
  expect(info.practice).toMatchObject([{ companyName: '正泰五金厂', jobName: '出纳', startTime: '2008-07' }])
})

// Each piece is repeated until the text has 300,000 characters, for example '![' 150,000 times and
// '18 号 ' 60,000 times. Such runs are where a regular expression that tries many ways to match
// takes a time that grows with the square of the length or faster.
it.each(['![', 'a\t', '、', '18 号 ', '本科，\n'])('a long text of %j doesn\'t take forever', async (piece) => {
  // CPU time doesn't depend on what else the machine does.
  const start = process.cpuUsage()
  await readResume(Buffer.from(`# 李华\n13812345678\n## 工作经历\n${piece.repeat(300_000 / piece.length)}`), 'a.txt')
  // Given an earlier reading, cpuUsage returns the difference to it in microseconds, so the
  // division by 1000 gives milliseconds, and the limit is four seconds. Only the time in user code
  // is counted.
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(4000)
})

// Each kind of failure has a message of its own, since the user can do something different about
// each: a text without a resume, a file that can't be opened, a page without text, a text without
// readable characters and an unknown format.
it('refuses files without a resume', async () => {
  await expect(readResume(Buffer.from('你好'), 'a.txt')).rejects.toThrow('简历解析出错')
  await expect(readResume(Buffer.from('%PDF broken'), 'a.pdf')).rejects.toThrow('无法打开这个PDF')
  // This is a PDF with a correct structure but a page without any content, as a scan without
  // recognized text would appear. It has to be told apart from the broken file above, which can't
  // be opened at all.
  const scan = '%PDF-1.4\n1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj\n2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj\n3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 9 9]>>endobj\ntrailer<</Root 1 0 R>>'
  await expect(readResume(Buffer.from(scan), 'a.pdf')).rejects.toThrow('没有认出文字')
  // The page gets a text in a font that has no table from its codes to characters. The codes 1, 2
  // and 3 can be drawn, but not translated, so there is text and yet nothing to read. The
  // replacement repeats /MediaBox at its end, because the search removes it, and the blanks after
  // ET fill the stream up to the 40 bytes that Length states.
  const nameless = scan.replace('/MediaBox', '/Contents 4 0 R/Resources<</Font<</F<</Type/Font/Subtype/Type0/BaseFont/A/Encoding/Identity-H/DescendantFonts[<</Type/Font/Subtype/CIDFontType2/BaseFont/A/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>/FontDescriptor<</Type/FontDescriptor/FontName/A/Flags 4>>>>]>>>>>>/MediaBox')
    .replace('trailer', '4 0 obj<</Length 40>>stream\nBT /F 9 Tf 1 1 Td <000100020003> Tj ET    \nendstream endobj\ntrailer')
  await expect(readResume(Buffer.from(nameless), 'a.pdf')).rejects.toThrow('文字无法识别')
  // The file is empty as well, but the message is the one about the format, so the ending .doc
  // decides before anything is said about the content.
  await expect(readResume(Buffer.from(''), 'a.doc')).rejects.toThrow('暂不支持此格式')
})

// A title may have a number, brackets, a translation or a second subject, and with two subjects
// the first decides, as in Education & Training. The last four aren't titles of sections: a
// sentence, an unknown combination, a label within a job, and a title with its content behind it.
it.each([
  ['二、教育背景', 'education'],
  ['【项目经验】', 'project'],
  ['工作经历 WORK EXPERIENCE', 'practice'],
  ['Honors & Awards', 'cert'],
  ['技能/证书及其他', 'skill'],
  ['获奖证书', 'cert'],
  ['自我鉴定', 'personal'],
  ['社会实践与社团', 'schoolyard'],
  ['Education & Training', 'education'],
  ['工作细致，责任心强', undefined],
  ['社会工作', undefined],
  ['工作描述：', undefined],
  ['技能：Python', undefined],
])('the topic of %s is %s', (text, topic) => expect(topicOf(text)).toBe(topic))

// Of the degrees only the ticked one counts, so 高中 gives the value 2. Two jobs in one line are
// parted by a semicolon and two awards by a comma, where each part has its own date. The line
// about the wanted job and pay must not become the description of the last job.
it('reads ticked answers, and several jobs or awards in one line', async () => {
  const lines = ['本人姓荆，荆大勇，41岁', '学历：□初中 ☑高中 □大专', '13800002226', '工作经历', '2008-2015 天地伟业 话务员；2015-2023 海尔 客服']
  const more = ['想找客服，3500以上', '荣誉', '2007年优秀士兵，2019年公司先进个人', '5.4优秀团员', '4.3D打印大赛']
  const { basic, info } = await readResume(Buffer.from([...lines, ...more].join('\n')), 'a.txt')
  expect(basic.name).toBe('荆大勇')
  // A figure with a point at the start is read in two ways. In 5.4优秀团员 it is part of the name and
  // stays, while in 4.3D打印大赛 the 4. is the number of the line and goes, and 3D remains together.
  expect(info).toMatchObject({
    education: [{ educationBackground: 2 }],
    practice: [{ companyName: '天地伟业', jobDescription: '' }, { companyName: '海尔', jobName: '客服', jobDescription: '' }],
    cert: [{ cert: '优秀士兵', gmtGet: '2007' }, { cert: '公司先进个人', gmtGet: '2019' }, { cert: '5.4优秀团员' }, { cert: '3D打印大赛' }],
  })
})

// Without dates, the line below the job has to be recognized as work, although it contains a word
// for people with a job, 收银员. In the awards, 2018年 stands behind a comma and still belongs to the
// certificate before it. The year at the end of the last line is only for the second of its two.
it('a job without dates keeps its employer if its text mentions colleagues, and an award keeps its date', async () => {
  const lines = ['吴琳', '13800002226', '工作经历', '永辉超市 店长', '带领6名收银员，负责排班', '证书', '中式烹调师高级，2018年；健康证', '驾驶证C1，茶艺师（四级）2013年考的']
  expect((await readResume(Buffer.from(lines.join('\n')), 'a.txt')).info).toMatchObject({
    practice: [{ companyName: '永辉超市', jobName: '店长' }],
    cert: [{ cert: '中式烹调师高级', gmtGet: '2018' }, { cert: '健康证', gmtGet: '' }, { cert: '驾驶证C1' }, { cert: '茶艺师（四级）', gmtGet: '2013' }],
  })
})
