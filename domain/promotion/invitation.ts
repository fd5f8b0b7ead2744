/** What friends read and see who are invited to register. `picture` is a path below `FILE_URL`. */
export const invitation = {
  title: '简历会员限时领取，推荐你一个超好用的简历神器',
  text: '专属AI检测，一键翻译等功能，做任务，领会员，手慢无！',
  picture: 'gift/member.svg',
}
