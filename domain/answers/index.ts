import type { CommunityAnswers } from './community'
import type { CommunityPeopleAnswers } from './communityPeople'
import type { HomeAnswers } from './home'
import type { JobsAnswers } from './jobs'
import type { MockInterviewAnswers } from './mockInterview'
import type { MoneyAnswers } from './money'
import type { PeopleAnswers } from './people'
import type { PersonalityAnswers } from './personality'
import type { QuestionsAnswers } from './questions'
import type { ResumesAnswers } from './resumes'
import type { TablesAnswers } from './tables'

/**
 * What each call gives beside its code and message, under its path: the server must answer it, and the app may rely on
 * it. `void` is a call that only says that it is done.
 */
export interface Answers extends CommunityAnswers, CommunityPeopleAnswers, HomeAnswers, JobsAnswers, MockInterviewAnswers, MoneyAnswers, PeopleAnswers, PersonalityAnswers, QuestionsAnswers, ResumesAnswers, TablesAnswers {}

export type { ListPage } from '../calls'
