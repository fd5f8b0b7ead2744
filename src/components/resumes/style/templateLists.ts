import type { CollectedTemplate, Resume, UniversityTemplate } from '@domain/records'
import { ref } from 'vue'
import { loadCustomThemeTemplates } from '@/common/resumes/templates'
import { http, httpNoToken, latestOnly } from '@/common/service'
import { vibrate } from '@/platform/device'
import { ask, toast } from '@/platform/dialogs'

/** The templates that the user has collected. */
export function useCollection() {
  const list = ref<CollectedTemplate[]>([])
  async function load() {
    const reply = await http.get('app/modulecases/tmplstyle/getStyleAndUniversityTmplListByCollection')
    list.value = reply.list ?? []
  }
  void load()

  const has = (tmplIdCh: number) => list.value.some(template => template.tmplIdCh === tmplIdCh)

  /** Adds a template to the collection or, after a confirmation, removes it. */
  async function toggle(tmplIdCh: number) {
    if (has(tmplIdCh)) {
      if (!await ask('是否取消收藏？'))
        return
      await http.change('app/common/cancleCollectToTmpl', { id: tmplIdCh })
      return load()
    }
    await http.post('app/common/collectToTmpl', { tmplResumeId: tmplIdCh })
    await load()
    vibrate(400)
    toast('模板收藏成功！')
  }
  return { list, has, toggle }
}

interface SchoolTemplates { universityTmplList?: UniversityTemplate[], schoolInfo?: { schoolName: string } }

/** The university templates with the theme of a school, or with one that the user has created. */
export function useUniversityTemplates() {
  const templates = ref<UniversityTemplate[]>([])
  const schoolName = ref('')

  const latestOf = latestOnly((request: Promise<SchoolTemplates>) => request)
  async function show(request: Promise<SchoolTemplates>) {
    const reply = await latestOf(request)
    templates.value = reply.universityTmplList ?? []
    schoolName.value = reply.schoolInfo?.schoolName ?? ''
  }
  const loadForSchool = (id: string | number) => show(httpNoToken.get('modulecases/universitytmpl/getUniversityTmplListByUniversityId/:id', { id }))

  async function loadForTheme(id: string) {
    const theme = await loadCustomThemeTemplates(id)
    if (!theme)
      return
    templates.value = theme.universityTmplList
    schoolName.value = theme.schoolName
  }

  /** Loads the templates of the school whose theme the resume uses, or else of the first one that the user entered. */
  async function loadForResume({ schoolId, info: [{ education }] }: Resume) {
    const schoolName = education.find(({ borrowed }) => !borrowed)?.schoolName
    if (schoolId)
      await loadForSchool(schoolId)
    else if (schoolName)
      await show(httpNoToken.get('modulecases/universitytmpl/getUniversityTmplListByUniversityName', { schoolName }))
  }
  return { universityTmplList: templates, schoolName, loadForSchool, loadForTheme, loadForResume }
}
