/*
 * Maps the page paths for job letters, their settings and sent mails to components that load on
 * first use. `writeMail` and `rename` serve two paths each, and `props` tells them which variant
 * to show. `satisfies` checks each entry against `Route` without widening its type.
 */
import type { Route } from '@/platform/routes'

const writeMail = () => import('./writeMail.vue')
const rename = () => import('./rename.vue')
/**
 * Includes a query, so it isn't equal to any `path` below. The entry for attachment names has
 * `itemId=3` instead.
 */
const home = 'pages/recruitment/jobSet?itemId=2'

export default [
  { path: 'pages/recruitment/jobSet', page: () => import('./applicationSettings.vue'), title: '求职设置', home: 'pages/recruitment/recommendPosition' },
  { path: 'pages/recruitment/emailTemplate', page: () => import('./newLetter.vue'), title: '新建求职信', home },
  { path: 'pages/recruitment/editJobEmail', page: writeMail, title: '求职信', home, props: { letter: true } },
  { path: 'pages/recruitment/updateEmailName', page: rename, title: '重命名', home, props: { kind: 'email' } },
  { path: 'pages/recruitment/updateAttachName', page: rename, title: '重命名', home: 'pages/recruitment/jobSet?itemId=3', props: { kind: 'file' } },
  { path: 'pages/job/writeEmail', page: writeMail, title: '写邮件', home },
  { path: 'pages/job/sendRecord', page: () => import('./sentMails.vue'), title: '已发送的邮件', home },
] satisfies Route[]
