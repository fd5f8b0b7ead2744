import type { UserJobInfo } from '@domain/records'
import { expect, it } from 'vitest'
import { filledIn, letterFacts } from './letterFacts'

const work = (companyName: string, jobName: string, startTime: string, endTime: string, jobDescription = '') =>
  ({ companyName, jobName, startTime, endTime, ifNow: endTime ? 0 : 1, jobDescription })
const school = [{ schoolName: '北方师范大学', specialtyName: '历史学', startTime: '2023-09', endTime: '2027-06' }]

it.each<[string, object, string, string | undefined]>([
  [
    'a cook',
    {
      practice: [
        work('老街口酒楼', '打荷', '2016-03', '2019-08'),
        work('珠江小馆', '厨师', '2019-09', '', '<p>● 掌管热菜灶台</p><p>● 一小时出菜60份</p>'),
      ],
    },
    '目前在珠江小馆做厨师',
    '一小时出菜60份（珠江小馆）',
  ],
  [
    'a waiter who was promoted',
    {
      practice: [
        work('麦田便利', '见习店长', '2025-09', '', '<p>•○○商圈店每月卖30万元</p>'),
        work('江城小馆', '服务员', '2019-07', '2025-08'),
      ],
    },
    '目前在麦田便利做见习店长',
    '○○商圈店每月卖30万元（麦田便利）',
  ],
  [
    'who has told no end of the job since school',
    { education: [{ ...school[0], startTime: '2018-09', endTime: '2022-06' }], practice: [{ ...work('江城第三医院', '护士', '2022-07', ''), ifNow: 0 }] },
    '目前在江城第三医院做护士',
    undefined,
  ],
  [
    'who changed jobs while they studied in the evenings',
    {
      education: [{ ...school[0], startTime: '2022-03', endTime: '2026-06' }],
      practice: [work('江城第三医院', '护士长', '2023-02', '2026-05'), work('江城第二医院', '护士', '2016-08', '2023-01')],
    },
    '以前在江城第三医院做护士长',
    undefined,
  ],
  ['somebody who returns', { practice: [work('全职照顾家庭', '', '2017-04', '2025-10'), work('江城五金', '会计', '2009-07', '2017-03')] }, '以前在江城五金做会计', undefined],
  [
    'who has stayed in one factory',
    {
      practice: [
        work('鞋厂', '针车工', '2002-03', '', '<p>在鞋厂工作二十二年</p><p>听班长安排</p><p>一天做两百双鞋面</p>'),
      ],
    },
    '目前在鞋厂做针车工',
    '一天做两百双鞋面（鞋厂）',
  ],
  ['a housewife', { education: school, practice: [work('', '家庭主妇', '2020-03', '')] }, '在北方师范大学读历史学专业', undefined],
  ['who brings up a child', { education: school, practice: [work('在家', '全职妈妈', '2020-03', '')] }, '在北方师范大学读历史学专业', undefined],
  [
    'a researcher',
    {
      education: [...school, { schoolName: '南方大学', specialtyName: '考古学', startTime: '2027-09', ifNow: 1 }],
      research: [{ researchName: '寻找“老城”', researchDescription: '<p>1、测量了3.5公里城墙</p>' }],
    },
    '在南方大学读考古学专业',
    '测量了3.5公里城墙（寻找“老城”）',
  ],
  [
    'a pupil',
    {
      education: [{ schoolName: '第一中学', startTime: '2025-09', ifNow: 1 }],
      schoolyard: [{ activityName: '敬老院志愿者', activityDescription: '<p>去了40个星期六</p>' }],
    },
    '在第一中学读书',
    '去了40个星期六（敬老院志愿者）',
  ],
  [
    'who keeps the money of a class',
    {
      education: school,
      schoolyard: [{ activityName: '班级', roleInActivity: '生活委员', activityDescription: '<p>每月公布一次班费</p>' }],
    },
    '在北方师范大学读历史学专业',
    '每月公布一次班费（班级）',
  ],
  [
    'who leads a class, and names no club',
    { education: school, schoolyard: [{ activityName: '无', roleInActivity: '班长', activityDescription: '<p>组织了12次班会</p>' }] },
    '在北方师范大学读历史学专业',
    '组织了12次班会',
  ],
  [
    'who has led a club',
    {
      education: school,
      schoolyard: [
        { activityName: '春季市集', roleInActivity: '志愿者', activityDescription: '<p>负责摊位登记</p>' },
        { activityName: '汉服社', roleInActivity: '社长', activityDescription: '<p>社员从40人增加到130人</p>' },
      ],
    },
    '在北方师范大学读历史学专业',
    '社员从40人增加到130人（汉服社）',
  ],
  [
    'who says what they do instead of a title',
    { practice: [work('家里', '种地', '2020-03', '', '<p>种了12亩水稻</p>'), work('镇上', '开饭店', '2010-03', '2019-08')] },
    '目前在家里种地',
    '种了12亩水稻（家里）',
  ],
  ['who has opened a shop', { practice: [work('老王早餐店', '开早餐店', '2020-03', '', '<p>一早上卖300个包子</p>')] }, '目前在老王早餐店做老板', '一早上卖300个包子（老王早餐店）'],
  ['who names no shop', { practice: [work('自己开店', '老板', '2023-02', '2025-06', '<p>每天卖200碗面</p>')] }, '以前做老板', '每天卖200碗面'],
  ['who sells noodles', { practice: [work('老李面馆', '店主', '2018-03', '2026-06', '<p>给两个帮工发工资9000元</p><p>早上卖三百碗面</p>')] }, '以前在老李面馆做店主', '早上卖三百碗面（老李面馆）'],
  ['who makes breakfast', { practice: [work('老街口', '做早餐', '2010-03', '2026-06', '<p>一早上卖300个包子</p>')] }, '以前在老街口做早餐', '一早上卖300个包子（老街口）'],
  ['a student with a summer job', { education: school, practice: [work('社区书店', '店员', '2025-07', '2025-08')] }, '在北方师范大学读历史学专业', undefined],
  [
    'who studied abroad',
    {
      education: [
        {
          schoolName: 'University of Leeds',
          specialtyName: 'Molecular Biology',
          startTime: '2025-09',
          endTime: '2026-11',
        },
      ],
    },
    '毕业于University of Leeds Molecular Biology专业',
    undefined,
  ],
  [
    'who writes in English',
    { practice: [work('Halden Home', 'Planner', '2024-05', '', '<p>Compared three routes; the chosen one saves 5% on freight</p>')] },
    '目前在Halden Home做Planner',
    undefined,
  ],
  [
    'who lists papers alone',
    { education: school, research: [{ researchDescription: '<p>《清代契约》，《史林》2021年第2期</p>' }] },
    '在北方师范大学读历史学专业',
    '《清代契约》，《史林》2021年第2期',
  ],
  [
    'whose resume comes from a job website',
    { practice: [work('麦田公司', '会计', '2024-05', '', '<p>企业性质：合资 | 规模：500-999人</p><p>下属人数：8人</p><p>王总 13900000000</p><p>工作内容：每月核对凭证</p>')] },
    '目前在麦田公司做会计',
    '每月核对凭证（麦田公司）',
  ],
  ['a recruiter', { practice: [work('麦田公司', '招聘专员', '2024-05', '', '<p>筛选简历</p><p>累计到岗人数：300人</p>')] }, '目前在麦田公司做招聘专员', '累计到岗人数：300人（麦田公司）'],
  ['who reckons wages', { practice: [work('麦田公司', '薪酬专员', '2024-05', '', '<p>工资：6000元</p><p>每月核算500人工资</p>')] }, '目前在麦田公司做薪酬专员', '每月核算500人工资（麦田公司）'],
  ['who lets people go', { practice: [work('麦田公司', '人事专员', '2024-05', '', '<p>筛选简历</p><p>2025年办理离职120人</p>')] }, '目前在麦田公司做人事专员', '2025年办理离职120人（麦田公司）'],
  ['who was among the best', { practice: [work('麦田公司', '店员', '2024-05', '', '<p>接待顾客，整理货架</p><p>2025年度优秀员工</p>')] }, '目前在麦田公司做店员', '2025年度优秀员工（麦田公司）'],
  [
    'whose school has closed',
    { practice: [work('启航教育', '英语教师', '2014-07', '2026-07', '<p>教初中英语，管教研组</p><p>2026年7月校区裁撤离职</p>')] },
    '以前在启航教育做英语教师',
    '教初中英语，管教研组（启航教育）',
  ],
  [
    'who has left for a child',
    { practice: [work('江宁超市', '采购专员', '2012-03', '2018-08', '<p>2018年8月因生二胎辞职回家带孩子</p><p>2018年因为生病做了手术</p>')] },
    '以前在江宁超市做采购专员',
    undefined,
  ],
  ['a founder', { practice: [work('半日茶', '创始人', '2021-03', '2026-03', '<p>从1家店开到11家，又关到0家</p><p>管过75位员工</p>')] }, '以前在半日茶做创始人', '管过75位员工（半日茶）'],
  ['a freelancer', { practice: [work('自由职业', '插画师', '2023-07', '', '<p>画了3本绘本</p>')] }, '目前做插画师', '画了3本绘本'],
  ['a nanny who names no employer', { practice: [work('', '月嫂', '2010-01', '2026-03', '<p>\uF06C 照顾过三十多个新生儿</p>')] }, '以前做月嫂', '照顾过三十多个新生儿'],
  ['a tutor who writes 无 for an employer', { practice: [work('无', '家教', '2024-07', '2026-02', '<p>教12名初中生英语</p>')] }, '以前做家教', '教12名初中生英语'],
  ['who has yet to name their job', { practice: [work('麦田公司', '暂无', '2024-07', ''), work('江城五金', '会计', '2009-07', '2017-03')] }, '以前在江城五金做会计', undefined],
  ['whose job is to care', { practice: [work('安康养老院', '照顾老人', '2018-03', '', '<p>每天帮8位老人洗澡</p>')] }, '目前在安康养老院做养老护理员', '每天帮8位老人洗澡（安康养老院）'],
  ['who has a stall', { practice: [work('个体户', '水果摊主', '2010-01', '2026-03', '<p>每天进货400斤</p>')] }, '以前做水果摊主', '每天进货400斤'],
  ['who names a place as their work', { practice: [work('向阳幼儿园', '食堂', '2019-02', '', '<p>做120个孩子的午饭</p>')] }, '目前在向阳幼儿园做食堂工作', '做120个孩子的午饭（向阳幼儿园）'],
])('the letter of %s contains an introduction and an achievement', (_, info, introduction, deed) => {
  expect(letterFacts(info, undefined, '2026-12-24')).toMatchObject({ 一句话介绍自己: introduction, 做过的一件事: deed })
})

it.each([
  ['博物馆讲解员', '做了40场讲解（规划展览馆）'],
  ['小学语文老师', '给30个孩子上课（小太阳教育）'],
  ['编辑', '校对稿件40篇（《学史》编辑部）'],
  ['总账会计', '审核600张凭证（江城五金）'],
  ['', '给30个孩子上课（小太阳教育）'],
])('a letter for a %s mentions the closest achievement', (jobName, deed) => {
  const info = {
    practice: [
      work('小太阳教育', '口才老师', '2024-02', '', '<p>给30个孩子上课</p>'),
      work('规划展览馆', '讲解员', '2022-07', '2023-12', '<p>做了40场讲解</p>'),
      work('江城五金', '主管会计', '2003-06', '2022-05', '<p>审核600张凭证</p>'),
      work('江城商场', '出纳', '1996-07', '2003-05', '<p>每天收款40笔</p>'),
    ],
    schoolyard: [
      { activityName: '《学史》编辑部', roleInActivity: '编辑', activityDescription: '<p>校对稿件40篇</p>' },
    ],
  }
  expect(letterFacts(info as object, undefined, '2026-12-24', [jobName]).做过的一件事).toBe(deed)
})

it.each([
  ['has left their work to study', '', [work('江城五金', '会计', '2019-07', '2023-08')], ''],
  ['works beside earlier studies', '', [work('江城五金', '会计', '2019-07', '')], '目前在江城五金做会计'],
  ['worked on beside their studies until now', '', [work('江城五金', '会计', '2019-07', '2026-11')], '以前在江城五金做会计'],
  ['began to study between two jobs', 2, [work('麦田公司', '出纳', '2023-11', '2026-11'), work('江城五金', '会计', '2019-07', '2023-08')], '以前在麦田公司做出纳'],
])('the introduction of a user who %s names either their studies or their work', (_, identityType, practice, introduction) => {
  const facts = letterFacts({ education: school, practice } as object, { identityType } as UserJobInfo, '2026-12-24')
  expect(facts.有工作经验 && facts.一句话介绍自己).toBe(introduction)
})

it.each([
  [2, '江城五金', '目前在江城五金做会计'],
  [3, '江城五金', '以前在江城五金做会计'],
  [3, '自由职业', '目前做会计'],
])('with the state %i, a user who is at %s until 至今 is introduced as %s', (jobState, companyName, introduction) => {
  const info = { practice: [work(companyName, '会计', '2019-07', '')] } as object
  expect(letterFacts(info, { jobType: 1, jobState } as UserJobInfo, '2026-12-24').一句话介绍自己).toBe(introduction)
})

it('if only the year of graduation is known, it is in June', () => {
  const told = (today: string) =>
    letterFacts({ education: [{ ...school[0], endTime: '2027' }] } as object, undefined, today).一句话介绍自己
  expect(['2027-06-30', '2027-07-01'].map(told)).toEqual(['在北方师范大学读历史学专业', '毕业于北方师范大学历史学专业'])
})

it('the months of a past internship are left out', () => {
  const during = (internshipStart: string, internshipEnd: string) =>
    letterFacts({}, { internshipStart, internshipEnd } as UserJobInfo, '2026-12-24').从几月到几月
  expect(during('2027-01', '2027-06')).toBe('2027年1月到2027年6月')
  expect(during('2026-07', '2026-09')).toBe('【从几月到几月】')
})

it('placeholders in a saved letter are filled in, but not labels such as 【姓名】', () =>
  expect(filledIn('【姓名】林晓 【电话】138 0000 0035<p>我是【姓名】，</p><p>【姓名】</p>', { 姓名: '林晓', 电话: '13800000035' }))
    .toBe('【姓名】林晓 【电话】138 0000 0035<p>我是林晓，</p><p>林晓</p>'))
