import { ref } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type { NovelTemplate, TemplateField } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { templateFields } from '@/components/creation/template-data'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { useFormDraft } from '@/composables/useFormDraft'
import { useStillWanted } from '@/composables/useStillWanted'
import { fillMissingFields } from '@/composables/useUnsavedBackup'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { goBackOrRedirectTo, topPage } from '@/platform/pages'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'
import { containsSensitiveText } from '@/shell/text-checks'

interface Form {
  name: string
  category: string
  fields: TemplateField[]
}

export const newField = (): TemplateField => ({ field: '', type: 'textarea', required: true })

export const leaveEditor = () => goBackOrRedirectTo('/pages/templates/templates')

function formOf(template: NovelTemplate): Form {
  const { name, category } = template
  const fields = templateFields(template).map((field) => ({ ...field, type: 'textarea' }))
  return { name: name ?? '', category: category ?? '', fields }
}

function findProblem({ name, category, fields }: Form) {
  const names = fields.map(({ field }) => field)
  if (!name.trim()) return '请填写模板名称'
  if (containsSensitiveText(name)) return '模板名称包含敏感词汇，请重新输入'
  if (!category.trim()) return '请填写模板分类'
  if (containsSensitiveText(category)) return '模板分类包含敏感词汇，请重新输入'
  if (names.some((field) => !field?.trim())) return '请填写所有字段名称'
  return names.some(containsSensitiveText) && '字段名称包含敏感词汇，请重新输入'
}

const namesOf = (fields: unknown) =>
  String(listOrEmpty<TemplateField>(fields).map(({ field }) => field.trim()))

/**
 * Returns a function that creates a template. If the reply is lost, a template with the same name, category and
 * fields counts as the new one.
 */
const createTemplateSender = () =>
  createOnceSender<Form, NovelTemplate>({
    send: api.createTemplate,
    confirmsCreation: isSuccess,
    existingRows: () => [],
    loadRows: api.getTemplates,
    isCreatedFrom: ({ name, category, fields }, form) =>
      isSameTrimmed(name, form.name) &&
      isSameTrimmed(category, form.category) &&
      namesOf(fields) === namesOf(form.fields),
  })

/** Loads and saves the template with this id. With an empty id, a new template is created. */
export function useTemplateForm(id: string) {
  const form = ref<Form>({ name: '', category: '', fields: [newField()] })
  const state = ref<'loading' | 'failed' | 'ready' | 'saving'>('loading')
  const isWanted = useStillWanted()

  /** The form as it was loaded, as JSON. Any difference from it is an unsaved change. */
  let storedJson = ''
  const differsFromStored = (other: Form) => JSON.stringify(other) !== storedJson
  const draft = useFormDraft<Form>('template', id, {
    unsavedChanges: () => (differsFromStored(form.value) ? form.value : null),
    isDifferent: (draft) => differsFromStored(fillMissingFields(form.value, draft)),
    restore: (draft) => void (form.value = fillMissingFields(form.value, draft)),
  })

  async function load() {
    state.value = 'loading'
    try {
      const reply = id ? await api.getTemplate(id) : undefined
      if (id && !isSuccess(reply)) throw reply
      if (reply) form.value = formOf(recordOrEmpty(reply.data) as NovelTemplate)
    } catch (failure) {
      state.value = 'failed'
      if (isWanted() && hasLoginToken()) showToast(refusalReason(failure as ApiReply, '加载失败，请重试'))
      return
    }
    storedJson = JSON.stringify(form.value)
    state.value = 'ready'
    await draft.offerRestore()
  }

  const create = createTemplateSender()
  async function save() {
    if (state.value !== 'ready') return
    const problem = findProblem(form.value)
    if (problem) return showToast(problem)
    state.value = 'saving'
    const editorPage = topPage()
    const isSaved = await reportOutcome(id ? api.updateTemplate({ ...form.value, id }) : create(form.value), {
      successText: '保存成功',
      refusalText: '保存失败',
      noReplyText: '保存失败，请重试',
    })
    if (!isSaved) return void (state.value = 'ready')
    draft.discard()
    // The user can read the success message before the page closes. The state stays `saving` until then, so that the
    // template cannot be saved twice.
    setTimeout(() => topPage() === editorPage && leaveEditor(), 1500)
  }

  // If the template failed to load because the login had expired, load it again after the next login.
  onAppEvent('loginSuccess', () => {
    if (state.value === 'failed') void load()
  })

  return { form, state, load, save }
}
