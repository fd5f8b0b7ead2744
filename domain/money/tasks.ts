/** A task for which users earn points. Pages report that a task is done by its id, and the server checks it. */
export interface Task {
  id: number
  taskName: string
  /** How many points the user earns. */
  integral: number
  /** Users can do this task again every day. */
  daily?: boolean
  /** Users earn `integral` points for each yuan of a purchase. */
  perYuan?: boolean
}

export const taskIds = {
  createResume: 11,
  highScoreResume: 12,
  updateOnlineResume: 13,
  createOnlineResume: 14,
  applyForJob: 15,
  shareArticle: 16,
  sharePosition: 17,
  shareTemplate: 18,
  reviewApp: 20,
  describeExperience: 21,
  buyMembership: 22,
  buyTutorService: 23,
  bindEmail: 24,
  uploadAttachment: 25,
  addLetter: 26,
} as const

export const tasks: Task[] = [
  { id: taskIds.createResume, taskName: '创建本地简历', integral: 20 },
  { id: taskIds.createOnlineResume, taskName: '创建在线简历', integral: 30 },
  { id: taskIds.highScoreResume, taskName: '高分简历', integral: 20 },
  { id: taskIds.updateOnlineResume, taskName: '更新在线简历', integral: 4, daily: true },
  { id: taskIds.applyForJob, taskName: '投递简历', integral: 4, daily: true },
  { id: taskIds.shareArticle, taskName: '分享文章', integral: 4, daily: true },
  { id: taskIds.sharePosition, taskName: '分享职位', integral: 4, daily: true },
  { id: taskIds.shareTemplate, taskName: '分享简历模板', integral: 4, daily: true },
  { id: taskIds.bindEmail, taskName: '绑定邮箱', integral: 10 },
  { id: taskIds.uploadAttachment, taskName: '上传附件', integral: 10 },
  { id: taskIds.addLetter, taskName: '添加求职信', integral: 20 },
  { id: taskIds.reviewApp, taskName: '评价APP', integral: 300 },
  { id: taskIds.describeExperience, taskName: '撰写使用体验', integral: 500 },
  { id: taskIds.buyMembership, taskName: '开通简历会员', integral: 1, perYuan: true },
  { id: taskIds.buyTutorService, taskName: '购买导师辅导服务', integral: 1, perYuan: true },
]

/** Values of `type` in submissions: the proof that a user has done a task, which the staff review. */
export const submissionTypes = { appStoreReview: 1, experience: 2 } as const
/** Values of `state` in submissions for tasks. */
export const submissionStates = { inReview: 0, refused: 1, accepted: 2 } as const

/** Says how often users can earn points by a task, such as "每天一次". */
export const howOften = ({ daily, perYuan }: Task) => perYuan ? '每付1元' : daily ? '每天一次' : ''

/** The tabs of the task list. `id` is the value of `type` in requests for the list. */
export const taskTabs = [
  { id: 0, name: '全部', includes: () => true },
  { id: 1, name: '每日任务', includes: ({ daily }: Task) => !!daily },
  { id: 2, name: '成长任务', includes: ({ daily, perYuan }: Task) => !daily && !perYuan },
  { id: 3, name: '消费任务', includes: ({ perYuan }: Task) => !!perYuan },
]
