import type { User } from '@domain/records'
import type { EntryFacts } from '@domain/writing'
import { plainLines } from '@domain/richText'
import { buildInstruction, emptyFacts, finalInstruction, parseInstruction, updatedInstruction } from '@domain/writing'
import { expect, it, vi } from 'vitest'
import { Store } from '../../store'
import { ghostwrite } from './ghostwriter'
import { polish } from './polish'
import { recentTexts } from './recentTexts'
import cases from './wording/examples.tsv?raw'
import { reworded } from './wording/reworded'

it('better wording never damages a sentence', () => {
  const wrong = cases
    .trim()
    .split('\n')
    .slice(1)
    .flatMap((line) => {
      const [text, best] = line.split('\t')
      const found = reworded(text)
      return found === (best === '=' ? text : best) ? [] : [`${text} → ${found}`]
    })
  expect(wrong).toEqual([])
})

it.each([
  [
    '<ul><li>日常客户接待</li><li>成功地使活动参与人数提升了30%</li></ul>',
    '<ul><li>负责日常客户接待</li><li>使活动参与人数提升了30%</li></ul>',
  ],
  [
    '<p>1. <strong>我主要负责</strong>冷菜。大家的积极性也高了</p>',
    '<p>1. <strong>负责</strong>冷菜。大家的积极性也高了</p>',
  ],
  [
    '<p>I was responsible for the weekly newsletter. I helped to sort 300 letters.</p>',
    '<p>Handled the weekly newsletter. Helped sort 300 letters.</p>',
  ],
  [
    '<ul><li>我是听障</li><li>我们那条线有24个人，有高血压</li></ul>打包<br>不能熬夜<br>理货',
    '<ul><li>所在产线有24个人</li></ul>打包<br>理货',
  ],
  ['<p>● 我主要负责冷菜</p><p>① 我是听障</p>', '<p>● 负责冷菜</p>'],
  ['<p>a &lt; b &amp; c</p>', '<p>a &lt; b &amp; c</p>'],
  // Lists from Word.
  ['<p>\uF06C 我主要负责冷菜</p><p>\uF0FE 我负责冷菜\uF0E0热菜</p>', '<p>\uF06C 负责冷菜</p><p>\uF0FE 负责冷菜\uF0E0热菜</p>'],
])('improves %s without changing its format', (html, better) => {
  expect(polish({ html })).toBe(better)
})

it('a long row of spaces doesn\'t take forever', () => {
  const html = `<p>收银${' '.repeat(20_000)}</p>`
  expect(polish({ html })).toBe(html)
})

const nothing: EntryFacts = { ...emptyFacts, section: 'practice' }

it.each<[string, Partial<EntryFacts>, RegExp]>([
  [
    'a nurse',
    { name: '市一院', role: '实习护士', workYear: '在校生', keywords: ['静脉穿刺', '写病历'] },
    /^在市一院做实习护士.+\n在【什么科室】做静脉穿刺.+\n写病历/,
  ],
  [
    'a cook',
    { jobName: '厨师', workYear: '3-5年', keywords: ['控制成本'], told: '我主要负责冷菜，每天出餐200多份' },
    /^负责冷菜，每天出餐200多份\n发现成本多在/,
  ],
  [
    'a pupil',
    { section: 'schoolyard', name: '校园歌手大赛', role: '主持人', keywords: ['画海报'] },
    /“校园歌手大赛”任主持人.+\n绘制海报，【多少张】/,
  ],
  [
    'somebody abroad',
    { name: 'City Hospital', role: 'Nurse', keywords: ['wound care', 'Excel'], inEnglish: true },
    /^Nurse at City Hospital.+\nChanged dressings.+\nExcel:/,
  ],
])('a draft for %s has what the user said, and questions about the rest', (_, facts, expected) => {
  const draft = plainLines(ghostwrite({ ...nothing, ...facts }))
  expect(draft).toMatch(expected)
  expect(draft).not.toMatch(/[{}]|undefined/)
})

const draft = (facts: Partial<EntryFacts>) => plainLines(ghostwrite({ ...nothing, ...facts }))

it('a place or an activity isn\'t taken for a job title, and freelancers have no employer', () => {
  expect(draft({ name: '向阳幼儿园', role: '食堂' })).toMatch(/^在向阳幼儿园工作/)
  expect(draft({ name: '自由职业', role: '插画师' })).toMatch(/^任插画师/)
  expect(draft({ name: '海景酒店', role: '前台' })).not.toMatch('办公室')
  expect(draft({ section: 'practice', name: '武警某部', role: '班长' })).toBe('在武警某部任班长，管【哪一块】')
})

it('a wanted job adds no questions to an activity that has nothing to do with it', () => {
  expect(draft({ section: 'schoolyard', name: '合唱团', role: '成员', jobName: '护士' })).toMatch(/^在“合唱团”任成员.+$/)
  expect(draft({ section: 'schoolyard', name: '合唱团', jobName: '会计', told: '每周出报表' })).toBe('每周出报表')
})

it('a draft asks nothing that the user has said, and has at most two questions', () => {
  const told = '实习了三个月，每天量血压，大概20个人'
  expect(draft({ name: '市一院', role: '实习护士', told })).toBe('实习了三个月，每天测量血压，约20个人')
  const more = draft({ role: '前台', told: '接电话，收快递', keywords: ['接电话', '订会议室', '会议纪要', 'Excel'] })
  expect(more).toMatch(/^接听电话，每天【多少通】\n收快递\n预订会议室/)
  expect(more.match(/【/g)).toHaveLength(2)
  expect(more).toMatch(/\n使用Excel$/)
  // Users may write 【】 themselves.
  expect(draft({ told: '理货【一】【二】【三】', keywords: ['Excel'] })).toMatch(/使用Excel$/)
})

it('replaces words such as 去年 by the year', () => {
  const year = new Date().getFullYear()
  expect(draft({ told: '去年卖了三百箱，比前年多' })).toMatch(`${year - 1}年卖了三百箱，比前年多`)
  expect(draft({ told: '去年暑假和前年暑假都在理发店洗头，和去年一样忙' }))
    .toMatch(new RegExp(`${year - 1}年暑假和${year - 2}年暑假.*和去年一样忙`, 's'))
})

it('a draft in English asks nothing if the user has said something', () => {
  const told = '1. helped my professor collect data\n2. I made coffee for 200 guests a day. I look after the till'
  expect(draft({ role: 'Research Assistant', told, inEnglish: true }))
    .toBe('Helped my professor collect data\nMade coffee for 200 guests a day\nLook after the till')
})

it.each([
  ['点单', '服务员', /^每班为【几桌】客人点单/],
  ['写用例', '软件测试', /^写测试用例【多少条】/],
  ['海报设计', '平面设计师', /设计海报【几份】/],
  ['贴发票', '会计', /^整理、粘贴发票，每天【多少张】$/],
  // 财务分析 isn't just any 分析.
  ['财务分析', '会计', /^财务分析：/],
  ['打扫卫生', '服务员', /^打扫卫生：/],
  ['备课', '教师', /^为【几年级什么课】备课/],
  ['会员办卡', '收银员', /^会员办卡：/],
  ['posters', 'Graphic Designer', /^Designed \[how many\] posters for/],
  ['tax returns', 'Accountant', /^Filed \[how many\] tax returns/],
  // "guided" doesn't contain the keyword "UI".
  ['guided tours', 'Museum Guide', /^Guided tours: /],
])('the keyword %s gets a sentence of its own, or stands alone', (keyword, jobName, expected) => {
  expect(draft({ jobName, keywords: [keyword], inEnglish: /^\w/.test(keyword) }).split('\n')[1]).toMatch(expected)
})

it('recognizes an intern by the section, or by being a student', () => {
  const nurse = { name: '市一院', role: '护士' }
  expect(draft(nurse)).toMatch('任护士')
  expect(draft({ ...nurse, title: '实习经历' })).toMatch('做护士，跟着')
  expect(draft({ ...nurse, workYear: '在校生' })).toMatch('做护士，跟着')
})

it('reads the facts and the user\'s own text from an instruction', () => {
  const entry = { ...emptyFacts, section: 'project', name: '校园二手书', keywords: ['定价', 'Excel'], inEnglish: true } as const
  const instruction = buildInstruction({ ...entry, keywords: [...entry.keywords] })
  expect(parseInstruction(finalInstruction(instruction))).toEqual(entry)
  const changed = `${instruction.replace('Excel', '选品')}卖书\n贴海报，100字以内`
  expect(parseInstruction(changed)).toMatchObject({ name: '校园二手书', keywords: ['定价', '选品'], told: '卖书\n贴海报，' })
  // Lines that the user has changed stay if a fact changes. All other lines follow the new fact.
  const now = buildInstruction({ ...entry, name: '书市', role: '店长', keywords: ['定价'] })
  expect(parseInstruction(updatedInstruction(changed, instruction, now)))
    .toMatchObject({ name: '书市', role: '店长', keywords: ['定价', '选品'], told: '卖书\n贴海报，' })
  // Each line keeps its place.
  expect(updatedInstruction('岗位：护理员\n我做过的事：', '岗位：护士\n我做过的事：', '公司：市一院\n岗位：护士\n我做过的事：'))
    .toBe('公司：市一院\n岗位：护理员\n我做过的事：')
  // The projects of an intern or the languages of a receptionist don't change the kind of entry.
  const intern = buildInstruction({ ...emptyFacts, section: 'practice', title: '实习经历', name: '市一院' })
  expect(parseInstruction(`${intern}参与2个护理项目，平时用英文`)).toMatchObject({ section: 'practice', title: '实习经历', inEnglish: false })
  expect(parseInstruction('我想应聘翻译，我是在校生，请结合“展会接待”写一段工作经历，重点写在展会上为37位客户翻译')).toMatchObject({
    section: 'practice',
    told: '在展会上为37位客户翻译',
  })
})

it('distinguishes wishes about the text from activities', () => {
  const wishes = '写得专业一点 语言简洁明了 突出沟通能力 字数控制在200字左右 分三点写 用STAR法则写 多用数据 不要太长 符合产品岗位要求 请写得正式些 帮我润色 用英文写 要求体现团队精神 （请简短些） 谢谢 请专业一点 请按上面的信息写 请帮忙写好 麻烦你润色 请为护士写一段工作经历 请翻译成英文 请使用专业术语'
  const deeds = '每周写一份周报 每天写800字 帮我妈看店 请专家讲课 接待应聘者 分拣快递 用英文接待客人 突出贡献奖 具体负责排班 补充货架 写一段代码 避免食材浪费 带大三学生 请医生会诊 请供应商报价 请用户试用 麻烦的客诉由我处理 面向应届生招聘12个岗位 求职辅导30人 请别的科室会诊 请用人部门面试 请医生写病历：每周归档'
  expect(wishes.split(' ').filter(text => parseInstruction(text).told)).toEqual([])
  expect(deeds.split(' ').filter(text => parseInstruction(text).told !== text)).toEqual([])
  for (const wish of ['请润色以下内容：', '请优化以下内容:', '帮我改一下：\n'])
    expect(parseInstruction(`${wish}我在店里卖车`).told).toBe('我在店里卖车')
})

it('two texts that are requested alternately are paid for only once each', async () => {
  const recentText = recentTexts(new Store())
  const write = vi.fn(async () => '写好了')
  for (const told of ['洗菜', '收银', '洗菜', '收银'])
    await recentText('ghostwriting', { id: 1 } as User, { told }, write, () => true)
  expect(write).toHaveBeenCalledTimes(2)
})
