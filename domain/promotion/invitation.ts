/** Preview of a shared invitation. The path of the picture is relative to `FILE_URL`. */
export const invitation = {
  title: '简历会员限时领取，推荐你一个超好用的简历神器',
  text: '专属AI检测，一键翻译等功能，做任务，领会员，手慢无！',
  picture: 'gift/member.svg',
}

/** Preview of an invitation that an ambassador shares. */
export const ambassadorInvitation = (name: string) => ({
  title: `${name}送你15天简历会员。上Velto简历，轻松拿Offer`,
  text: '专属AI检测、一键简历翻译、海量简历案例，一款超级智能的简历神器',
  picture: invitation.picture,
})

/** Reminds an invited friend to use the app, which earns the inviter a reward. */
export const reminder = { title: '使用Velto简历 帮助好友得奖励', text: '完成以下任意一项即可' }
