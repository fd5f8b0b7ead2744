import type { SectionEntry, User } from '@domain/records'
import type { Area } from '../../api'
import { companyName } from '@domain/jobs/positions'
import { jobPreferenceTexts, profileTexts } from '@domain/people/profileText'
import { recommendationStates } from '@domain/records'
import { sections } from '@domain/resumes/sections'
import { plainText } from '@domain/richText'
import { withoutContacts } from '../../services/model/modelTask'

const shownSections = ['education', 'practice', 'project'] as const

/**
 * Online resumes whose owners want to be recommended to employers. The staff show them to employers without name and
 * contacts, and can invite their owners to apply.
 */
export const recommendedResumes: Area = (_, { desk, positions, messages, onlineResumes, resumes, users }) => {
  function deskEntry(user: User) {
    const preferences = users.jobInfo(user)!
    const { info: [lists] } = resumes.withoutSamples(resumes.records.get(user.onlineCvId)!)
    const entries = shownSections.flatMap(kind => lists[kind].map((entry: SectionEntry) => {
      const { name, role = '', text } = sections[kind]
      return [entry[name], entry[role], plainText(entry[text] ?? '')].filter(Boolean).join(' · ')
    }))
    const summary = [...profileTexts(user, preferences), ...jobPreferenceTexts(preferences)].join(' · ')
    const details = [summary, plainText(user.personalAdvantage), ...entries].filter(Boolean).join('\n')
    return withoutContacts({ id: user.id, title: preferences.preferenceJob.replaceAll(',', '、'), details })
  }

  desk.queues.push({
    title: '推荐给HR的在线简历',
    // Incomplete resumes are listed, too: from a shorter list the desk would conclude that there is no next page.
    waiting: (byId, limit) => users.records
      .find({ ifRecommend: recommendationStates.on, ...byId }, { latestFirst: true, ...limit })
      .map(user => onlineResumes.describeMissing(user, users.jobInfo(user))
        ? { id: user.id, title: '在线简历待补全，暂不推荐', details: '', isReadOnly: true }
        : deskEntry(user)),
    choices: ['邀请投递'],
    inputs: { 职位的网址或编号: 'text' },
    ifAnytime: true,
    decide(id, _, remark, { 职位的网址或编号: position = '' } = {}) {
      const job = positions.get(position.split('=').at(-1))
      const text = [`${job.jobName} · ${job.workCity}`, remark].filter(Boolean).join('\n')
      messages.notify(id, `${companyName(job)}邀请您投递`, text, `/pages/job/invitationDelivery?jobId=${job.id}`)
    },
  })
}
