import type { CommunityAnswers } from './community'
import type { CommunityPeopleAnswers } from './communityPeople'
import type { MockInterviewAnswers } from './mockInterview'
import type { MoneyAnswers } from './money'
import type { PeopleAnswers } from './people'
import type { PersonalityAnswers } from './personality'
import type { QuestionsAnswers } from './questions'
import type { ResumesAnswers } from './resumes'

/**
 * What each call gives beside its code and message, under its path: the server must answer it, and the app may rely on
 * it. `void` is a call that only says that it is done.
 */
export interface Answers extends CommunityAnswers, CommunityPeopleAnswers, MockInterviewAnswers, MoneyAnswers, PeopleAnswers, PersonalityAnswers, QuestionsAnswers, ResumesAnswers {}

export type { ListPage } from '../calls'
