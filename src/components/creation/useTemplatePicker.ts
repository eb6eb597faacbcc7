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

const suitsReaders = (gender: string | undefined, { gender: readers }: NovelTemplate) =>
  !gender || !readers || readers.split(/\s*,\s*/).includes(gender)

export interface TemplatePickerOptions {
  /**
   * The readers of the work, `male` or `female`. Only templates that suit them are offered; by default all templates.
   */
  readerGender?: string
  /** Keeps the selected category when the user switches between 系统模板 and 自定义模板. */
  keepsCategory?: boolean
}

/**
 * State of the sheet in which the user chooses a template. When the sheet opens again, it shows the same category as
 * before, and still either the templates of the app (系统模板) or those of the user (自定义模板).
 */
export function useTemplatePicker(options: TemplatePickerOptions = {}) {
  const isOpen = ref(false)
  const loadingList = ref(false)
  /** Why the templates could not be loaded; empty if they were. */
  const failure = ref('')
  const loadingChosenTemplate = ref(false)
  const templates = shallowRef<NovelTemplate[]>([])
  const source = ref<TemplateSource>('system')
  const category = ref('')
  const selectedId = ref<Id | null>(null)
  const ifNewest = useNewestRequest()
  let resolveChoice: ((choice: TemplateChoice | null) => void) | undefined

  watch(source, () => {
    if (!options.keepsCategory) category.value = ''
  })
  watch([source, category], () => (selectedId.value = null))

  const sourceTemplates = computed(() =>
    templates.value.filter((template) => sourceOf(template) === source.value),
  )
  const categories = computed(() => [
    ...new Set(sourceTemplates.value.flatMap((template) => template.category || [])),
  ])
  const shownTemplates = computed(() =>
    category.value
      ? sourceTemplates.value.filter(
          (template) => template.category === category.value && suitsReaders(options.readerGender, template),
        )
      : [],
  )

  async function load() {
    loadingList.value = true
    failure.value = ''
    try {
      const reply = await ifNewest(api.getTemplates())
      if (reply === undefined) return
      const list = parseList<NovelTemplate>(reply.data)
      if (list || isSuccess(reply)) templates.value = list ?? []
      else failure.value = replyText(reply, failedText)
    } catch (reason: any) {
      failure.value = refusalReason(reason, failedText)
    }
    loadingList.value = false
    // The sheet only shows the failure if it has no templates to list. If templates from an earlier load are still
    // listed, a toast shows the failure.
    if (failure.value && shownTemplates.value.length && hasLoginToken()) showToast(failure.value)
  }

  /** Resolves with the template that the user has chosen, or with null if the sheet was closed. */
  function open() {
    resolveChoice?.(null)
    selectedId.value = null
    loadingChosenTemplate.value = false
    isOpen.value = true
    void load()
    return new Promise<TemplateChoice | null>((resolve) => (resolveChoice = resolve))
  }

  function close(choice: TemplateChoice | null = null) {
    isOpen.value = false
    resolveChoice?.(choice)
    resolveChoice = undefined
  }

  async function confirm() {
    if (selectedId.value === null) return showToast('请选择模板')
    if (loadingChosenTemplate.value) return
    loadingChosenTemplate.value = true
    const resolveThisChoice = resolveChoice
    const wasClosed = () => resolveThisChoice !== resolveChoice
    try {
      const reply = await api.getTemplate(selectedId.value)
      if (wasClosed()) return
      const template = recordOrEmpty(reply.data) as NovelTemplate
      if (template.id) return close(blankChoice(template))
      showToast(replyText(reply, failedText))
    } catch (reason: any) {
      if (wasClosed()) return
      if (hasLoginToken()) showToast(refusalReason(reason, failedText))
    }
    loadingChosenTemplate.value = false
  }

  return {
    isOpen,
    loadingList,
    failure,
    loadingChosenTemplate,
    source,
    category,
    categories,
    shownTemplates,
    selectedId,
    load,
    open,
    close,
    confirm,
  }
}
