/*
 * Lets students of partner schools find their school and sign in, and gives the staff two desk
 * queues about them. Sign-in, first passwords and phone binding are passed on to schoolStudents,
 * while the school lookups read the partnerSchool records. The first queue lists schools with the
 * first passwords still in use and can renew one or give a student number back. The second is
 * read-only and compares a school's homework with the tests or career plans handed in for it.
 */
import type { PartnerSchool } from '@domain/records'
import type { Area } from '../../api'
import { homeworkKinds, tests, testStates } from '@domain/personality/tests'
import { notEmpty } from '../../store'

/**
 * Picks the four fields that guests may see. The rest of the school's record stays on the server,
 * and a new field appears here only if it's added by name.
 */
export const shownSchool = ({ id: schoolId, schoolName, schoolAbbr, motto }: PartnerSchool) => ({
  schoolId,
  schoolName,
  schoolAbbr,
  motto,
})

/** Students of partner schools sign in with their student number. */
export const schoolStudentsArea: Area = ({ guest, post, waiting }, { address, desk, schoolStudents, store }) => {
  const schools = store.records('partnerSchool')
  const shownOrNull = (school: PartnerSchool | undefined) => school ? shownSchool(school) : null

  guest.get('school/schregistrationinfo/getSchoolInfoBySchoolAbbrNoLogin', ({ query: { schoolAbbr } }) =>
    ({ schRegistrationInfo: shownOrNull(schools.first({ schoolAbbr })) }))
  guest.get('school/schregistrationinfo/getSchoolListByKeyword/:text?', ({ params: { text = '' } }) =>
    ({ list: schoolStudents.schools(text) }))
  guest.get('app/sch/checkSchIfCooperation', ({ query: { schoolId } }) => {
    const schRegistrationInfo = shownOrNull(schoolStudents.school(schoolId))
    // The flag is derived from the same lookup as the school, so the two can't contradict each
    // other.
    return { ifCooperate: !!schRegistrationInfo, schRegistrationInfo }
  })

  waiting.guest.post('app/sch/checkSchStudentInfo', ({ user, body, caller }) => schoolStudents.signIn(body, caller, user))
  waiting.guest.post('app/sch/resetInitialPwd', ({ body, provenStudent, caller }) =>
    schoolStudents.choosePassword(body, provenStudent, caller))
  post('app/sch/studentLoginBindPhone', ({ user, body, token, caller }) =>
    schoolStudents.bindPhone(user, body, token, caller))

  // The school gives its students their first passwords. The staff can read them until the students
  // change them.
  desk.queues.push({
    title: '合作院校的学生',
    waiting: (byId, limit) => schools.find({ ...byId }, limit).map(({ id, schoolName }) => {
      // Choosing a password has to empty firstPwd, or the student stays in this list. The same
      // condition gives the count and the table, so they agree.
      const newcomers = { schoolId: id, firstPwd: notEmpty }
      return {
        id,
        title: schoolName,
        details: '忘了密码，又没有绑定手机号或微信的，可以重发初始密码，账号不变。新密码在下面的表里，只交给平时联系的老师，由老师当面给本人，不要告诉来问的人。\n还给本人以后，原来的账号和学号分开。那个账号只能用学号登录的，先请对方绑定手机号，不然里面的简历就打不开了。',
        context: `${schoolStudents.records.count(newcomers)}人还没有设置密码`,
        table: {
          name: `${schoolName}的初始密码`,
          // The rows are a function, so the passwords are read when the table is asked for and not
          // whenever the queue is listed.
          rows: () => [
            ['学号', '姓名', '班级', '初始密码'],
            ...schoolStudents.records
              .find(newcomers, { by: 'studentId' })
              .map(({ studentId, userName, className, firstPwd }) => [studentId, userName, className, firstPwd]),
          ],
        },
      }
    }),
    choices: ['重发初始密码', '把学号还给本人'],
    remark: '',
    ifAnytime: true,
    ifFinal: true,
    inputs: { 学号: 'text', 姓名: 'text' },
    // The inputs are keyed by their labels on the form, and a missing one becomes an empty string.
    // A number typed as ' 2021001 ' is looked up as '2021001', but the name is passed on as typed.
    // Whatever isn't the first choice goes to giveBack, so a third choice would need a branch of
    // its own.
    decide: (schoolId, choice, _remark, { 学号: studentId = '', 姓名: userName = '' } = {}) =>
      schoolStudents[choice === '重发初始密码' ? 'renewPassword' : 'giveBack']({ schoolId, studentId: studentId.trim(), userName }),
  })

  // Students are told that the school sees who has submitted the homework, but not their answers and results.
  desk.queues.push({
    title: '学校布置的作业',
    waiting: (byId, limit) => store.records('personalityHomework').find({ ...byId }, limit).map(({ id, schoolId, linkId, classNames }) => {
      // A homework's linkId is either the career plan's kind or a key into tests. Its school must
      // still exist, as the title reads the name without a check.
      const title = `${schools.get(schoolId)!.schoolName}：${linkId === homeworkKinds.careerPlan ? '职业规划' : tests[linkId].title}`
      const rows = () => {
        // A career plan whose resume was deleted returns to the first step, but still counts as submitted homework.
        const done = linkId === homeworkKinds.careerPlan
          ? store.records('careerPlan').find({ linkShareId: id, ifSkipSupp: [1, -1] })
          : store.records('personalityTest').find({ linkShareId: id, status: [testStates.submitted, testStates.unlocked] })
        // A set gives one entry per user however many tests they handed in, and makes the lookup
        // for each student quick.
        const users = new Set(done.map(({ userId }) => userId))
        // No class names means the whole school: the length 0 is spread and adds no condition.
        // With two classes, className has to be one of them.
        const students = schoolStudents.records.find({ schoolId, ...classNames.length && { className: classNames } }, { by: 'studentId' })
        return [['学号', '姓名', '班级', '作业'], ...students.map(({ studentId, userName, className, userId }) =>
          [studentId, userName, className, users.has(userId) ? '已提交' : '未提交'])]
      }
      const details = `发给学生的链接：${address.link(`/pages/personality/info?linkId=${id}`)}`
      return { id, title, details, isReadOnly: true, table: { name: `${title}的提交情况`, rows } }
    }),
    choices: [],
    ifAnytime: true,
    // There are no choices to decide on, so this does nothing.
    decide: () => {},
  })
}
