import { computed, ref } from 'vue'
import { api } from '@/api'
import { isReplyLost, outcomeOf, refusalReason } from '@/api/outcomes'
import { containsAny, replacementCoverCreditKeywords } from '@/api/failure-keywords'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, recordOrEmpty, replyText } from '@/api/replies'
import { confirmPaidCoverRemoval } from '@/components/cover/paid-cover'
import { isPaymentRequired } from '@/components/world/creation/request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useWizardVisibility } from '@/composables/useWizardVisibility'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { reportOutcome } from '@/shell/report-outcome'
import { loadStory } from '../useStory'
import { propertiesOf, type StoryProperties } from './properties'

/** The edits that are stored on the device until the author saves them. */
export interface UnsavedProperties {
  changes: Partial<StoryProperties>
}

const priceQuestion = '重新生成封面将消耗生成封面所需的字数，确定要继续吗？'
/** Shown before the price if there is a generated cover that is not saved yet: it cannot be found again. */
const replacementWarning = '新封面会替换已生成但尚未保存的封面。'

function failureText(reply: ApiReply) {
  if (isPaymentRequired(reply) || containsAny(replyText(reply, ''), replacementCoverCreditKeywords))
    return replyText(reply, '字数不足，无法生成封面')
  if (!(reply instanceof Error)) return replyText(reply, '封面生成失败')
  return isReplyLost(reply) ? reply.message : refusalReason(reply, '生成失败，请检查网络或字数余额')
}

/**
 * The author's unsaved edits to the title, synopsis and cover of a story.
 *
 * They stay in memory when the page closes, since a generated cover costs credits and may arrive later.
 */
export function useProperties(story_id: Id, draft: Partial<UnsavedProperties> | null) {
  const { isOpened, open, close, isStillWanted, isVisible } = useWizardVisibility()
  const changes = ref<UnsavedProperties['changes']>({ ...draft?.changes })
  const isPreviewOpen = ref(false)
  const saving = ref(false)
  const { running: generatingCover, sendPaid } = usePaidRequest(isVisible)

  function resetAndClose() {
    changes.value = {}
    close()
  }

  /** Discards the edits. If a paid cover would be lost with them, the user has to confirm it first. */
  async function confirmAndDiscard() {
    if (!changes.value.cover || (await confirmPaidCoverRemoval())) resetAndClose()
  }

  async function generateCover({ title, description }: StoryProperties) {
    const fields = Object.entries({ title: title.trim(), description: description.trim() })
    const texts = Object.fromEntries(fields.filter(([, text]) => text))
    const coverRequest = sendPaid({
      kind: 'renewed_story_cover',
      subject: story_id,
      confirmPrice: () => showConfirm((changes.value.cover ? replacementWarning : '') + priceQuestion),
      send(paidRequest) {
        paidRequest.markSent()
        return api.regenerateStoryCover({ story_id, ...texts })
      },
    })
    const reply = await outcomeOf(coverRequest)
    if (!reply) return
    const { cover_image } = hasSuccessCode(reply) ? replyData(reply) : {}
    if (cover_image) {
      changes.value.cover = cover_image
      isPreviewOpen.value = isVisible()
    } else
      void reportFailedRun({ message: failureText(reply), isWanted: isStillWanted, showMessage: showAlert })
  }

  /** Resolves with the saved fields. If saving fails, tells the user why and resolves with undefined. */
  async function save(edited: StoryProperties): Promise<StoryProperties | undefined> {
    const title = edited.title.trim()
    const description = edited.description.trim()
    const cover_image = changes.value.cover
    if (!title) return void showAlert('故事标题不能为空')
    const isSaved = async () => {
      const found = await loadStory(story_id)
      const stored = found && propertiesOf(found)
      const isCoverSaved = !cover_image || stored?.cover === cover_image
      return stored?.title === title && stored.description === description && isCoverSaved
    }
    saving.value = true
    const saveRequest = api.updateStoryProperties({
      story_id,
      title,
      description,
      ...(cover_image && { cover_image }),
    })
    const reply = await reportOutcome(saveRequest, {
      refusalText: '保存失败',
      noReplyText: '保存失败，请检查网络',
      checkDone: isSaved,
      showMessage: showAlert,
    })
    saving.value = false
    if (!reply) return
    resetAndClose()
    return { title, description, cover: recordOrEmpty(reply.data).cover_image || cover_image || edited.cover }
  }

  return {
    isOver: ref(false),
    unsavedDraft: computed(() => (Object.keys(changes.value).length ? { changes: changes.value } : null)),
    isOpened,
    changes,
    isPreviewOpen,
    saving,
    generatingCover,
    open,
    close,
    confirmAndDiscard,
    generateCover,
    save,
  }
}
export type PropertiesEditor = ReturnType<typeof useProperties>
