/** The default description of a school in a new online resume: hints that the user replaces by facts. */
export const honorHints = `<ul>${[
  '【国外不够知名的院校可加简短介绍：全美排名xx名，专业排名xx名】',
  'GPA：XX/4.0（专业top X%）【排名30%以后可不填写此项】',
  '主修课程：这里可以列举几项与求职岗位高度相关的课程名称，如考试成绩突出，可以在课程名称后加小括号写上分数，如财务管理（96分），一行即可，不宜多,如工作实习经历比较多，本模块可以不写',
  '荣誉/奖项：这里列举与职业相关奖项，比如XX奖学金、XX案例分析大赛XX名，量化策略投资大赛XX名、获XX峰会XX奖项',
].map(hint => `<li>${hint}</li>`).join('')}</ul>`
