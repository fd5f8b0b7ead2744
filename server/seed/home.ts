/*
 * Fills a new database with linked sample records for the home tab. The rows in `texts/home` refer
 * to each other by their place in a list, so authors and tutors are stored before posts, and
 * companies before positions; what the inserts return is then looked up by that place.
 */
import type { AdRule, Banner, CompanyEntity, JobInfo, OfferInfo, TutorInfo } from '@domain/records'
import type { Seed } from '.'
import type { Post } from '../areas/feed'
import { formatLongDate } from '@domain/dates'
import { companies, jobs, offers, people, posts, tutors } from './texts/home'

/** What the home tab shows before the community, the tutors and the positions have content of their own. */
export default (({ store, now, users, profiles }) => {
  const ago = (hours: number) => formatLongDate(new Date(now().getTime() - hours * 3_600_000))

  const banners = store.records<Banner>('banner')
  const carousel = [
    ['campus', '校招日历已更新', '/pages/recruitment/campus'],
    ['interview', '面试前，先练一遍', '/pages/interview/aiIndex'],
    ['resume', '好简历，从这里开始', '/pages/packageA/mall/tmplMallNoGeneral'],
    ['invite', '邀请好友，得求职会员', '/pages/share/shareJobMember'],
  ]
  carousel.forEach(([name, title, jumpUrl]) => banners.insert({ location: 101, ruleId: 0, imgUrl: `banner/${name}.svg`, jumpUrlType: 1, jumpUrl, title }))
  // Both dates take the year after seeding, so the period still lies ahead then: seeding in 2026
  // gives 2027-02-20 to 2027-03-20.
  store.records<AdRule>('adRule').insert({
    location: 301,
    from: 0,
    positionId: 0,
    companyId: 0,
    title: '春招备战季',
    imgUrl: 'banner/popup.svg',
    jumpUrlType: 1,
    jumpUrl: '/pages/user/member/member',
    gmtStart: `${now().getFullYear() + 1}-02-20 00:00:00`,
    gmtEnd: `${now().getFullYear() + 1}-03-20 00:00:00`,
  })

  // Holds profile ids, not user ids, because posts point to a profile. Reordering `people` changes
  // the portraits and the authors of posts.
  const authors = people.map(([name, introduction], index) => {
    const headImg = `sample/person${index + 1}.svg`
    const user = users.create({ nickName: name, headImg })
    return profiles.records.insert({ userId: user.id, name, introduction, headImg, ifLogOff: 0 }).id
  })
  // Unlike authors, tutors name their portrait themselves: 10 gives `sample/person10.svg`.
  const tutorIds = tutors.map(([tutorNameEn, job, person]) =>
    store.records<TutorInfo>('tutorInfo').insert({ tutorNameEn, job, photo: `sample/person${person}.svg`, delFlag: 0, status: 1 }).id)

  const stored = store.records<Post>('post')
  // Each line of `text` becomes a paragraph: two lines give `<p>a</p><p>b</p>`. `tutor` is
  // compared with `undefined` because 0 is a valid place, the first tutor. An answer in third
  // place gets `replyId` 3, any other post 0.
  posts.forEach(({ title, text, by, tutor, answer, cover, hours, counts: [helpNum, commentNum, views] }, index) => stored.insert({
    type: answer ? 1 : 0,
    replyId: answer ? index + 1 : 0,
    title,
    content: text.split('\n').map(line => `<p>${line}</p>`).join(''),
    coverPic: cover ? `sample/cover${cover}.svg` : '',
    homepageId: authors[by],
    tutorId: tutor === undefined ? 0 : tutorIds[tutor],
    helpNum,
    commentNum,
    views,
    gmtCreate: ago(hours),
  } as Post))

  const employers = companies.map(([companyNickName, companyName, industryName, city, introduce], index) =>
    store.records<CompanyEntity>('company').insert({ companyName, companyNickName, industryName, city, introduce, companyLogo: `sample/company${index + 1}.svg` }))
  // `company` is a place in `companies`, counted from 0; the city comes from that company too.
  jobs.forEach(([jobName, company, jobType, compensationUnit, salaryMoneyLowest, salaryMoneyLimit, monthSalary, keywords], index) => store.records<JobInfo>('jobInfo').insert({
    companyJobId: index + 1,
    jobName,
    companyName: employers[company].companyName,
    companyEntity: employers[company],
    workCity: employers[company].city,
    jobType,
    compensationUnit,
    salaryMoneyLowest,
    salaryMoneyLimit,
    monthSalary,
    keywords,
  }))

  offers.forEach(([studentName, offerCompany]) => store.records<OfferInfo>('offerInfo').insert({ studentName, offerCompany }))
}) satisfies Seed
