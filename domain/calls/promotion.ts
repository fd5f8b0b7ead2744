/*
 * Describes the requests of two referral programmes, promoters and ambassadors, and of the pages
 * that their links open. Both have an application form, lists of invited people and posters or
 * links to share, but their forms and paths are separate. The paged lists share the `paging`
 * fields and differ in the name of the reply field that holds the page.
 */
import type { All, ListPage } from '.'
import type { Ambassador, Invitee, KolApply, KolRebateRecord, PromoteInfo, RankedAmbassador, User } from '../records'
import { aliases, get, id, number, optional, paging, post, put, text, textUpTo } from '.'

/**
 * For the promoter form, whose steps leave out each other's fields. The limit of 100 holds for
 * phone numbers and platform names alike.
 */
const shortText = optional(textUpTo(100))

/**
 * The ambassador form, sent whole both when it is first saved and when it is updated. An existing
 * resume 12 gives `resumeId` 12 and no `resumeUrl`; an uploaded file gives `resumeId` 0 and its
 * path. The inviting user isn't part of it: `save` adds `inviteUserId`, and `update` has no field
 * to change it.
 */
const applicant = {
  name: textUpTo(50),
  school: textUpTo(100),
  wechatId: textUpTo(50),
  selectDirection: number,
  /** The ambassador's resume; 0 if a file was uploaded instead. */
  resumeId: id,
  /** The path of the uploaded file, if there is one instead of a resume. */
  resumeUrl: optional(text),
  question1: textUpTo(500),
  question2: textUpTo(500),
  question3: textUpTo(500),
  advice: textUpTo(500),
}

/**
 * The HTTP method can't be guessed from a call's name: `getAmbassadorState` is a post,
 * `createDistributionCode` a get. Both forms can be read back as null, so a page must handle a
 * user without an application.
 */
const promotionCalls = {
  // Promoters. Each step of the application form sends only its own fields.
  'app/kol/kolapply/infoByUserId': get().gives<{ entity: KolApply | null }>(),
  'app/kol/kolapply/apply': post({
    name: shortText,
    phone: shortText,
    wechat: shortText,
    title: optional(textUpTo(200)),
    platformZhihu: shortText,
    platformDouyin: shortText,
    platformKuaishou: shortText,
    platformWechat: shortText,
    platformBilibili: shortText,
    platformXhongshu: shortText,
    platformName: shortText,
    platformOther: shortText,
    applyState: optional(number),
    chareModel: optional(number),
  }),
  'app/kol/withdrawalRecore/getAllKolRebate': get().gives<{ allKolRebate: number }>(),
  'app/kol/withdrawalRecore/getInviteByPage': get(paging).gives<{ page: ListPage<Invitee> }>(),
  'app/kol/withdrawalRecore/getKOLRebateList': get(paging).gives<{ kOLRebateList: ListPage<KolRebateRecord> }>(),
  'app/activity/promoteinfo/getPromoteListByType/:type': get().gives<{ list: PromoteInfo[] }>(),
  'app/activity/promoteinfo/getSharePoster/:id': get().gives<{
    promoteUser: { sharePoster: string, sharePosterTwo: string, shareUrl: string }
    /**
     * Adds the advertising texts to the entry. `getPromoteListByType` returns entries without
     * them, so they have to be loaded for one entry at a time.
     */
    promoteInfo: PromoteInfo & { promoteCopywritingList: { copywriting: string }[] }
  }>(),

  // Ambassadors
  'app/user/checkUserIsSchoolPartner': post().gives<{ ifSchoolPartner: boolean }>(),
  'app/user/applicationambassador/getAmbassadorState': post().gives<{ maxState: number }>(),
  'app/user/applicationambassador/info': post().gives<{ info: Ambassador & { applyId: number } | null }>(),
  'app/user/applicationambassador/save': post({ ...applicant, inviteUserId: text }),
  'app/user/applicationambassador/update': put(applicant),
  'app/user/applicationambassador/getRemainderTime': post().gives<{
    entity: {
      remainderDay: number
      rebateAmount: number
      withdrawalAmount: number
      gmtEnd: string
      /**
       * A number, not a boolean: comparing it with `true` would never match.
       */
      ifMemberReceive: 0 | 1
      level: number
    }
  }>(),
  ...aliases(
    ['app/user/createAmbassadorShareCodeById', 'app/user/createDistributionCode'],
    get().gives<{ userId: number, userDesId: string, nickName: string }>(),
  ),
  'app/user/getInviteFriendsQueryPage': get(paging).gives<{ page: ListPage<Invitee> }>(),
  'app/user/getRegUserListById': get().gives<{ list: RankedAmbassador[] }>(),
  'app/user/updateUserMember': post(),
  'app/user/applicationambassador/certificate': post().gives<{ id: number, mallId: number }>(),
  'app/activity/distributioncategory/getDistributionBg': get({ id: number, userDesId: text }).gives<{
    url: string
    /**
     * A second address, apart from `url` beside it; the two must not be mixed up.
     */
    entity: { shareUrl: string }
  }>(),

  // The pages that links of promoters and ambassadors open
  'wx/login/getUserInfoById': get({ shareUserId: text }).gives<{ user: Pick<User, 'id' | 'userName' | 'nickName'> }>(),
  ...aliases(
    [
      'wx/common/authMemberByTelFromActivity/:tel/:memberId/:userId/:from?',
      'wx/common/authMemberByWeixinInfoFromActivity/:tel/:memberId/:userId/:from?',
    ],
    post().gives<{ id: number, ifReceive: 0 | 1, token: string }>().inText(),
  ),

  // This call is only used by clients outside this app.
  'app/activity/promoteinfo/createSharePoster': get(),
}
export default promotionCalls

declare module '.' {
  // The body is empty because the members come from `extends`. It has to be an interface, since a
  // type alias can't be merged across modules.
  interface Calls extends All<typeof promotionCalls> {}
}
