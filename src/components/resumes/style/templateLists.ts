import type { CollectedTemplate, Resume, UniversityTemplate } from '@domain/records'
import { ref } from 'vue'
import { API_CANCLECOLLECT_TOTMPL, API_COLLECT_TOTMPL, API_GET_TMPLSTYLEANDUNIVERSITY_COLLECTION } from '@/common/config'
import { inOwnDress } from '@/common/resumes/templates'
import { http, httpNoToken, latest } from '@/common/service'
import { vibrate } from '@/platform/device'
import { ask, toast } from '@/platform/dialogs'

/** The templates that the user has collected. */
export function useCollection() {
  const list = ref<CollectedTemplate[]>([])
  const load = async () => list.value = (await http.get(API_GET_TMPLSTYLEANDUNIVERSITY_COLLECTION)).list ?? []
  void load()

  const has = (tmplIdCh: number) => list.value.some(one => one.tmplIdCh === tmplIdCh)

  /** Puts a template into the collection or, after asking, out of it. */
  async function turn(tmplIdCh: number) {
    if (has(tmplIdCh)) {
      if (!await ask('是否取消收藏？'))
        return
      await http.change(API_CANCLECOLLECT_TOTMPL, { id: tmplIdCh })
      return load()
    }
    await http.post(API_COLLECT_TOTMPL, { tmplResumeId: tmplIdCh })
    await load()
    vibrate(400)
    toast('模板收藏成功！')
  }
  return { list, has, turn }
}

interface SchoolTemplates { universityTmplList?: UniversityTemplate[], schoolInfo?: { schoolName: string } }

/** The university templates in the dress of a school, or in one that the user has made. */
export function useUniversityTemplates() {
  const universityTmplList = ref<UniversityTemplate[]>([])
  const schoolName = ref('')

  const newest = latest((asked: Promise<SchoolTemplates>) => asked)
  async function take(asked: Promise<SchoolTemplates>) {
    const reply = await newest(asked)
    universityTmplList.value = reply.universityTmplList ?? []
    schoolName.value = reply.schoolInfo?.schoolName ?? ''
  }
  const ofSchool = (id: string | number) => take(httpNoToken.get('modulecases/universitytmpl/getUniversityTmplListByUniversityId/:id', { id }))

  async function ofOwnDress(id: string) {
    const made = await inOwnDress(id)
    if (!made)
      return
    universityTmplList.value = made.universityTmplList
    schoolName.value = made.schoolName
  }

  /** Of the school whose dress the resume wears, or else of its owner's first one. A sample's is nobody's. */
  async function ofResume({ schoolId, info: [{ education }] }: Resume) {
    const schoolName = education.find(({ borrowed }) => !borrowed)?.schoolName
    if (schoolId)
      await ofSchool(schoolId)
    else if (schoolName)
      await take(httpNoToken.get('modulecases/universitytmpl/getUniversityTmplListByUniversityName', { schoolName }))
  }
  return { universityTmplList, schoolName, ofSchool, ofOwnDress, ofResume }
}
