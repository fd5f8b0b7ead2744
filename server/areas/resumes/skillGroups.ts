import type { SkillEntry, User } from '@domain/records'
import type { Area } from '../../api'
import { Refusal } from '../../refusals'

/** Groups of skills, certificates and hobbies, with what they contain. */
export const skillGroups: Area = ({ get, post }, { resumes }) => {
  const { entries, skills } = resumes

  /** Creates all groups of a resume together, and only once. */
  post('app/cv/addSkillOrCert', ({ user, body }) => {
    const resume = resumes.changeable(body.resumeId, user)
    if (entries.count({ resumeId: resume.id, section: 'skillOrCert', delFlag: 1 }))
      return
    for (const [index, { skillorcertInfoEntityList, ...group }] of body.skillOrCert.slice(0, 10).entries()) {
      const added = entries.insert({ ...group, section: 'skillOrCert', resumeId: resume.id, sort: index + 1, delFlag: 1 })
      skillorcertInfoEntityList
        .slice(0, 50)
        .forEach((skill, place) => skills.insert({ mainId: added.id, sort: place + 1, ...skill }))
      resumes.showSection(added)
    }
    resumes.checkLength(resume.id)
    resumes.touch(resume.id)
  })

  /** Returns a skill that the user may change, and records the change of its resume. */
  function changeableSkill(id: unknown, user: User): SkillEntry {
    const skill = skills.get(id)
    resumes.touch(resumes.changeableEntry(skill?.mainId, 'skillOrCert', user).resumeId)
    return skill!
  }

  const inGroup = (mainId: number) => skills.find({ mainId }, { by: 'sort' })

  post('app/cv/insertSkillOrCert', ({ user, body: { mainId, begun, ...texts } }) => {
    const group = resumes.changeableEntry(mainId, 'skillOrCert', user)
    if (!texts.name)
      throw new Refusal('请输入名称')
    resumes.showSection(group)
    resumes.touch(group.resumeId)
    const existing = begun && skills.first({ mainId: group.id, begun })
    const cvSkillorcertInfo = existing
      ? skills.update(existing.id, texts)
      : skills.insert({ mainId: group.id, sort: inGroup(group.id).length + 1, begun, ...texts })
    resumes.checkLength(group.resumeId)
    return { cvSkillorcertInfo }
  })

  post('app/cv/updateCvSkillOrCertSonById', ({ user, body: { id, ...texts } }) => {
    const previous = changeableSkill(id, user)
    // Clears the idempotency key of an edited skill. Otherwise, a form that never got the response to adding this skill
    // would change it instead of adding the next skill.
    const after = skills.update(previous.id, { ...texts, borrowed: 0, begun: '' })
    if (JSON.stringify(after).length > JSON.stringify(previous).length)
      resumes.checkLength(entries.get(previous.mainId)!.resumeId)
  })

  get('app/cv/deleteSkillOrCert', ({ user, query }) => {
    const { id, mainId } = changeableSkill(query.id, user)
    skills.remove({ id })
    resumes.renumber(inGroup(mainId), skills)
  })

  post('app/cv/sortCvSkillOrCertSon', ({ user, body }) => {
    const ids = body.skillOrCertSon.map(({ id }) => id)
    if (ids.length)
      resumes.arrange(inGroup(changeableSkill(ids[0], user).mainId), ids, skills)
  })
}
