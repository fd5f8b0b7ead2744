import type { Draft, Stored } from '@domain/records'
import type { Area } from '../../api'
import { formatDate } from '@domain/dates'
import { firstError } from '@domain/forms'
import { appointmentFields, consultations, consultationsPerDay, freeTrial, leadFields, programmes } from '@domain/projects/programmes'
import { normalizePhoneNumber } from '@domain/validators'
import { Refusal, refuseIf } from '../../refusals'
import { validMobile } from '../../services/people/codes'
import { Since } from '../../store'

/** A visitor who wants to know more about a programme. */
interface Lead extends Stored {
  projectId: number
  userName: string
  school: string
  phone: string
  wechat: string
  /** The id of the user who has shared the link; '' if there is none. */
  referrer: string
  /** The campaign that the link names; 0 if there is none. */
  promoteId: number
  /** The address of the opened page if an advertisement has led there; '' otherwise. */
  url: string
  ifCalled: 0 | 1
}

declare module '../../store' {
  interface Kinds {
    programmeLead: Lead
  }
}

/** The programme with this `leadId`. */
const programmeOf = (id: number) =>
  Object.values(programmes).find(programme => 'leadId' in programme && programme.leadId === id)
const consultationOf = (id: number) => Object.values(consultations).find(({ projectId }) => projectId === id)
const appointmentOf = (id: number) => id === freeTrial.projectId ? freeTrial : consultationOf(id)

export const programmeLeads: Area = ({ guest }, { store, codes, courses, desk, now, projects }) => {
  const leads = store.records('programmeLead')
  const about = (id: number) =>
    appointmentOf(id)?.name ?? projects.records.get(programmeOf(id)?.projectId)?.projectName

  /** A repeated request from the same phone number creates no second entry, so visitors are called only once. */
  const saveLead = ({ projectId, phone, ...lead }: Omit<Draft<Lead>, 'ifCalled'>) =>
    leads.put({ projectId, phone: normalizePhoneNumber(phone), ifCalled: 0 }, lead)

  guest.post('app/applyproject/submitApply', ({ body }) => {
    refuseIf(firstError(leadFields, body))
    saveLead({ ...body, promoteId: 0 })
  })

  guest.post('app/applyproject/saveQMRVApply', ({ body, caller }) => {
    refuseIf(firstError(appointmentFields, body))
    const { smsCode, ...lead } = body
    codes.use(validMobile(lead.phone), 'form', smsCode, caller)
    const { phone, projectId } = lead
    const today = leads.count({ projectId, gmtCreate: new Since(formatDate(now())) })
    const isWaiting = leads.count({ phone, projectId, ifCalled: 0 }) > 0
    if (consultationOf(projectId) && today >= consultationsPerDay && !isWaiting)
      throw new Refusal('今天约满了，名额每天零点更新')
    saveLead({ ...lead, url: '' })
    return { courseId: courses.records.first({ courseName: freeTrial.courseName })?.id ?? 0 }
  })

  desk.queues.push({
    title: '想了解项目的人',
    choices: ['已联系', '不想被联系，删除信息'],
    remark: '',
    waiting: (byId, limit) =>
      leads
        .find({ ifCalled: 0, ...byId }, limit)
        .map(({ id, userName, school, phone, projectId, wechat, referrer }) => ({
          id,
          title: `${userName} · ${phone}`,
          details: [
            about(projectId) && `想了解：${about(projectId)}`,
            `学校：${school}`,
            `微信：${wechat}`,
            referrer && `推荐人：${referrer}`,
          ]
            .filter(Boolean)
            .join('\n'),
        })),
    // Visitors who don't want to be called are also removed from the lists for other programmes.
    decide: (id, choice) =>
      choice === '已联系' ? leads.update(id, { ifCalled: 1 }) : leads.remove({ phone: leads.get(id)!.phone }),
  })
}
