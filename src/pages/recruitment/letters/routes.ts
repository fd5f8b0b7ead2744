/*
 * Maps the pages for letters, their attachments and sent mails to lazily imported components. Two
 * components serve two paths each and are told apart by `letter` or `kind`.
 */
import type { Route } from '@/platform/routes'

const write = () => import('./writeMail.vue')
const rename = () => import('./rename.vue')
/**
 * The query is part of the home: letters return to `itemId=2` of the settings page, and renaming a
 * file returns to `itemId=3`.
 */
const home = 'pages/recruitment/jobSet?itemId=2'

export default [
  { path: 'pages/recruitment/jobSet', page: () => import('./jobSet.vue'), title: '求职设置', home: 'pages/recruitment/recommendPosition' },
  { path: 'pages/recruitment/emailTemplate', page: () => import('./emailTemplate.vue'), title: '新建求职信', home },
  { path: 'pages/recruitment/editJobEmail', page: write, title: '求职信', home, props: { letter: true } },
  { path: 'pages/recruitment/updateEmailName', page: rename, title: '重命名', home, props: { kind: 'email' } },
  { path: 'pages/recruitment/updateAttachName', page: rename, title: '重命名', home: 'pages/recruitment/jobSet?itemId=3', props: { kind: 'file' } },
  { path: 'pages/job/writeEmail', page: write, title: '写邮件', home },
  { path: 'pages/job/sendRecord', page: () => import('./sendRecord.vue'), title: '已发送的邮件', home },
] satisfies Route[]
