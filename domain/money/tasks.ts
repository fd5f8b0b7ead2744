/** What earns points. Pages report a task by its id; the server looks whether it is really done. */
export interface Task {
  id: number
  taskName: string
  /** Points that it earns. */
  integral: number
  /** May be earned anew every day. */
  daily?: boolean
  /** Earns so many for each yuan paid, whenever something is bought. */
  perYuan?: boolean
}

export const tasks: Task[] = [
  { id: 11, taskName: '创建本地简历', integral: 20 },
  { id: 14, taskName: '创建在线简历', integral: 30 },
  { id: 12, taskName: '高分简历', integral: 20 },
  { id: 13, taskName: '更新在线简历', integral: 4, daily: true },
  { id: 15, taskName: '投递简历', integral: 4, daily: true },
  { id: 16, taskName: '分享文章', integral: 4, daily: true },
  { id: 17, taskName: '分享职位', integral: 4, daily: true },
  { id: 18, taskName: '分享简历模板', integral: 4, daily: true },
  { id: 24, taskName: '绑定邮箱', integral: 10 },
  { id: 25, taskName: '上传附件', integral: 10 },
  { id: 26, taskName: '添加求职信', integral: 20 },
  { id: 20, taskName: '评价APP', integral: 300 },
  { id: 21, taskName: '撰写使用体验', integral: 500 },
  { id: 22, taskName: '开通简历会员', integral: 1, perYuan: true },
  { id: 23, taskName: '购买导师辅导服务', integral: 1, perYuan: true },
]

/** When a task earns points: "每天一次". */
export const howOften = ({ daily, perYuan }: Task) => perYuan ? '每付1元' : daily ? '每天一次' : ''

/** The tabs of the points mall, by the `type` that they ask for. */
export const taskKinds = [
  { id: 0, name: '全部', holds: () => true },
  { id: 1, name: '每日任务', holds: ({ daily }: Task) => !!daily },
  { id: 2, name: '成长任务', holds: ({ daily, perYuan }: Task) => !daily && !perYuan },
  { id: 3, name: '消费任务', holds: ({ perYuan }: Task) => !!perYuan },
]
