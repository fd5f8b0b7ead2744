import { loadSession } from '@/common/session'
import { openPage, replacePage, switchTab } from '@/platform/pages'
import { findRoute } from '@/platform/routes'

/** The icon of each task, and the page on which it is done. Tasks are hidden if the app lacks the page `needs`. */
const places: Record<string, { icon: string, needs?: string, go: () => unknown }> = {
  更新在线简历: {
    icon: 'i-tabler-refresh',
    go: async () => {
      const { user } = await loadSession()
      return user?.onlineCvId ? openPage('/pages/onlinecv/onlineCv', { cvId: user.onlineCvId }) : switchTab('/pages/cv/index')
    },
  },
  投递简历: { icon: 'i-tabler-send', needs: 'pages/recruitment/myDelivery', go: () => switchTab('/pages/recruitment/recommendPosition') },
  分享文章: { icon: 'i-tabler-share-2', go: () => openPage('/pages/pro-sch/advice') },
  分享职位: { icon: 'i-tabler-share-3', go: () => switchTab('/pages/recruitment/recommendPosition') },
  分享简历模板: { icon: 'i-tabler-template', go: () => replacePage('/pages/packageA/mall/tmplMall') },
  创建本地简历: { icon: 'i-tabler-file-plus', go: () => openPage('/pages/cv/newCv') },
  高分简历: { icon: 'i-tabler-award', go: () => switchTab('/pages/cv/index') },
  创建在线简历: { icon: 'i-tabler-world-upload', go: () => switchTab('/pages/cv/index') },
  评价APP: { icon: 'i-tabler-star', needs: 'pages/user/purse/reviewIntegral', go: () => openPage('/pages/user/purse/reviewIntegral', { type: 'review' }) },
  撰写使用体验: { icon: 'i-tabler-pencil', needs: 'pages/user/purse/reviewIntegral', go: () => openPage('/pages/user/purse/reviewIntegral', { type: 'experience' }) },
  开通简历会员: { icon: 'i-tabler-crown', go: () => openPage('/pages/user/member/member') },
  购买导师辅导服务: { icon: 'i-tabler-school', needs: 'pages/mentor-tutor/index', go: () => openPage('/pages/mentor-tutor/index') },
  绑定邮箱: { icon: 'i-tabler-mail', go: () => openPage('/pages/user/set/updateEmail') },
  上传附件: { icon: 'i-tabler-paperclip', needs: 'pages/recruitment/jobSet', go: () => openPage('/pages/recruitment/jobSet', { itemId: 3 }) },
  添加求职信: { icon: 'i-tabler-writing', needs: 'pages/recruitment/emailTemplate', go: () => openPage('/pages/recruitment/emailTemplate') },
}

export const taskIcon = (taskName: string) => places[taskName]?.icon ?? 'i-tabler-coin'

/** Whether the app has the page on which a task is done. */
export function canBeDone({ taskName }: { taskName: string }) {
  const { needs } = places[taskName] ?? {}
  return !needs || !!findRoute(needs)
}

/** Pages that replace those in `places` if the task is opened from 我的. */
const pagesFromMine: Record<string, string | undefined> = {
  分享文章: '/pages/community/index',
  创建本地简历: '/pages/packageA/mall/tmplMall',
}

/** Opens the page on which a task is done. */
export function openPointTask({ taskName }: { taskName: string }, isMine = false) {
  const page = isMine && pagesFromMine[taskName]
  return page ? openPage(page) : places[taskName]?.go()
}
