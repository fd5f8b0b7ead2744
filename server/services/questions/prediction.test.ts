/*
 * Runs the question generators on sample resumes and on small resumes written for one situation
 * each, and checks the wording of what comes back. The targets `job` and `school` are defaults
 * that single cases override, and `ask` adds the digest of the resume and a fixed date. Where one
 * set would show too little, a test asks for several sets in a row and passes the earlier
 * questions as `asked`, so that later sets must use other questions. Most checks are patterns:
 * some must match at least one question, others none.
 */
import type { PredictionFacts } from './prediction'
import { resumeDigest } from '@domain/resumes/resumeDigest'
import { asResume, samples } from '@domain/resumes/samples'
import { describe, expect, it } from 'vitest'
import { interviewParts, questionTemplates } from './content'
import { practiceQuestions, predictQuestions } from './prediction'

/**
 * Has a heading for duties and one for requirements, and mixes a degree, tools and a soft skill.
 * Cases that would be disturbed by these lines set their own `description` or an empty one.
 */
const description
  = '岗位职责：\n1、负责日常数据整理\n任职要求：\n1、本科及以上学历\n2、熟练使用Excel，了解数据库\n3、具备良好的沟通能力，能够跨部门推进'
const job = {
  jobName: '数据分析师',
  companyName: '木棉出行',
  schoolName: '',
  description,
  workYear: '1年以内',
  inEnglish: false,
}
/**
 * For a school, the name stands in both `companyName` and `schoolName`, and `jobName` is empty.
 * The cases of pupils and graduate studies below have the same shape.
 */
const school = {
  jobName: '',
  companyName: '南方大学',
  schoolName: '南方大学',
  description: '',
  workYear: '研究生面试',
  inEnglish: false,
}

/**
 * The samples are full resumes. The two short ones check that a set can still be filled, and still
 * differs from others, when there is hardly anything to quote.
 */
const resumes = [
  ...samples.map(sample => asResume(sample, {} as any).resume as any),
  // Two resumes that only contain a school and a major.
  ...[
    ['甲大学', '历史学'],
    ['乙大学', '生物科学'],
  ].map(([schoolName, specialtyName]) => ({ info: [{ education: [{ schoolName, specialtyName }] }] })),
]
/**
 * The digest is made from the first entry of `info`, so each resume needs at least one. The date
 * is fixed because questions depend on how long ago something ended. `target` is spread last and
 * can replace any of the defaults, including `asked`.
 */
const ask = (resume: any, target: Partial<PredictionFacts>) =>
  predictQuestions({
    resume,
    resumeInfo: resumeDigest(resume.info[0]),
    asked: [],
    today: '2026-03-01',
    ...target,
  } as PredictionFacts)

describe.each([
  ['a job', job],
  ['a school', school],
  ['a job, in English', { ...job, inEnglish: true }],
])('for %s', (_, target) => {
  // Made once while the tests are collected, and shared by the three tests below, which must not
  // change the sets. An exception here breaks the collection instead of failing a single test.
  const sets = resumes.map(resume => ask(resume, target))

  it('a set has twelve questions without unfilled placeholders', () => {
    for (const set of sets) {
      // Counts different questions, so a set of twelve with a repeated one fails.
      expect(new Set(set.map(({ question }) => question)).size).toBe(12)
      // Empty quotation marks are a sign of a template that was filled with an empty value.
      for (const { question, suggest } of set)
        expect(`${question}${suggest}`).not.toMatch(/[{}]|undefined|NaN|Infinity|“”|""/)
    }
  })

  it('different resumes get different questions for the same target', () => {
    // Compares each set only with those after it, so that each pair counts once: sets A, B and C
    // give the pairs AB, AC and BC.
    const shared = sets.flatMap((set, index) =>
      sets
        .slice(index + 1)
        .map(other => set.filter(({ question }) => other.some(asked => asked.question === question)).length),
    )
    // Resumes may only share the opening, the end and the questions about the job.
    expect(Math.max(...shared)).toBeLessThanOrEqual(6)
    // A single pair may share up to six questions, but the average over all pairs must stay below
    // two.
    expect(shared.reduce((sum, count) => sum + count, 0) / shared.length).toBeLessThan(2)
  })

  it('questions are only repeated if there are no new ones', () => {
    const asked = sets[0].map(({ question }) => question)
    // The second set must avoid all questions of the first, so this also needs enough questions
    // for two sets about the first sample.
    expect(ask(resumes[0], { ...target, asked }).filter(({ question }) => asked.includes(question))).toEqual([])
  })
})

/**
 * The start is the same for everyone. A case in which it matters overrides it, like the student
 * with the summer job, who starts in 2023-09.
 */
const studies = (specialtyName: string, endTime: string) => [
  { schoolName: '江南大学', specialtyName, startTime: '2006-09', endTime, educationBackground: 4 },
]

// Each case has a name, the resume's `info`, changes to the `job` target, patterns that must each
// match some question, and one pattern that no question may match. An empty list of patterns
// leaves only the last check. Time is measured from the fixed date: the bank clerk's job ended in
// 2020-06, which is five full years before 2026-03-01, so the question must say 停了 5 年, although
// the resume has an entry for the years at home.
it.each<[string, object, Partial<PredictionFacts>, RegExp[], RegExp]>([
  [
    'a nurse who was promoted',
    {
      practice: [
        { companyName: '市一院', jobName: '护士长', startTime: '2024-07', ifNow: 1 },
        { companyName: '市一院', jobName: '护士', startTime: '2019-07', endTime: '2024-06' },
      ],
      skillOrCert: [{ customName: '技能', skillorcertInfoEntityList: [{ name: '护士执业证书' }, { name: '护考已过' }, { name: 'C1' }] }],
    },
    { jobName: '护士', description: '1、5年以上临床经验' },
    [/给药|输液|采血|病人|输血|心肺|抢救/, /“临床经验”/],
    /离开|会护士执业|护考|C1|没有实习|空白/,
  ],
  [
    'a bookkeeper whose dates are only years',
    {
      practice: [
        { companyName: '江城五金', jobName: '会计', startTime: '2025', ifNow: 1 },
        { companyName: '麦田公司', jobName: '会计', startTime: '2020', endTime: '2024' },
      ],
    },
    { jobName: '会计', description: '' },
    [/江城五金|麦田公司/],
    /没有新的经历/,
  ],
  [
    'an applicant who returns to work after years',
    {
      education: studies('会计学', '2010-06'),
      practice: [
        { companyName: '全职照顾家庭', startTime: '2020-07', endTime: '2025-12' },
        { companyName: '工商银行', jobName: '银行柜员', startTime: '2010-07', endTime: '2020-06' },
      ],
    },
    { jobName: '会计师', workYear: '10年以上' },
    [/折旧|税|账|发票|利润|费用/, /银行柜员.+会计师|工商银行/, /停了 5 年，为什么现在决定回来/],
    /还没有找到|毕业 \d|读研|考公务员|照顾|读会计学时/,
  ],
  [
    'an applicant with years of work whose school still has the end date 至今',
    {
      education: [{ schoolName: '南方大学', specialtyName: '历史学', educationBackground: 4, startTime: '2018-09', ifNow: 1 }],
      practice: [{ companyName: '江城银行', jobName: '数据分析师', startTime: '2022-07', ifNow: 1 }],
    },
    { workYear: '3-5年', description: '' },
    [/SQL/],
    /考公务员|老师和同学|读研/,
  ],
  [
    'a student who has had a summer job',
    {
      education: studies('高铁乘务', '2026-06').map(school => ({ ...school, startTime: '2023-09' })),
      practice: [{ companyName: '蜜糖茶饮', jobName: '店员', startTime: '2025-07', endTime: '2025-08' }, { companyName: '无', jobName: '无' }],
      project: [{ projectName: '无' }],
      skillOrCert: [{ customName: '技能', skillorcertInfoEntityList: [{ name: '无' }] }],
    },
    { jobName: '客服', workYear: '在校生' },
    [/做店员时练出来/],
    /转做|为什么离开|^无|[个“用学会]无/,
  ],
  [
    'a graduate who has been preparing for an exam',
    {
      education: studies('英语', '2025-06'),
      practice: [{ companyName: '备考研究生', startTime: '2025-07', endTime: '2026-02' }],
    },
    { jobName: '英语老师' },
    [],
    /还没有找到/,
  ],
  [
    'an applicant without a certain employer',
    { education: studies('行政管理', '2026-06') },
    { jobName: '行政专员', companyName: '还没想好' },
    [/行政专员/],
    /想好/,
  ],
  [
    'a nanny whose resume has no employer',
    {
      education: studies('', '1993-07'),
      practice: [{ companyName: '', jobName: '住家保姆', startTime: '2010-03', ifNow: 1 }],
    },
    { jobName: '育儿嫂', workYear: '10年以上' },
    [/育儿嫂/],
    /没有(?:实习|工作)|在，|^的|离开|undefined/,
  ],
  [
    'a chemist who looks for a job in research',
    { education: studies('应用化学', '2026-06') },
    { jobName: '研发工程师', workYear: '在校生' },
    [/反应|蒸馏|釜|管道|泵|溶剂/],
    /SQL|接口|订单/,
  ],
  [
    'a teacher of maths who calls themselves 老师',
    {
      education: studies('数学与应用数学', '2016-06'),
      practice: [{ companyName: '江城三中', jobName: '老师', startTime: '2016-07', ifNow: 1 }],
    },
    { jobName: '老师', workYear: '5-10年' },
    [/函数|几何|分数|方程|数学/],
    /拼音|作文|识字|课文/,
  ],
  [
    'a programmer who has studied mechanical engineering',
    {
      education: studies('机械工程', '2016-06'),
      practice: [{ companyName: '云帆软件', jobName: 'Java开发工程师', startTime: '2016-07', ifNow: 1 }],
    },
    { jobName: '研发工程师', workYear: '5-10年' },
    [/Java|Redis|接口|服务|SQL|数据库/],
    /铸件|钣金|零件|仿真/,
  ],
  [
    'a 老师 at a kindergarten',
    { practice: [{ companyName: '小太阳幼儿园', jobName: '老师', startTime: '2021-08', ifNow: 1 }] },
    { jobName: '老师', workYear: '3-5年' },
    [/孩子|幼儿|入园/],
    /拼音|作文|识字|课文/,
  ],
  [
    'a shop assistant at a pharmacy',
    { practice: [{ companyName: '康民大药房', jobName: '营业员', startTime: '2025-07', ifNow: 1 }] },
    { jobName: '药店店员' },
    [/处方|药/],
    /转做/,
  ],
  [
    'a cook who used to own a shop',
    {
      practice: [
        { companyName: '老街口酒楼', jobName: '炒锅厨师', startTime: '2019-09', ifNow: 1 },
        { companyName: '老李早餐店', jobName: '店主', startTime: '2010-09', endTime: '2019-08' },
      ],
    },
    { jobName: '厨师', description: '' },
    [/生的和熟的/, /切配腌制|炒制出菜|调味试菜/],
    /蛋糕|咖啡|浓缩|喝多了|洒在客人|离开老李/,
  ],
  [
    'a self-employed foreman',
    { practice: [{ companyName: '自己干', jobName: '包工头', startTime: '2015-03', endTime: '2026-01' }] },
    { jobName: '施工员', workYear: '10年以上' },
    [/包工头/],
    /自己干/,
  ],
  [
    'an accountant who was a waiter years ago',
    {
      practice: [
        { companyName: '江城建材', jobName: '会计', startTime: '2020-03', ifNow: 1 },
        { companyName: '蓝湾酒楼', jobName: '服务员', startTime: '2017-07', endTime: '2020-01' },
      ],
    },
    { jobName: '会计', workYear: '5-10年' },
    [/江城建材|蓝湾酒楼/],
    /转做|练出来/,
  ],
  [
    'an analyst with skills of two words, who has helped at a sports day',
    {
      skill: [{ description: '<p>会 Power BI、Spring Boot</p>' }],
      schoolyard: [{ activityName: '校运动会', roleInActivity: '志愿者', startTime: '2025-10', endTime: '2025-10' }],
    },
    {},
    [/Power BI/, /校运动会/],
    /[用会学](?:Power(?! BI)|BI|Boot)|运动会(?:里没有工资|的活动)/,
  ],
  [
    'a developer with measurable results and unusual skills',
    {
      practice: [{
        companyName: '云帆软件',
        jobName: '后端开发工程师',
        startTime: '2021-07',
        ifNow: 1,
        jobDescription: '<p>从早8点到晚6点值班</p><p>1、写文档；2、重构查询，P99 820→140ms</p>',
      }],
      skill: [{ description: '<p>会 Spring Cloud Alibaba</p>' }],
      skillOrCert: [{ customName: '技能', skillorcertInfoEntityList: [{ name: '熟练使用PostgreSQL' }] }],
    },
    { jobName: '后端开发工程师', description: '要求：\n1、熟悉Spring Cloud Alibaba' },
    [/^你写了“重构查询，P99 820→140ms”，/, /Spring Cloud Alibaba/],
    /考了PostgreSQL|熟练使用|“从早|Spring(?! Cloud Alibaba| ?Boot)/,
  ],
  [
    'an applicant whose job title exists in every field',
    { education: studies('考古学', '2025-06'), practice: [{ companyName: '省考古研究院', jobName: '考古实习生', startTime: '2024-07', endTime: '2025-01' }] },
    { jobName: '研究员', companyName: '省考古研究院', description: '' },
    [/省考古研究院/, /研究员/],
    /盈利|年报|行业|为什么来应聘/,
  ],
  [
    'a pupil',
    { schoolyard: [{ activityName: '合唱团', roleInActivity: '领唱', startTime: '2024-09', ifNow: 1 }] },
    { schoolName: '外国语中学', companyName: '外国语中学', jobName: '', workYear: '小升初' },
    [/合唱团/, /同学|老师|学校/],
    /工作|实习|岗位|薪资|公司/,
  ],
  [
    'a pupil who applies in English',
    { schoolyard: [{ activityName: 'Choir', roleInActivity: 'Singer', startTime: '2024-09', ifNow: 1 }] },
    { schoolName: '外国语中学', companyName: '外国语中学', jobName: '', workYear: '初升高', inEnglish: true },
    [/Choir/, /school/],
    /degree|universit|abroad|your country/i,
  ],
  [
    'a historian who applies for graduate studies',
    { education: studies('历史学', '2026-06') },
    { schoolName: '西北大学', companyName: '西北大学', jobName: '', workYear: '研究生面试', description: '' },
    [/论文|引用/, /“(?:中国古代史|中国近现代史|世界史|史学概论|历史文献学)”/],
    /对照组|p 值|仪器|数据点/,
  ],
  [
    'a student of accounting who applies in English',
    {
      education: studies('会计', '2026-06'),
      skillOrCert: [{ customName: '技能', skillorcertInfoEntityList: [{ name: '俄语' }, { name: '打算盘' }] }],
    },
    { jobName: '会计', companyName: '', workYear: '在校生', inEnglish: true },
    [/Accounting/, /Russian help you in this Accountant/],
    /[\u4E00-\u9FFF]/,
  ],
  [
    'the same with an English resume',
    { education: studies('Accounting', '2026-06') },
    { jobName: '会计', companyName: '', workYear: '在校生', inEnglish: true },
    [/Accounting/],
    /with a degree in/,
  ],
])('%s only gets questions that fit', (_, info, target, expected, unexpected) => {
  const all: string[] = []
  // Later rounds get all earlier questions as `asked`, so four rounds reach questions that a
  // single set would leave out. Without this, an unsuitable question could stay unnoticed because
  // others were picked first.
  for (let set = 0; set < 4; set++)
    all.push(...ask({ info: [info] }, { ...job, ...target, asked: [...all] }).map(({ question }) => question))
  // One match in all four sets is enough, because a fitting question needn't be in the first set.
  // The pattern is the message, since a failed count alone wouldn't tell which one had no match.
  for (const pattern of expected)
    expect(all.filter(question => pattern.test(question)).length, String(pattern)).toBeGreaterThan(0)
  // Comparing with an empty list prints the unsuitable questions when the test fails. Some
  // patterns look for values that were cut in two: Power(?! BI) matches Power only without BI
  // after it. Others look for entries that aren't what they seem, such as 无 as an employer, or a
  // promotion within the same hospital that is taken for leaving it.
  expect(all.filter(question => unexpected.test(question))).toEqual([])
})

it('a set has only one question about a skill', () => {
  const skillOrCert = [{ customName: '技能', skillorcertInfoEntityList: [{ name: 'Photoshop' }] }]
  // Without a job name and a description, Photoshop can only come from the resume's list of
  // skills.
  const about = (inEnglish: boolean) => ask({ info: [{ skillOrCert }] }, { ...job, jobName: '', description: '', inEnglish })
    .filter(({ question }) => question.includes('Photoshop'))
  // Exactly one in each language: leaving the skill out fails as well as asking about it twice.
  expect([about(false).length, about(true).length]).toEqual([1, 1])
})

it('sample answers suit applicants with years of work, and hospitals aren\'t called companies', () => {
  const info = { practice: [{ companyName: '县医院', jobName: '护士', startTime: '2012-09', ifNow: 1 }] }
  // The last line is about benefits. It must not be taken for a requirement, so 带教 may not appear
  // in any question. The certificate is required here, but no question may repeat the verb 持有.
  const description = '任职要求：\n1、持有护士执业证书\n福利：\n1、有经验的带教老师'
  const target = { ...job, jobName: '护士', companyName: '市一院', workYear: '10年以上', description }
  // Keeps whole entries instead of only the questions, because the sample answers are checked,
  // too.
  const all: ReturnType<typeof ask> = []
  for (let set = 0; set < 4; set++)
    all.push(...ask({ info: [info] }, { ...target, asked: all.map(({ question }) => question) }))
  // Somebody who has worked since 2012 shouldn't answer with stories about school clubs,
  // graduation projects or internships.
  expect(all.filter(({ suggest }) => /应届生|学院|社团|毕业设计|实习时/.test(suggest))).toEqual([])
  expect(all.filter(({ question }) => /公司|持有|带教/.test(question))).toEqual([])
})

it('there are no questions about a job that ended more than ten years ago', () => {
  // The first job ended in 2010-01, about sixteen years before the fixed date. The second one
  // still goes on, so its early start doesn't matter.
  const practice = [
    { companyName: '湘味楼', jobName: '打荷', startTime: '2006-03', endTime: '2010-01' },
    { companyName: '大江酒楼', jobName: '厨师', startTime: '2010-03', ifNow: 1 },
  ]
  expect(ask({ info: [{ practice }] }, { ...job, jobName: '厨师' }).filter(({ question }) => question.includes('湘味楼'))).toEqual([])
})

it('every question about a resume is assigned to a part of the interview', () => {
  // The two text files must have the same wording.
  const asked = questionTemplates().map(({ fields: [question] }) => question).filter(question => !question.includes('{duty}'))
  // The lookup uses the template with its placeholders, not a filled question. Changing the
  // wording in only one of the texts therefore fails here. Templates with {duty} are exempt.
  expect(asked.filter(question => !interviewParts().has(question))).toEqual([])
})

it('a mock interview has five questions, and the next one has five others', () => {
  // There is no resume in these facts, so the questions have to come from the job alone.
  const facts = { ...job, jobName: '数控车床', resumeInfo: '', asked: [], today: '2026-03-01' }
  const first = practiceQuestions(facts, 0).map(({ question }) => question)
  const second = practiceQuestions({ ...facts, asked: first }, 1).map(({ question }) => question)
  // Ten different questions in two rounds: the second round gets the first one's questions as
  // `asked` and may not repeat them.
  expect(new Set([...first, ...second]).size).toBe(10)
  // The last question has to be one that suits the end of an interview, such as pay, overtime,
  // travel, the starting date or the applicant's own questions.
  expect(practiceQuestions(facts, 2).at(-1)!.question).toMatch(/薪资|加班|出差|到岗|问题想问|补充|录用|打个分/)
})

// Each case has a name, the jobs, the level of education, changes to the target, and a pattern of
// words that would be foreign to this person: those of other trades, or of a life they don't lead.
// The crane operator, for example, may not talk about manuscripts or university years, and the
// pupil not about a mortgage or a spouse.
it.each([
  [
    'an archivist',
    [{ companyName: '市档案馆', jobName: '档案管理员', startTime: '2016-07', ifNow: 1 }],
    5,
    { jobName: '图书编辑', workYear: '5-10年' },
    /护士|换药|车间|阀|厨师长|盒饭|大[一二三四]/,
  ],
  [
    'a historian',
    [{ companyName: '市档案馆', jobName: '研究员', startTime: '2016-07', ifNow: 1 }],
    6,
    { jobName: '历史研究员', workYear: '5-10年' },
    /护士|换药|车间|阀|货车|大[一二三四]/,
  ],
  [
    'a crane operator',
    [{ companyName: '中楚建设', jobName: '塔吊司机', startTime: '2012-03', ifNow: 1 }],
    2,
    { jobName: '建筑安全工程师', workYear: '10年以上' },
    /校过|样章|选题|上线|大[一二三四]/,
  ],
  [
    'an illustrator without an employer',
    [{ companyName: '自由职业', jobName: '插画师', startTime: '2020-03', ifNow: 1 }],
    3,
    { jobName: '插画师', workYear: '5-10年' },
    /上级对你|在自由职业[，做]|自由职业和/,
  ],
  ['a pupil of a trade school', [], 1, { jobName: '汽车维修技师', workYear: '在校生' }, /大[一二三四]|毕业论文|答辩|房贷|我爱人/],
])('sample answers for %s suit their situation', (_, practice, educationBackground, target, foreign) => {
  // The major is empty, so that the answers can only be fitted to the jobs, the level of education
  // and the target.
  const resume = { info: [{ education: [{ schoolName: '江城学校', specialtyName: '', educationBackground }], practice }] }
  const asked: string[] = []
  for (let round = 0; round < 4; round++) {
    // The description and the company are cleared before `target` is applied, so that the defaults
    // of `job` don't bring in requirements from another trade.
    const set = ask(resume, { ...job, description: '', companyName: '', ...target, asked: [...asked] })
    asked.push(...set.map(({ question }) => question))
    // Checks the tip together with its question, because a neutral question can still have a
    // sample answer from the wrong trade.
    for (const { question, suggest } of set)
      expect(`${question} ${suggest}`).not.toMatch(foreign)
  }
})

it('for a requirement, the tip quotes the matching line of the resume', () => {
  // Only the second item of the list is about 调度. The first one, about long-distance driving, must
  // not be quoted as proof.
  const practice = [{
    companyName: '顺达运输',
    jobName: '货车司机',
    startTime: '2010-03',
    endTime: '2024-08',
    jobDescription: '<ul><li>长途货运14年，驾驶17米5的大挂车</li><li>负责调度，手下有六台车</li></ul>',
  }]
  const set = ask({ info: [{ practice }] }, { ...job, jobName: '运输调度员', description: '任职要求：\n1、一年以上调度经验' })
  const proof = set.find(({ question }) => question.includes('调度经验'))
  // Also fails if no question mentions the requirement, because `proof` is then undefined. The
  // quote must be the plain text of the whole item, without its tags.
  expect(proof?.suggest).toContain('“负责调度，手下有六台车”')
})
