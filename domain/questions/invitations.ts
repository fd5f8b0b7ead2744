/** The picture of shared links to questions and tests. */
export const questionPicturePath = 'share/interview.svg'

/** The text of a shared link to a question that has no description. */
export const defaultQuestionText = (companyName: string) =>
  `${companyName && `题目来源：${companyName}，`}更多笔试面试题，上Velto简历，拿高薪offer!`

/** Previews of shared links. `picture` is a path below `CDN_FILE_URL`. */
export const predictionCard = {
  title: '推荐一个AI面试押题神器，助你轻松拿下心仪Offer',
  text: '支持求职面试，自主招生，保研，小升初等各个面试场景',
  picture: 'share/prediction.svg',
}
export const mockInterviewCard = {
  title: '推荐一个AI模拟面试神器，面试前多练习，求职通关率翻倍！',
  text: '五道题，开口回答，结束后有一份报告',
  picture: 'share/mockInterview.svg',
}
