import type { EmailBody } from '../records'

/** A ready letter. What stands in 【】 comes from the sender's resume. */
const letter = (id: number, title: string, ...lines: string[]): EmailBody =>
  ({ id, lang: id >= 6 ? 1 : 0, title, content: lines.map(line => `<p>${line}</p>`).join('') })

export const letters: EmailBody[] = [
  letter(
    1,
    '应届求职',
    '您好：',
    '我是【学校】【专业】的【姓名】，今年毕业，想应聘贵公司正在招聘的这个职位。',
    '在校期间，我把专业课里学到的方法用在了课程项目和实习中：先弄清楚问题，再动手，最后把结果讲明白。具体做了什么、做到什么程度，都写在附件的简历里。',
    '如果有机会见面，我可以带上当时的作品，详细说说其中最难的一步是怎么解决的。面试时间我都可以配合，电话：【电话】。',
    '感谢您抽时间阅读，祝工作顺利。',
    '【姓名】',
  ),
  letter(
    2,
    '实习求职',
    '您好：',
    '我是【学校】【专业】的在校生【姓名】，想申请贵公司的实习职位。',
    '每周能到岗几天、能实习多久，我已经写在简历里，期间没有其他安排，可以稳定地跟完一个项目。交给我的事，我会当天回复进度，遇到不懂的先查，再带着自己的想法来问。',
    '附件是我的简历。如果需要先做一个小任务，我很乐意试试。电话：【电话】。',
    '期待您的回复。',
    '【姓名】',
  ),
  letter(
    3,
    '主动自荐',
    '您好：',
    '我是【学校】【专业】的【姓名】。我一直在关注贵公司做的事情，想自荐加入。',
    '我暂时没有看到完全对应的招聘信息，所以先把简历发给您。我最擅长的事情和能拿出来的作品都列在里面，您可以看看哪个团队用得上。',
    '如果现在没有合适的位置，也希望您留下这份简历，以后有机会时联系我。电话：【电话】。',
    '感谢您的时间。',
    '【姓名】',
  ),
  letter(
    5,
    '跳槽求职',
    '您好：',
    '我是【姓名】，看到贵公司正在招聘的职位，与我目前的工作方向一致，特此应聘。',
    '过去的工作里，我负责的内容和结果都写在附件的简历中，每一项都可以说明我做了哪些决定、数字从哪里来。换工作是希望把同样的事做得更深，而不是换一个行业重新开始。',
    '我的到岗时间可以商量，工作日晚上或周末都方便沟通。电话：【电话】。',
    '期待与您交流。',
    '【姓名】',
  ),
  letter(
    6,
    'Graduate application',
    'Dear Hiring Manager,',
    'I am graduating from 【University】 in 【Major】 this year and would like to apply for the position you have advertised.',
    'My course projects and internships taught me to ask what the problem really is before I start, and to explain the result in plain words afterwards. My résumé, attached, says what I did and how it turned out.',
    'I would be glad to walk you through the piece of work I am proudest of. You can reach me on 【Phone】 at any time.',
    'Thank you for reading.',
    'Kind regards,',
    '【Name】',
  ),
  letter(
    8,
    'Internship or first contact',
    'Dear Hiring Manager,',
    'I study 【Major】 at 【University】 and am looking for a place in your team, as an intern or wherever I can be of use.',
    'I learn quickly, report where I stand, and finish what I begin. The attached résumé lists my projects and the dates on which I am available.',
    'If you would like to see how I work, please send me a small task. My number is 【Phone】.',
    'Kind regards,',
    '【Name】',
  ),
  letter(
    9,
    'Experienced application',
    'Dear Hiring Manager,',
    'I am writing to apply for the position you have advertised, which continues the work I do today.',
    'The attached résumé describes what I was responsible for and what came of it; I am happy to explain the decisions behind each result.',
    'My notice period is open to discussion, and I am free to talk on weekday evenings. My number is 【Phone】.',
    'Kind regards,',
    '【Name】',
  ),
]

/** The kinds of letter that the app offers, with their ready letter in Chinese and in English. */
export const letterKinds = [
  { name: '应届求职', text: '第一份正式工作', ids: [1, 6] },
  { name: '跳槽求职', text: '带着经验换一家', ids: [5, 9] },
  { name: '实习求职', text: '在校生找实习', ids: [2, 8] },
  { name: '主动自荐', text: '还没有看到招聘信息', ids: [3, 8] },
] as const

/** What helps while one writes to an employer. */
export const letterTips = [
  { title: '主题怎么写', content: '招聘信息里有要求，就照着写；没有要求时写“应聘职位-姓名-学校或年限”，让对方不打开也知道是谁、投什么。' },
  { title: '正文写多长', content: '手机上一屏以内。说清三件事：你是谁，为什么是这个职位，哪一段经历能证明。其余的留给简历。' },
  { title: '怎么说自己的优势', content: '一个例子胜过三个形容词。把“沟通能力强”换成“组织过两百人的迎新，提前一周把分工讲清楚”。' },
  { title: '附件要注意什么', content: '简历用PDF，文件名写上姓名和职位。作品太大时放最好的一件，正文里说明其余的可以再发。' },
  { title: '什么时候发', content: '工作日上午更容易被当天看到。三到五个工作日没有回复，可以礼貌地跟进一次。' },
]
