import { computed, ref, shallowRef, watch } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type { NovelTemplate } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, parseList, recordOrEmpty, replyText } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { TemplateChoice } from './creation-form'
import { blankChoice } from './template-choice'
import { isBuiltIn } from './template-data'

export type TemplateSource = 'system' | 'custom'

const failedText = '加载模板失败'
const sourceOf = (template: NovelTemplate): TemplateSource => (isBuiltIn(template) ? 'system' : 'custom')

const suits = (gender: string | undefined, { gender: readers }: NovelTemplate) =>
  !gender || !readers || readers.split(/\s*,\s*/).includes(gender)

export interface PickerRules {
  /** Only templates for these readers are offered; all, when not said. */
  gender?: string
  /** The category holds for both sources. */
  keepsCategory?: boolean
}

/** Opens on the source and the category that were looked at last. */
export function useTemplatePicker(rules: PickerRules = {}) {
  const shown = ref(false)
  const loading = ref(false)
  /** Why the list did not come; empty when it did. */
  const failure = ref('')
  const taking = ref(false)
  const templates = shallowRef<NovelTemplate[]>([])
  const source = ref<TemplateSource>('system')
  const category = ref('')
  const selectedId = ref<Id | null>(null)
  const newest = useNewestRequest()
  let answer: ((choice: TemplateChoice | null) => void) | undefined

  watch(source, () => {
    if (!rules.keepsCategory) category.value = ''
  })
  watch([source, category], () => (selectedId.value = null))

  const ofSource = computed(() => templates.value.filter((template) => sourceOf(template) === source.value))
  const categories = computed(() => [
    ...new Set(ofSource.value.flatMap((template) => template.category || [])),
  ])
  const rows = computed(() =>
    category.value
      ? ofSource.value.filter(
          (template) => template.category === category.value && suits(rules.gender, template),
        )
      : [],
  )

  async function load() {
    loading.value = true
    failure.value = ''
    try {
      const reply = await newest(api.getTemplates())
      if (reply === undefined) return
      const list = parseList<NovelTemplate>(reply.data)
      if (list || isSuccess(reply)) templates.value = list ?? []
      else failure.value = replyText(reply, failedText)
    } catch (reason: any) {
      failure.value = refusalReason(reason, failedText)
    }
    loading.value = false
    // Where the former list still stands, nothing else says it.
    if (failure.value && rows.value.length && hasLoginToken()) showToast(failure.value)
  }

  /** Resolves with the template to fill in, or with null when the picker was left. */
  function open() {
    answer?.(null)
    selectedId.value = null
    taking.value = false
    shown.value = true
    void load()
    return new Promise<TemplateChoice | null>((resolve) => (answer = resolve))
  }

  function leave(choice: TemplateChoice | null = null) {
    shown.value = false
    answer?.(choice)
    answer = undefined
  }

  async function confirm() {
    if (selectedId.value === null) return showToast('请选择模板')
    if (taking.value) return
    taking.value = true
    const asked = answer
    const isLeft = () => asked !== answer
    try {
      const reply = await api.getTemplate(selectedId.value)
      if (isLeft()) return
      const template = recordOrEmpty(reply.data) as NovelTemplate
      if (template.id) return leave(blankChoice(template))
      showToast(replyText(reply, failedText))
    } catch (reason: any) {
      if (isLeft()) return
      if (hasLoginToken()) showToast(refusalReason(reason, failedText))
    }
    taking.value = false
  }

  return {
    shown,
    loading,
    failure,
    taking,
    source,
    category,
    categories,
    rows,
    selectedId,
    load,
    open,
    leave,
    confirm,
  }
}
