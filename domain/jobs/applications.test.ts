/*
 * Checks the labels, sizes, names and titles around job applications, and the search for blanks
 * left in a letter. Each row pairs a computed result with the expected one, and a single `toEqual`
 * compares them. The results are computed while the table is built, before the first test runs, so
 * a call that throws stops the whole file and not just its row.
 */
import { expect, it } from 'vitest'
import { practiceSize } from '../projects/workspace'
import { applicationTitle, dayLabels, nameParts, sizeText, weekday } from './applications'
import { letters, missingIn } from './letters'

/**
 * Fixed at 10:00 Beijing time, so that the day labels don't depend on when or where the tests run.
 */
const now = new Date('2026-03-05T10:00:00+08:00')

// Days are counted by the calendar: from 23:59 on March 2 to `now` is under two and a half days,
// yet the label says 3. `sizeText` goes no higher than MB, and `practiceSize` still writes exactly
// 1024 KB in KB. A title that names a different job is replaced, while "产品经理" is kept for
// "产品经理（应届）". `slice(4, -5)` strips "正文里的" and "还没有填写" from the message, leaving the blank that
// was found. The last row demands that each letter in `letters` has something to fill in.
it.each([
  [dayLabels.sent('2026-03-05 09:00:00', now), '于今天投递'],
  // Yesterday evening is yesterday, less than a day ago or not.
  [dayLabels.cancelled('2026-03-04 20:00:00', now), '1天前取消'],
  [dayLabels.viewed('2026-03-02 23:59:00', now), '查看于3天前'],
  [dayLabels.viewed('', now), '未知'],
  [dayLabels.interview('2026-03-06', now), '1天后面试'],
  [dayLabels.interview('2026-03-05', now), '今天面试'],
  [dayLabels.interview('2026-03-02', now), '3天前面试'],
  [weekday('2026-03-05'), '星期四'],
  [weekday('2026-12-27'), '星期日'],
  [sizeText(0), '0kb'],
  [sizeText(500), '500.00byte'],
  [sizeText(1536), '1.50KB'],
  [sizeText(3 * 1024 ** 3), '3072.00MB'],
  [practiceSize(1536), '1.5KB'],
  [practiceSize(1024 ** 2), '1024KB'],
  [practiceSize(3 * 1024 ** 2), '3M'],
  [nameParts('我的.简历.PDF'), { name: '我的.简历', suffix: 'pdf' }],
  [nameParts('.bashrc'), { name: '.bashrc', suffix: '' }],
  [applicationTitle('', '护士', ['林晓']), '应聘护士-林晓'],
  [applicationTitle('应聘产品经理-林晓', '产品经理（应届）', ['林晓']), '应聘产品经理-林晓'],
  [applicationTitle('跳槽求职', '护士', ['林晓']), '应聘护士-林晓'],
  [applicationTitle('应聘小学语文教师-林晓', '新媒体编辑', ['林晓']), '应聘新媒体编辑-林晓'],
  [applicationTitle('申请产品实习-林晓', '会计', ['林晓']), '应聘会计-林晓'],
  [applicationTitle('应届求职', '', ['林晓']), '求职-林晓'],
  [applicationTitle('Graduate application', '', ['Xiao Lin'], 1), 'Job application-Xiao Lin'],
  [applicationTitle('求职信', '厨师', ['', '林晓']), '求职信-厨师-林晓'],
  [missingIn('<p>【自我介绍】</p><p>【姓名】林晓</p><p>曾获【优秀护士】称号</p>'), ''],
  [missingIn('<p>感谢您的时间。</p><p>【姓名】</p><p>3月5日</p>'), '正文里的【姓名】还没有填写'],
  [missingIn('<p>【几天】都可以到岗</p>'), '正文里的【几天】还没有填写'],
  [
    [
      '尊敬的【公司名称】招聘负责人：',
      '【你的名字】',
      '【XX大学】的应届生',
      '我在【某公司】实习过',
      'Dear 【Company】,',
      'I work at [Company Name].',
      '【Your Name】 from Wuhan',
      '【获奖经历】曾获【武汉大学】【双十一】团队奖，见[1]',
      'I led 【Exxon】 projects',
      '【期待面谈】 谢谢',
      '【某三甲医院实习】负责静脉输液',
    ].map(line => !!missingIn(line)),
    [true, true, true, true, true, true, true, false, false, false, false],
  ],
  [
    [
      '[Phone] 13800000000',
      '【应聘职位】会计｜【毕业院校】武汉大学',
      '【姓名】林晓 【电话】13800000000 【邮箱】lin@mail.cn',
      '<p>【姓名】</p><p>林晓</p><p>【联系电话】</p><p><br></p><p>138-0000-0000</p>',
      'I have read [How we built your editor] twice',
      '◆【姓名】林晓【年龄】22岁【电话】13800000000【邮箱】lin@mail.cn',
      '我在XX快递分拣过包裹，使破损减少了一半',
    ].map(missingIn),
    ['', '', '', '', '', '', ''],
  ],
  [
    [
      '【公司名称】招聘负责人：',
      '【公司名称】的老师，您好！',
      '<p>【姓名】</p><p>电话：13800000000</p>',
      '<p>[Date]</p><p>Dear Hiring Manager,</p>',
      '【姓名】林晓 【电话】',
      '【姓名】毕业于【学校】会计专业',
      'I apply for the [Job Title] position',
      'As [insert job title] I led a team',
      '您好，我是××大学的学生',
      '我在____公司实习过',
    ].map(line => missingIn(line).slice(4, -5)),
    ['【公司名称】', '【公司名称】', '【姓名】', '[Date]', '【电话】', '【学校】', '[Job Title]', '[insert job title]', '××', '__'],
  ],
  [letters.filter(({ content }) => !missingIn(content)), []],
])('%j reads %j', (told, wanted) => expect(told).toEqual(wanted))
