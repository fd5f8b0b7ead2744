/** The kinds of resumes that users can choose from, with a sample for each in Chinese and some in English. */
export const resumeKinds = [
  { name: '零经验', text: '没有实习也能写满一页', chId: 784, enId: 818 },
  { name: '学生求职', text: '校招、实习通用', chId: 785, enId: 816 },
  { name: '申请研究生', text: '突出学术与科研', chId: 786, enId: 819 },
  { name: '工作通用', text: '有工作经验的求职者', chId: 788, enId: 828 },
  { name: '投行/咨询', text: '数字说话，结构严谨', chId: 787, enId: 792 },
  { name: '证券/基金', text: '研究与业绩并重', chId: 790 },
  { name: '程序/研发', text: '技术栈与项目难点', chId: 780 },
  { name: '市场/销售', text: '业绩与增长', chId: 789 },
]
