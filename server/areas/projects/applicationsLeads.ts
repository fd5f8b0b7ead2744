/*
 * Takes in two public forms from people who are interested in a programme and stores each as a
 * lead nobody has called yet. The second form also needs the code sent to the phone. The staff's
 * queue lists the leads until one is marked as contacted.
 */
import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { firstFault } from '@domain/forms'
import { appointmentFields, leadFields, trialCourse } from '@domain/projects/programmes'
import { check } from '../../refusals'
import { mobile } from '../../services/people/codes'

/** Somebody who wants to hear more about a programme. */
interface Lead extends Stored {
  projectId: number
  userName: string
  school: string
  phone: string
  wechat: string
  /** Who has sent them, and from which advertisement they come. */
  referrer: string
  promoteId: number
  url: string
  ifCalled: 0 | 1
}

declare module '../../store' {
  interface Kinds {
    programmeLead: Lead
  }
}

export const programmeLeads: Area = ({ guest }, { store, codes, courses, desk }) => {
  const leads = store.records('programmeLead')

  guest.post('app/applyproject/submitApply', ({ body }) => {
    check(firstFault(leadFields, body))
    // The fixed values come after the spread, so they win over fields of the same name in the
    // body.
    leads.insert({ ...body, promoteId: 0, ifCalled: 0 })
  })

  guest.post('app/applyproject/saveQMRVApply', ({ body, caller }) => {
    check(firstFault(appointmentFields, body))
    // The code is split off so that it isn't stored with the lead. It is used before the insert:
    // if that throws, no lead is left behind.
    const { smsCode, ...lead } = body
    codes.use(mobile(lead.phone), 'form', smsCode, caller)
    leads.insert({ ...lead, url: '', ifCalled: 0 })
    // Answers 0 if there is no course of that name.
    return { courseId: courses.records.first({ courseName: trialCourse })?.id ?? 0 }
  })

  desk.queues.push({
    title: '想了解项目的人',
    choices: ['已联系'],
    waiting: (one, first) => leads.find({ ifCalled: 0, ...one }, first).map(({ id, userName, school, phone, wechat, referrer }) =>
      ({ id, title: `${userName} · ${phone}`, details: [`学校：${school}`, `微信：${wechat}`, referrer && `推荐人：${referrer}`].filter(Boolean).join('\n') })),
    decide: id => leads.update(id, { ifCalled: 1 }),
  })
}
