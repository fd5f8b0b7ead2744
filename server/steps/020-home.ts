import type { Step } from '.'
import { tutors as texts } from './texts/home'

/** Adds the carousel of the home tab, its seasonal advertisement, and three sample tutors. */
export const fill: Step = ({ store, tutors }) => {
  const banners = store.records('banner')
  const carousel = [
    ['campus', '校招日历已更新', '/pages/recruitment/campus'],
    ['interview', '面试前，先练一遍', '/pages/interview/aiIndex'],
    ['resume', '好简历，从这里开始', '/pages/packageA/mall/tmplMallNoGeneral'],
    ['invite', '邀请好友，得求职会员', '/pages/share/shareJobMember'],
  ]
  carousel.forEach(([name, title, jumpUrl]) => banners.insert({ location: 101, ruleId: 0, imgUrl: `banner/${name}.svg`, jumpUrlType: 1, jumpUrl, title }))
  store.records('adRule').insert({
    location: 301,
    from: 0,
    positionId: 0,
    companyId: 0,
    title: '春招备战季',
    imgUrl: 'banner/popup.svg',
    jumpUrlType: 1,
    jumpUrl: '/pages/user/member/member',
    gmtStart: '02-20',
    gmtEnd: '03-20',
  })

  texts.forEach(([tutorNameEn, job, person]) => tutors.add({ tutorNameEn, job, photo: `sample/person${person}.svg`, status: 1 }))
}
