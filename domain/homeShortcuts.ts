/** What a shortcut opens: a web address, a page of the app, or a tab. */
export const urlTypes = { webAddress: 0, page: 1, tab: 2 } as const
type UrlType = typeof urlTypes[keyof typeof urlTypes]

/** A shortcut in the grid on the home tab. */
export interface Shortcut {
  id: number
  name: string
  iconName: string
  urlType: UrlType
  jumpUrl: string
  /** The position in the grid, from 0. */
  sortNumber?: number
  isShow?: 0 | 1
  /** If it isn't 0, the shortcut can be moved, but not removed. */
  ifFixed?: number
}

const rows: [id: number, name: string, iconName: string, urlType: UrlType, jumpUrl: string][] = [
  [15, '我的简历', 'qe_cv_icon', 2, '/pages/cv/index'],
  [16, '简历模板', 'qe_tmpl_icon', 1, '/pages/packageA/mall/tmplMallNoGeneral'],
  [17, '导师辅导', 'qe_tutor_icon', 1, '/pages/mentor-tutor/index'],
  [18, '校招日历', 'qe_campus_icon', 1, '/pages/recruitment/campus'],
  [19, '求职微课', 'qe_course_icon', 1, '/pages/project/info?projectType=course'],
  [20, '面试押题', 'qe_aiinterview_icon', 1, '/pages/interview/aiIndex'],
  [21, '模拟面试', 'qe_mockint_icon', 1, '/pages/mockInterview/index'],
  [22, '面试题库', 'qe_interview_icon', 1, '/pages/interview/index'],
  [23, '职业测评', 'qe_personality_icon', 1, '/pages/personality/index'],
  [24, '职业规划', 'qe_career_icon', 1, '/pages/career/index'],
  [25, '求职信', 'qe_email_icon', 1, '/pages/recruitment/jobSet?from=emailTmpl'],
  [26, '面试经验', 'qe_interviewexper_icon', 1, '/pages/community/index'],
  [27, '求职陪伴', 'qe_1v1_icon', 1, '/pages/project/1V1'],
  [28, '岗位热招', 'qe_job_icon', 2, '/pages/recruitment/recommendPosition'],
  [29, '求职内推', 'qe_pushjob_icon', 2, '/pages/recruitment/recommendPosition'],
  [30, '环球研学', 'qe_hqyx_icon', 1, '/pages/project/info?projectType=training'],
  [31, '国际义工', 'qe_gjyg_icon', 1, '/pages/project/info?projectType=volunteer'],
  [32, '活动中心', 'qe_activity_icon', 1, '/pages/activity/center'],
]

/** The shortcuts of users who haven't arranged their own. */
export const defaultShortcuts: Shortcut[] = rows.map(([id, name, iconName, urlType, jumpUrl]) => ({
  id,
  name,
  iconName,
  urlType,
  jumpUrl,
}))

/** Shortcuts that can't be removed: the user's own resumes. */
export const fixedShortcuts = [15]

/** Returns the shortcuts with the given ids, in the order of the ids. */
export function shortcutsWithIds(ids: number[]): Shortcut[] {
  const known = ids.flatMap(id => defaultShortcuts.find(shortcut => shortcut.id === id) ?? [])
  return known.map((shortcut, sortNumber) => ({
    ...shortcut,
    sortNumber,
    isShow: 1,
    ifFixed: Number(fixedShortcuts.includes(shortcut.id)),
  }))
}
