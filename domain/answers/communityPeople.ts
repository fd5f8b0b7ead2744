import type { ListPage } from '.'
import type { Member, ShownMessage } from '../records'

export interface CommunityPeopleAnswers {
  'app/messageinfo/getUserMessageNoRead': { userMessageTypeNum: { [k: string]: number } }
  'app/messageinfo/queryMessageListByType': { page: ListPage<ShownMessage> }
  'app/messageinfo/queryMessageListBySystem': { page: ListPage<ShownMessage> }
  'app/user/userhomepage/addFollow': void
  'app/user/userhomepage/cancelFollow': void
  'app/user/userhomepage/addFollowFromRecommendList': void
  'app/article/articleinfo/getFollowUserListIndex': { ifShowFollowDialog: boolean, userHomepageVoList: Member[] }
  'app/article/articleinfo/getFollowUserList': { ifShowFollowDialog: boolean, userHomepageVoList: Member[] }
}
