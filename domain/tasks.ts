/** What earns points. Pages report a task by its id; the server looks whether it is really done. */
export interface Task {
  id: number
  taskName: string
  /** Points that it earns. */
  integral: number
  /** May be earned anew every day. */
  daily?: boolean
  icon: string
}

export const tasks: Task[] = [
  { id: 11, taskName: '创建本地简历', integral: 10, icon: 'i-tabler-file-plus' },
  { id: 14, taskName: '创建在线简历', integral: 20, icon: 'i-tabler-world-upload' },
  { id: 12, taskName: '高分简历', integral: 20, icon: 'i-tabler-award' },
  { id: 13, taskName: '更新在线简历', integral: 2, daily: true, icon: 'i-tabler-refresh' },
  { id: 15, taskName: '投递简历', integral: 2, daily: true, icon: 'i-tabler-send' },
  { id: 16, taskName: '分享文章', integral: 2, daily: true, icon: 'i-tabler-share-2' },
  { id: 17, taskName: '分享职位', integral: 2, daily: true, icon: 'i-tabler-share-3' },
  { id: 18, taskName: '分享简历模板', integral: 2, daily: true, icon: 'i-tabler-template' },
  { id: 24, taskName: '绑定邮箱', integral: 10, icon: 'i-tabler-mail' },
  { id: 25, taskName: '上传附件', integral: 10, icon: 'i-tabler-paperclip' },
  { id: 26, taskName: '添加求职信', integral: 10, icon: 'i-tabler-writing' },
  { id: 20, taskName: '评价APP', integral: 30, icon: 'i-tabler-star' },
  { id: 21, taskName: '撰写使用体验', integral: 50, icon: 'i-tabler-pencil' },
  { id: 22, taskName: '开通简历会员', integral: 100, icon: 'i-tabler-crown' },
  { id: 23, taskName: '购买导师辅导服务', integral: 100, icon: 'i-tabler-school' },
]
