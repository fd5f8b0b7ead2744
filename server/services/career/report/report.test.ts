import type { User } from '@domain/records'
import type { Person } from '../../../../tests/careerPeople'
import { demandStates } from '@domain/career/report'
import { slidesOf } from '@domain/career/slides'
import JSZip from 'jszip'
import { expect, it } from 'vitest'
import { people, planned } from '../../../../tests/careerPeople'
import { createServer } from '../../../app'
import { writeSlides } from './slides'
import { changeIn } from './talk'
import { writeWord } from './word'

/** The report of somebody's plan as of that day, after the wait. */
function written(person: Person, day = '2026-09-21') {
  let time = new Date(`${day}T09:00:00`)
  const { services } = createServer({ now: () => time })
  const user: User = services.users.create({ tel: '13800000000' })
  const { key } = planned(services, user, person)
  services.careerReports.unlock(services.careers.get(key, user))
  services.careerReports.current(services.careers.get(key, user), user)
  time = new Date(time.getTime() + 60_000)
  const { plan, report } = services.careerReports.read(key, user)
  const tests = Object.values(services.careers.goals(plan)).filter(test => !!test)
  return { services, plan: services.careers.shown(plan), report, tests }
}
type Report = ReturnType<typeof written>['report']

const textsOf = ({
  content: { axes, demands, interests, parts, stages, check, tests, note },
  advice,
}: Report) => [
  ...axes.map(({ counted }) => counted),
  ...demands.flatMap(({ name, state, line, next }) => [`${demandStates[state]}${name}`, line, next]),
  interests.text,
  ...parts.flatMap(({ text, items }) => [text, ...items]),
  ...advice.map(({ text }) => text),
  ...stages.flatMap(({ items }) => items),
  check,
  ...tests.map(({ text }) => text),
  note,
]
const sentencesOf = (report: Report) => new Set(textsOf(report).flatMap(text => text.split(/[。！？]/)).map(text => text.trim()).filter(Boolean))

it.each([
  ['nursingStudent', [85, 73, 88, 82, 70, 45, 55, 68]],
  ['historian', [75, 70, 89, 74, 38, 60, 75, 33]],
  ['clerk', [40, 70, 80, 68, 70, 50, 0, 70]],
] as const)('the scores of the %s are those that an adviser gave', (name, scores) => {
  expect(Object.values(written(people[name]).report.scores)).toEqual(scores)
})

it('three different people share few sentences, and each gap shows how to close it', () => {
  const reports = [people.nurse, people.historian, people.clerk].map(person => written(person).report)
  const sentences = reports.map(sentencesOf)
  for (const [one, other] of [[0, 1], [0, 2], [1, 2]]) {
    const shared = [...sentences[one]].filter(sentence => sentences[other].has(sentence))
    expect(shared.length / Math.min(sentences[one].size, sentences[other].size), shared.join('\n')).toBeLessThan(0.25)
  }
  for (const { content } of reports)
    expect(textsOf({ content, advice: [] } as any).join()).not.toMatch(/[{}]|undefined|NaN/)
  const [, { content: { demands } }] = reports
  expect(demands.filter(({ kind, state, next }) => kind === 'skill' && state !== 'shown' && !next)).toEqual([])
  expect(demands[0]).toMatchObject({ name: '用例与缺陷记录', state: 'shown', place: '校园二手书小程序 · 测试' })
})

const flat = { S: 50, C: 50, R: 50, I: 50, E: 50, A: 50 }
const school: Person['education'][0] = ['云溪大学', '历史学', 4, '2024-09', '2028-06']
it.each<[string, Person, RegExp, RegExp, string?]>([
  ['whoever has the job isn\'t told to change to it', people.nurse, /你已经在做护士/, /转行|换过去|能不能报考|实训室|同学/],
  ['whoever has no job isn\'t told to keep or leave one', {
    basic: { name: '苏敏', nowCityName: '宜昌' },
    education: [['三峡学院', '汉语言文学', 4, '2009-09', '2013-06']],
    work: [['宜昌日报社', '编辑', '2013-07', '2018-03', ['每周编两个版面，改稿约1.5万字', '策划“老街故事”专栏，连载40期']]],
    resumeScore: 60,
    interests: { ...flat, A: 75 },
    goals: [['汉语言文学', 8], ['图书出版', 7], ['新媒体运营', 6]],
    identity: 2,
    reason: '带孩子八年，想重新工作，担心年龄太大没人要',
    effort: '给小区公众号写了半年推文，阅读量从50到400',
  }, /说到年纪/, /辞职|离职|下班|现在的公司|上着班|毕业论文/],
  ['whoever may not sit for the certificate hears of it first', {
    basic: { name: '郑一', targetCityName: '上海' },
    education: [school],
    resumeScore: 55,
    interests: { ...flat, I: 80 },
    goals: [['历史学', 8], ['医院与诊所', 5], ['内科医生', 5]],
  }, /内科医生只收对口专业/, /起薪|认真轮转/],
  ['a pupil hears nothing of a major or of degrees behind them', {
    basic: { name: '', targetCityName: '杭州' },
    education: [['杭州某中学', '', 2, '2024-09', '2027-06']],
    resumeScore: 20,
    interests: { ...flat, A: 80 },
    goals: [['动画', 6], ['在线游戏', 5], ['原画师', 4]],
  }, /考进对口专业/, /专升本|你学的|校招|专业对口|毕业论文|按原计划实习/],
  ['a pupil who loves physics and wants to teach it isn\'t sent to an exam for students', {
    basic: { name: '韩小雨', targetCityName: '南京' },
    education: [['秦淮第三中学', '', 2, '2025-09', '2028-06']],
    resumeScore: 25,
    interests: { ...flat, I: 82 },
    goals: [['物理学', 5], ['科研机构', 4], ['中学物理教师', 5]],
  }, /研究型，中学物理教师用得上/, /报名教师资格证|研究型在这里用得不多/],
  ['a nurse who turns to healthy people needn\'t mend appliances', {
    ...people.nurse,
    goals: [['护理学', 8], ['体检与健康管理', 6], ['健康管理师', 6]],
  }, /慢病/, /小电器|器械/],
  ['whoever has served isn\'t told that it counts for nothing in the fire brigade', {
    basic: { name: '邱大勇', targetCityName: '贵阳' },
    education: [['贵州某中学', '', 2, '2015-09', '2018-06']],
    work: [['某部队', '班长', '2018-09', '2026-09', ['带12名战士完成两次抗洪任务']]],
    resumeScore: 45,
    interests: { ...flat, R: 78 },
    goals: [['治安学', 3], ['公共安全', 6], ['消防员', 7]],
    identity: 2,
  }, /抗洪任务/, /隔得远|不一定算成同类/],
  ['whoever has worked beside the goal for years isn\'t sent back to the beginning', {
    basic: { name: '魏大成', targetCityName: '芜湖' },
    education: [['江城技工学校', '焊接加工', 1, '2008-09', '2011-06']],
    work: [['长河船舶重工', '电焊工', '2015-03', '', ['去年拍片1200张，一次合格率98.6%', '带过4个徒弟']]],
    resumeScore: 61,
    interests: { ...flat, R: 88 },
    goals: [['材料科学与工程', 4], ['船舶制造', 6], ['焊接工程师', 7]],
  }, /拿电焊工的经验去投/, /学徒或操作岗|亲手开一次设备|不一定算成同类|还没写出做成了什么|厂长/],
  ['whoever has just lost the same job is asked neither for first steps nor about a gap', {
    basic: { name: '徐昊', targetCityName: '深圳', minSalary: '25K', maxSalary: '30K' },
    education: [['粤海理工学院', '软件工程', 4, '2009-09', '2013-06']],
    work: [['云帆科技', 'Java开发工程师', '2016-04', '2026-08', ['把接口响应从800毫秒降到120毫秒']]],
    resumeScore: 83,
    interests: { ...flat, I: 80 },
    goals: [['软件工程', 9], ['企业软件', 7], ['Java开发工程师', 9]],
    reason: '公司裁员，我在名单里',
  }, /不用从头来/, /空白|旧电脑|想高了|名单|从头学/],
  ['whoever runs a parcel station is neither told that their resume lacks something nor sent to watch a warehouse', {
    basic: { name: '刘强', nowCityName: '郑州' },
    education: [['郑州第二高级中学', '', 2, '2008-09', '2011-06']],
    work: [['中通郑东网点', '快递员', '2014-03', '', ['双十一一天进出1.2万件，没有爆仓', '手下14个快递员，排班、算工资都是我']]],
    resumeScore: 55,
    interests: { ...flat, R: 70, E: 72 },
    goals: [['物流管理', 6], ['快递', 8], ['仓储经理', 6]],
    identity: 2,
  }, /收货与发货做过就写明/, /没找到|没做过：|从这里学起|去仓库干/],
  ['a clerk who has never hired anybody hears how to learn it', {
    basic: { name: '苏敏', nowCityName: '宜昌' },
    education: [['三峡学院', '汉语言文学', 4, '2009-09', '2013-06']],
    work: [['三峡商贸', '文员', '2014-03', '', ['每天接待80人', '管理3个微信群']]],
    resumeScore: 60,
    interests: { ...flat, S: 72 },
    goals: [['人力资源管理', 6], ['医院与诊所', 6], ['人力资源专员', 6]],
    identity: 2,
  }, /招聘与面试做过就写明.*没做过，就从这里学起/, /结果怎样。每写实一样/],
  ['a shop assistant who wants to lead the shop isn\'t sent to stand in one', {
    basic: { name: '苏敏', nowCityName: '宜昌' },
    education: [['三峡学院', '汉语言文学', 4, '2009-09', '2013-06']],
    work: [['三峡商贸', '店员', '2014-03', '', ['每天卖出80单']]],
    resumeScore: 60,
    interests: { ...flat, S: 72 },
    goals: [['市场营销', 6], ['餐饮', 6], ['店长', 6]],
    identity: 2,
  }, /做过就写明/, /没做过：|去店里站|从帮手做起/],
  ['a cook who wants to lead the kitchen isn\'t sent back to the chopping board, nor to an exam for a check-up', {
    basic: { name: '何大勇', targetCityName: '长沙' },
    education: [['湘江职业学校', '烹饪工艺与营养', 3, '2015-09', '2018-06']],
    work: [['湘味轩', '炒锅厨师', '2019-03', '', ['把备料改成按桌称重，每月少扔鱼头约40斤']]],
    resumeScore: 58,
    interests: { ...flat, R: 82, E: 60 },
    goals: [['烹饪工艺与营养', 8], ['餐饮', 7], ['厨师长', 6]],
  }, /简历里有备料与出品[\s\S]*简历里有成本与损耗/, /从帮手做起|报名时间|学历刚好够/],
  ['a pupil who makes games hears of games, and keeps the wish that the parents don\'t share', {
    basic: { name: '小宇', targetCityName: '成都' },
    education: [['成都锦川中学', '', 2, '2025-09', '2028-06']],
    projects: [['像素小镇', '作者', '2026-02', '2026-08', ['用Unity做了一个能走能说话的小镇，12个同学玩过']]],
    resumeScore: 35,
    interests: { ...flat, A: 76 },
    goals: [['数字媒体技术', 6], ['在线游戏', 7], ['Unity开发工程师', 5]],
    identity: 1,
    reason: '想做自己喜欢的游戏，爸妈说玩游戏没出息',
  }, /简历里有游戏引擎/, /软件水平考试|喜欢它哪一点|数据库/],
  ['a nurse before her licence hears of both exams once registration has ended', {
    ...people.nursingStudent,
    education: [['清水卫生学校', '护理', 1, '2024-09', '2027-06']],
  }, /报过名的2027年4月考，没报的2027年12月前后报名，2028年4月考/, /这学期|三年内，2027/, '2027-02-20'],
  ['who has given infusions needn\'t learn to check medicines, and "nothing" is no achievement', {
    basic: { name: '白露', targetCityName: '洛阳' },
    education: [['洛水护理学院', '护理学', 4, '2022-09', '2026-06']],
    work: [['洛水市中医院', '实习护士', '2025-06', '2026-03', ['每天给18位病人输液，核对两遍姓名和药名']]],
    resumeScore: 64,
    interests: { ...flat, S: 82 },
    goals: [['护理学', 8], ['医院与诊所', 7], ['护士', 8]],
    identity: 2,
    reason: '没有别的选择',
    effort: '还没有做过什么',
  }, /先看护士执业资格证：有就写进简历/, /三查七对|没有别的选择|没有做过什么/],
  ['a trainee\'s lessons count, what was learned beside a denial, too, and a wish above the usual pay isn\'t within it', {
    basic: { name: '方圆', targetCityName: '昆明', minSalary: '8K', maxSalary: '12K' },
    education: [['滇池师范学院', '汉语言文学', 4, '2023-09', '2027-06']],
    work: [['昆明第九中学', '语文实习教师', '2026-03', '2026-06', ['上了24节课，批改两个班的作文']]],
    resumeScore: 70,
    interests: { ...flat, S: 78, A: 70 },
    goals: [['汉语言文学', 8], ['中小学教育', 7], ['中学语文教师', 7]],
    reason: '其实不喜欢教师这一行，是家里选的',
    effort: '没有报班，自学了三个月Python',
  }, /自学了三个月Python[\s\S]*低的那头碰得到/, /给同学讲十五分钟课|因为“其实|落在昆明的行情/],
  ['who sits the exam for universities this year hears of nothing else', {
    basic: { name: '柳青', targetCityName: '长沙' },
    education: [['星城第五中学', '', 2, '2024-09', '2027-06']],
    resumeScore: 22,
    interests: { ...flat, I: 80 },
    goals: [['计算机科学与技术', 5], ['企业软件', 4], ['后端开发工程师', 4]],
    identity: 1,
  }, /先补丢分最多/, /每天写三十行|实习一次|课程作业|时间还很多/],
  ['an English major may become a lawyer', {
    basic: { name: '钱英', targetCityName: '武汉' },
    education: [['江城外国语学院', '英语', 4, '2023-09', '2027-06']],
    resumeScore: 68,
    interests: { ...flat, E: 76 },
    goals: [['法学', 6], ['法律服务', 6], ['律师', 6]],
  }, /先读完法律硕士（非法学）就能考/, /报不了名|卫健|只有对口专业/],
  ['a college of law leads to no lawyer\'s exam', {
    basic: { name: '江月' },
    education: [['江城司法警官学院', '法律事务', 3, '2025-09', '2028-06']],
    resumeScore: 60,
    interests: { ...flat, E: 76 },
    goals: [['法学', 6], ['法律服务', 6], ['律师', 6]],
  }, /大专不能考法律职业资格/, /已经可以考|报名法律职业资格/],
  ['calligraphy isn\'t law, though its name holds the word', {
    basic: { name: '墨言' },
    education: [['江城美术学院', '书法学', 4, '2024-09', '2028-06']],
    resumeScore: 60,
    interests: { ...flat, A: 76 },
    goals: [['法学', 6], ['法律服务', 6], ['律师', 6]],
  }, /学书法学不能直接考/, /书法学对口|已经可以考/],
  ['a vet\'s assistant is near the job and lacks its licence; no weekend with animals is asked of her', {
    basic: { name: '夏小满', targetCityName: '杭州' },
    education: [['江浙农牧职业学院', '宠物医疗技术', 3, '2019-09', '2022-06']],
    work: [['爱宠动物医院', '动物医院助理', '2022-07', '', ['每天给20只猫狗量体温、打针、喂药']]],
    resumeScore: 58,
    interests: { ...flat, S: 78 },
    goals: [['动物医学', 7], ['宠物服务', 8], ['宠物医生', 6]],
  }, /先看执业兽医资格证：有就写进简历/, /你已经在做|无关|照看一种小动物|受不受得了|读到一定年限/],
  ['who studies anaesthesia may become an anaesthetist', {
    basic: { name: '陶然', targetCityName: '济南' },
    education: [['齐鲁医学院', '麻醉学', 4, '2023-09', '2028-06']],
    resumeScore: 60,
    interests: { ...flat, I: 80 },
    goals: [['临床医学', 8], ['医院与诊所', 7], ['麻醉科医生', 8]],
  }, /麻醉学对口/, /报不了名|卡在专业|只收对口/],
  ['who doesn\'t want to sell is shown other jobs', {
    basic: { name: '蒋雪', targetCityName: '济南' },
    education: [['齐州医药学院', '药学', 4, '2023-09', '2027-06']],
    resumeScore: 66,
    interests: { ...flat, C: 76, I: 70 },
    goals: [['药学', 8], ['医院与诊所', 7], ['药剂师', 7]],
    reason: '喜欢安静细致的工作，不想做销售',
  }, /药品注册专员：/, /医药代表：/],
  ['a lawyer\'s assistant is no lawyer yet', {
    basic: { name: '程诺', targetCityName: '西安' },
    education: [['长安政法学院', '法学', 4, '2019-09', '2023-06']],
    work: [['秦汉律师事务所', '律师助理', '2023-07', '', ['整理案卷180份，起草起诉状40份']]],
    resumeScore: 70,
    interests: { ...flat, E: 76 },
    goals: [['法学', 8], ['法律服务', 8], ['律师', 8]],
  }, /先看法律职业资格：有就写进简历/, /你已经在做律师|补上再投/],
  ['a receptionist who wants to fly needn\'t sit an exam first, nor open a shop, and hears of her height', {
    basic: { name: '苏晴', targetCityName: '三亚' },
    education: [['椰城旅游职业学院', '酒店管理与数字化运营', 3, '2022-09', '2025-06']],
    work: [['海月湾度假酒店', '前台接待', '2025-07', '', ['每天办理入住60间，用英语接待外宾']]],
    resumeScore: 64,
    interests: { ...flat, S: 80, E: 74 },
    goals: [['旅游管理', 6], ['航空运输', 6], ['空中乘务员', 7]],
    reason: '从小就想飞，身高163，不知道够不够',
  }, /录用以后由航空公司安排[\s\S]*身高、视力的要求/, /看年限够不够|一家小店|小东西/],
  ['a deaf illustrator without an employer isn\'t told that quiet people last, nor to ask a superior', {
    basic: { name: '安静', targetCityName: '南京' },
    education: [['金陵特殊教育学院', '视觉传达设计', 3, '2020-09', '2023-06']],
    work: [['自由职业', '插画师', '2023-07', '', ['画了3本绘本，印了12000册']]],
    resumeScore: 70,
    interests: { ...flat, A: 92 },
    goals: [['视觉传达设计', 8], ['图书出版', 6], ['插画师', 9]],
    reason: '我听不见，但是看得比别人细。担心面试的时候没法打电话',
    effort: '每天画一张速写，画了两年',
  }, /用文字或手语交流/, /性格安静|主管|在自由职业留下/],
  ['who can\'t hear needn\'t be afraid to be answered, and is shown no work on the phone', {
    basic: { name: '沈默', targetCityName: '武汉' },
    education: [['江城特殊教育学院', '计算机应用技术', 3, '2016-09', '2019-06']],
    work: [['好货网店', '打包员', '2019-07', '', ['每天打包300单，没有被投诉过', '把退货原因整理成表格']]],
    resumeScore: 60,
    interests: { ...flat, C: 80 },
    goals: [['电子商务', 7], ['电子商务', 7], ['在线客服', 7]],
    reason: '我听不见，想找不用打电话的工作',
  }, /把退货原因整理成表格[\s\S]*用文字或手语交流/, /电话客服|接听来电|听朋友/],
  ['the fear is answered, not the first thing that is named, and what she does needn\'t be learned', {
    basic: { name: '何芳', targetCityName: '长沙' },
    education: [['湘潭职中', '旅游服务', 1, '2012-09', '2015-06']],
    work: [['老街火锅', '餐厅领班', '2018-03', '', ['一年接待客人5万位', '每周排班和验货']]],
    resumeScore: 60,
    interests: { ...flat, E: 75 },
    goals: [['酒店管理', 6], ['餐饮', 8], ['餐厅经理', 7]],
    identity: 2,
    reason: '夜班收入高我喜欢，就是怕管人',
  }, /每周排班和验货[\s\S]*说到管人/, /夜班|验货、排班都算/],
  ['who waits for the result of an exam isn\'t sent to register for it, and misfortune is no reason to quote', {
    basic: { name: '唐丽华', targetCityName: '长春' },
    education: [['北春广播电视大学', '金融学', 3, '2004-03', '2006-07']],
    work: [['关东农商银行', '柜员', '2001-08', '2026-05', ['每天办业务120笔，25年长款短款加起来不到300元']]],
    resumeScore: 55,
    interests: { ...flat, C: 86 },
    goals: [['金融学', 8], ['会计与审计', 4], ['出纳', 7]],
    reason: '45岁被裁，投了六十份没人回，是不是没人要我了',
    effort: '考了个会计初级，还没出成绩',
  }, /说到年纪/, /前后报名初级会计|因为“45岁|不一定算成同类|知道上班是怎么回事/],
  ['a foreman of 46 whose works closed hears about his age, and isn\'t quoted with it', {
    basic: { name: '马建国', targetCityName: '沈阳' },
    education: [['铁西技校', '机械加工', 1, '1996-09', '1999-06']],
    work: [['沈北机床厂', '车间班长', '2005-03', '2026-09', ['换模时间从90分钟降到35分钟']]],
    resumeScore: 72,
    interests: { ...flat, R: 80 },
    goals: [['机械工程', 7], ['通用设备', 8], ['生产经理', 8]],
    identity: 2,
    reason: '厂关了，46岁，怕没人要',
  }, /说到年纪/, /因为“厂关了/],
  ['a geologist maps rocks, and visits no switch room', {
    basic: { name: '石磊', targetCityName: '乌鲁木齐' },
    education: [['天山地质大学', '地质学', 4, '2023-09', '2027-06']],
    projects: [['东天山铜矿填图', '成员', '2025-06', '2025-09', ['跑了62公里剖面，采样240件']]],
    resumeScore: 77,
    interests: { ...flat, I: 84 },
    goals: [['地质工程', 9], ['采矿', 7], ['地质工程师', 8]],
    effort: '哈哈，每天按时吃饭算吗',
  }, /地质学对口[\s\S]*野外填图与编录/, /配电室|光伏|污水厂|机械电子工程|按时吃饭/],
  ['who has studied nature reserves has studied to guard them, and treats no pets', {
    basic: { name: '石野', targetCityName: '昆明' },
    education: [['滇西林学院', '野生动物与自然保护区管理', 4, '2024-09', '2028-06']],
    resumeScore: 61,
    interests: { ...flat, R: 80 },
    goals: [['野生动物与自然保护区管理', 7], ['林业', 6], ['护林员', 8]],
  }, /自然保护区管理对口[\s\S]*去林场、保护区或调查队实习/, /宠物|种的、养的|转过来/],
  ['who was an apprentice in a garage has seen the work, whatever their resume calls them', {
    basic: { name: '吴刚', targetCityName: '长春' },
    education: [['春城汽车技校', '汽车运用与维修', 1, '2024-09', '2027-06']],
    work: [['老孙修车铺', '学徒', '2026-07', '2026-08', ['换轮胎、换机油约80台']]],
    resumeScore: 60,
    interests: { ...flat, R: 80 },
    goals: [['汽车服务工程', 5], ['汽车销售与服务', 7], ['汽车维修技师', 8]],
    identity: 1,
  }, /学徒按相近岗位算/, /离汽车维修技师更近/],
  ['who has graduated since the plan was begun isn\'t taken for a student any more', {
    basic: { name: '严博', targetCityName: '苏州' },
    education: [['东吴大学', '有机化学', 6, '2021-09', '2026-06']],
    projects: [['抗肿瘤小分子合成', '主要完成人', '2022-03', '2026-03', ['合成化合物120个，其中3个进入动物实验']]],
    resumeScore: 70,
    interests: { ...flat, I: 90 },
    goals: [['化学', 9], ['制药', 8], ['药物化学研究员', 8]],
    identity: 1,
  }, /药物化学研究员/, /学期|学弟|毕业时|假期/],
  ['who lacks the schooling isn\'t sent round by a job that asks for the same', {
    basic: { name: '赵铁', targetCityName: '太原' },
    education: [['晋北机电技校', '电气技术应用', 1, '2013-09', '2016-06']],
    work: [['晋安物业', '电工', '2016-07', '', ['维护小区配电房，处理跳闸约200次']]],
    resumeScore: 60,
    interests: { ...flat, R: 80 },
    goals: [['电气工程及其自动化', 5], ['电力', 7], ['电气工程师', 6]],
    identity: 2,
  }, /多写着大专以上/, /电力工程师/],
  ['a master of teaching a subject has studied to teach it', {
    basic: { name: '文若', targetCityName: '武汉' },
    education: [['江城师范大学', '学科教学（语文）', 5, '2025-09', '2027-06']],
    resumeScore: 66,
    interests: { ...flat, S: 80 },
    goals: [['汉语言文学', 7], ['中小学教育', 6], ['中学语文教师', 8]],
  }, /学科教学（语文）对口/, /转过来|专业对不上/],
  ['who has interpreted for years studied the right language, and hears about machines', {
    basic: { name: '金顺子', targetCityName: '青岛' },
    education: [['海州外国语大学', '朝鲜语', 4, '2014-09', '2018-06']],
    work: [['东海化妆品', '韩语翻译', '2018-07', '', ['一年陪同口译40场']]],
    resumeScore: 78,
    interests: { ...flat, A: 72 },
    goals: [['朝鲜语', 9], ['翻译服务', 7], ['韩语翻译', 8]],
    reason: '机器翻译把单价压到以前的三分之一，我想知道这行还能不能干',
  }, /朝鲜语对口[\s\S]*确实在交给机器/, /专业不加分|因为“机器/],
  ['a dentist\'s assistant from a school of trades isn\'t sent to evening classes to become a dentist', {
    basic: { name: '许诺', targetCityName: '福州' },
    education: [['闽江卫校', '口腔修复工艺', 1, '2018-09', '2021-06']],
    work: [['微笑口腔', '牙医助理', '2021-07', '', ['每天配台14位，备器械、吸唾']]],
    resumeScore: 50,
    interests: { ...flat, S: 74 },
    goals: [['口腔医学', 5], ['医院与诊所', 6], ['口腔科医生', 6]],
  }, /医师资格要全日制的医学学历/, /国家开放大学|边上班边读|补得上/],
  ['who digs as 研究员 of an archaeological institute isn\'t sent to begin as a guide', {
    basic: { name: '江河', targetCityName: '西安' },
    education: [['关中大学', '考古学', 5, '2021-09', '2024-06']],
    work: [['省考古研究院', '研究员', '2024-07', '', ['主持3处汉墓发掘，清理墓葬42座']]],
    resumeScore: 75,
    interests: { ...flat, I: 85 },
    goals: [['考古学', 9], ['博物馆与艺术机构', 7], ['考古研究员', 8]],
    identity: 2,
  }, /研究员那段里最用得上/, /不一定算成同类|志愿讲解|转进去/],
  ['a teacher who changes the school isn\'t asked to find out whether she likes to teach', {
    basic: { name: '秦老师', targetCityName: '长沙' },
    education: [['湘江师范学院', '汉语言文学', 4, '2011-09', '2015-06']],
    work: [['青石小学', '语文老师', '2015-09', '', ['带过3个毕业班']]],
    certificates: ['教师资格证'],
    resumeScore: 70,
    interests: { ...flat, S: 80 },
    goals: [['汉语言文学', 8], ['中小学教育', 8], ['中学语文教师', 8]],
    identity: 2,
  }, /语文老师那段里最用得上/, /你已经在做中学|确认自己喜欢教|能报哪个学段|给家人讲十五分钟|单独写成一个项目/],
  ['a cook of a canteen hasn\'t looked after the old yet, and no hardship is quoted as a reason', {
    basic: { name: '王桂兰', targetCityName: '合肥' },
    education: [['肥西中学', '', 0, '1986-09', '1989-06']],
    work: [['育红小学食堂', '帮厨', '2010-03', '2026-07', ['每天给400个孩子备菜']]],
    resumeScore: 38,
    interests: { ...flat, S: 78 },
    goals: [['护理学', 4], ['养老服务', 6], ['养老护理员', 6]],
    identity: 2,
    reason: '厂里人少了，孩子都不认识我了',
  }, /养老护理员/, /同类岗位的经验|做过这一行|你多半碰过|都不认识我/],
  ['who has built bridges in the army is near the site, but hasn\'t led one', {
    basic: { name: '郭强', targetCityName: '贵阳' },
    education: [['黔北中学', '', 2, '2017-09', '2020-06']],
    work: [['武警某部', '工程兵', '2020-09', '2026-08', ['架桥4座，开挖掘机2100小时']]],
    resumeScore: 55,
    interests: { ...flat, R: 82 },
    goals: [['土木工程', 5], ['建筑施工', 7], ['施工员', 6]],
    identity: 2,
    reason: '想学手艺',
  }, /拿工程兵的经验去投/, /你做过施工员|不一定算成同类/],
  ['who ran a shop has led one, and why it closed is nobody\'s business', {
    basic: { name: '丁香', targetCityName: '西安' },
    education: [['渭南职中', '美容美体', 1, '2015-09', '2018-06']],
    work: [['自己开的美甲店', '老板', '2020-05', '2026-10', ['每月回头客120位，带出3个徒弟']]],
    resumeScore: 44,
    interests: { ...flat, E: 72 },
    goals: [['人物形象设计', 6], ['美容美发', 8], ['店长', 7]],
    reason: '房租涨了一倍，关店了，想找个班上',
  }, /老板按同类岗位算/, /不一定算成同类|因为“房租/],
  ['an officer who only wants to leave hears what leaving means', {
    basic: { name: '高严', targetCityName: '石家庄' },
    education: [['冀州警官职业学院', '刑事执行', 3, '2010-09', '2013-06']],
    work: [['冀州第二监狱', '狱警', '2013-09', '', ['每周找人谈话，劝住过两个想不开的']]],
    resumeScore: 60,
    interests: { ...flat, S: 78 },
    goals: [['心理学', 7], ['社区服务', 6], ['心理咨询师', 6]],
    reason: '不想天天对着铁门了，但是辞了公职怕后悔',
  }, /辞去公职很难再回头/, /不认证书|因为“不想|练成一分钟/],
  ['years of office work are near to work with people, and none of it', {
    basic: { name: '张敏', targetCityName: '苏州', minSalary: '6K', maxSalary: '8K' },
    education: [['苏南学院', '汉语言文学', 4, '2013-09', '2017-06']],
    work: [['信达电子', '行政专员', '2018-03', '', ['帮人事约面试，每月约12人']]],
    resumeScore: 74,
    interests: { ...flat, S: 76 },
    goals: [['汉语言文学', 8], ['电子元器件', 6], ['人力资源专员', 7]],
    identity: 2,
  }, /行政专员那段里最用得上/, /你已经在做|同类岗位|你做了八年|先别辞职|再谈离职/],
  ['a reporter has learned to write, and whoever is laid off needn\'t plan to resign', {
    basic: { name: '宋扬', nowCityName: '重庆' },
    education: [['西南传媒学院', '新闻学', 4, '2012-09', '2016-06']],
    work: [['重庆某晚报', '记者', '2016-07', '', ['跑社会新闻，发稿600多篇']]],
    resumeScore: 72,
    interests: { ...flat, A: 82 },
    goals: [['新闻学', 9], ['短视频与直播', 6], ['新媒体运营', 7]],
    identity: 2,
    reason: '报社下个月裁员，怕收入低',
  }, /简历里有写作/, /五百字的短文|辞职|离职/],
  ['who may teach the smallest may not teach at a school yet', {
    basic: { name: '林悦', targetCityName: '福州' },
    education: [['榕城师范高等专科学校', '学前教育', 3, '2018-09', '2021-06']],
    work: [['小太阳幼儿园', '幼儿园老师', '2021-08', '', ['带中班28个孩子']]],
    certificates: ['幼儿园教师资格证'],
    resumeScore: 64,
    interests: { ...flat, S: 84 },
    goals: [['小学教育', 7], ['中小学教育', 7], ['小学语文教师', 7]],
    identity: 2,
  }, /先看中小学教师资格证：有就写进简历/, /资格证简历里有了/],
  ['a certificate counts by the name that its owners give it, and who helps to supervise isn\'t in charge yet', {
    basic: { name: '江涛', targetCityName: '合肥' },
    education: [['皖江工业大学', '土木工程', 4, '2012-09', '2016-06']],
    work: [['华信监理公司', '监理员', '2016-07', '', ['旁站混凝土浇筑320次']]],
    certificates: ['注册监理工程师'],
    resumeScore: 72,
    interests: { ...flat, C: 78 },
    goals: [['土木工程', 8], ['工程咨询与监理', 8], ['监理工程师', 8]],
    identity: 2,
  }, /写了监理工程师执业资格[\s\S]*监理员那段里最用得上/, /你已经在做|没认出监理/],
  ['who can weld needn\'t have the certificate', {
    basic: { name: '马强', targetCityName: '唐山' },
    education: [['唐山机电职业学校', '焊接技术应用', 1, '2024-09', '2027-06']],
    skills: ['焊接', '识图'],
    resumeScore: 55,
    interests: { ...flat, R: 84 },
    goals: [['焊接技术与工程', 6], ['通用设备', 6], ['焊工', 7]],
    identity: 1,
  }, /没认出焊接操作证/, /操作证简历里有了/],
  ['a nurse who wants to lead a ward isn\'t sent to learn nursing, and hears that her pay isn\'t known', {
    ...people.nurse,
    goals: [['护理学', 8], ['医院与诊所', 8], ['护士长', 8]],
  }, /没有护士长的工资数字/, /照护培训|导诊志愿者|问清新岗位/],
  ['who leads a shop needs no craft and no foreign language', {
    basic: { name: '赵丽娟', nowCityName: '武汉' },
    education: [['江城商业学校', '市场营销', 1, '2010-09', '2013-06']],
    work: [['江城百货女装店', '店长', '2018-03', '', ['管理8名店员，排班、盘点', '一年销售额620万元']]],
    resumeScore: 66,
    interests: { ...flat, E: 82 },
    goals: [['市场营销', 7], ['百货与购物中心', 8], ['门店运营', 7]],
    identity: 2,
  }, /简历里有门店管理/, /手艺|外语|剪辑|文案/],
  ['who wants into public office from a company sits an exam, and sends no resume around', {
    basic: { name: '罗静', nowCityName: '赣州', minSalary: '5K', maxSalary: '6K' },
    education: [['赣南学院', '行政管理', 4, '2018-09', '2022-06']],
    work: [['赣州建材公司', '行政文员', '2022-07', '', ['管理合同档案900份']]],
    resumeScore: 63,
    interests: { ...flat, C: 78 },
    goals: [['行政管理', 8], ['政府机关', 7], ['公务员', 7]],
    identity: 2,
  }, /先过笔试/, /就投|投出去|谈的时候|简历开头/],
  ['who studies beside work isn\'t sent to look for a school', {
    basic: { name: '郭建军', targetCityName: '徐州' },
    education: [['徐州技师学院', '电气自动化', 1, '2008-09', '2011-06']],
    work: [['徐州重机厂', '维修电工', '2011-07', '', ['负责车间32台数控机床的电气维修']]],
    resumeScore: 62,
    interests: { ...flat, R: 80 },
    goals: [['电气工程及其自动化', 7], ['工程机械', 7], ['电气工程师', 7]],
    identity: 2,
    reason: '想从工人转成工程师',
    effort: '在读函授本科',
  }, /正在读的也写进教育经历/, /选一所|国家开放大学|先问清学费/],
  ['a cashier who studies in the evening has no degree yet, and no books to close', {
    basic: { name: '马丽', nowCityName: '郑州' },
    education: [['郑州第二高级中学', '', 2, '2008-09', '2011-06'], ['中原开放大学', '会计', 3, '2025-09', '2028-01']],
    work: [['好又多超市', '收银员', '2016-03', '', ['每天给300多位顾客结账，长短款三年为零']]],
    resumeScore: 60,
    interests: { ...flat, C: 80 },
    goals: [['会计学', 8], ['会计与审计', 7], ['会计', 7]],
    identity: 2,
  }, /现在是高中阶段/, /简历里有(?:大专|结账)|结一次账|国家开放大学/],
  ['a deputy isn\'t told that he runs the shop, nor that he doesn\'t', {
    basic: { name: '李强', targetCityName: '郑州' },
    education: [['中原中学', '', 2, '2014-09', '2017-06']],
    work: [['家家乐超市', '副店长', '2018-03', '', ['排12个人的班，损耗从3%降到1%']]],
    resumeScore: 60,
    interests: { ...flat, E: 76 },
    goals: [['工商管理', 5], ['连锁专卖', 7], ['店长', 7]],
    identity: 2,
  }, /副店长那段里最用得上/, /你已经在做|你做过店长|不一定算成同类|换过去|还是新的/],
])('%s', (_, person, said, unsaid, day) => {
  const text = textsOf(written(person, day).report).join('\n')
  expect(text).toMatch(said)
  expect(text).not.toMatch(unsaid)
})

it('in the last weeks of a term the plan begins with the next, and this month\'s application isn\'t missed', () => {
  const { report: { content: { stages, demands } } } = written({
    ...people.nursingStudent,
    education: [['清水卫生学校', '护理', 1, '2024-09', '2027-06']],
  }, '2026-12-24')
  expect(stages[0]).toMatchObject({ title: '现在到下学期', until: '2027年6月' })
  expect(demands.find(({ kind }) => kind === 'certificate')!.next).toBe('2026年12月前后报名，2027年4月考试')
})

it.each([
  ['延误从每月5单减到1单', [5, 1]],
  ['把接口响应从800毫秒降到120毫秒', [800, 120]],
  ['续班率从61%升到78%', [61, 78]],
  ['从2019.3到2020.5负责3个项目，从9点到18点值班', undefined],
])('what has changed in %j', (line, change) => {
  const { from, to } = changeIn(line) ?? {}
  expect(from && [from, to]).toEqual(change)
})

it('a worn knee is sent to no shelves, and told to no audience', () => {
  const { report } = written({
    basic: { name: '马建军', targetCityName: '郑州' },
    education: [['中牟县第二高级中学', '', 2, '2011-09', '2014-06']],
    work: [['飞达快递', '快递员', '2019-03', '', ['每天派件180单左右']]],
    resumeScore: 52,
    interests: { ...flat, R: 70 },
    goals: [['物流管理', 5], ['仓储', 6], ['运输调度员', 6]],
    reason: '膝盖半月板磨坏了，医生不让再爬楼，又怕电脑用不好',
  })
  expect(textsOf(report).join()).toContain('你提到了膝盖')
  expect(report.content.parts.flatMap(({ items }) => items)).toEqual([])
  expect(slidesOf('马建军', report.content, report.advice).flatMap(({ lines, notes }) => [...lines, notes]).join()).not.toContain('膝盖')
})

it('document and slides hold the report, with charts that can be changed', async () => {
  const { plan, report, tests } = written(people.nursingStudent)
  const word = await JSZip.loadAsync(await writeWord({ ...plan, userName: '林晓禾' }, report, 3, tests))
  const body = await word.file('word/document.xml')!.async('string')
  expect(body).toContain('林晓禾的职业规划')
  expect(body).not.toContain('chart:')
  expect(body.match(/<c:chart /g)).toHaveLength(2)
  expect(body.match(/w:val="Heading1"/g)!.length).toBeGreaterThan(5)

  const slides = await JSZip.loadAsync(await writeSlides(plan, report, 4))
  expect(slides.file(/^ppt\/slides\/slide\d+\.xml$/)).toHaveLength(12)
  const sizes = await Promise.all(slides.file(/^ppt\/slides\/slide\d+\.xml$/).map(slide => slide.async('string')))
  // Nothing is too small for the last row.
  expect(Math.min(...sizes.join('').match(/sz="\d+"/g)!.map(size => Number(size.slice(4, -1))))).toBeGreaterThanOrEqual(1800)
})
