import { computed, ref } from 'vue'
import { api } from '@/api'
import { isReplyLost, outcomeOf, refusalReason } from '@/api/outcomes'
import { containsAny, newStoryCoverCreditKeywords } from '@/api/failure-keywords'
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
import { propertiesOf, type Properties } from './properties'

/** What the device keeps. */
export interface Unsaved {
  changes: Partial<Properties>
}

function failureOf(reply: ApiReply) {
  if (isPaymentRequired(reply) || containsAny(replyText(reply, ''), newStoryCoverCreditKeywords))
    return replyText(reply, '字数不足，无法生成封面')
  if (!(reply instanceof Error)) return replyText(reply, '封面生成失败')
  return isReplyLost(reply) ? reply.message : refusalReason(reply, '生成失败，请检查网络或字数余额')
}

/**
 * What a story's creator has changed about it and not saved. It outlives its page, since a new cover has been paid for
 * by the time it comes.
 */
export function useProperties(story_id: Id, draft: Partial<Unsaved> | null) {
  const { shown, open, close, isPageOpen, isVisible } = useWizardVisibility()
  const changes = ref<Unsaved['changes']>({ ...draft?.changes })
  const previewing = ref(false)
  const saving = ref(false)
  const { running: drawing, request } = usePaidRequest(isVisible)

  function drop() {
    changes.value = {}
    close()
  }

  /** Gives up what was changed. */
  async function cancel() {
    if (!changes.value.cover || (await confirmPaidCoverRemoval())) drop()
  }

  async function renewCover({ title, description }: Properties) {
    const known = Object.entries({ title: title.trim(), description: description.trim() })
    const texts = Object.fromEntries(known.filter(([, text]) => text))
    const asked = request({
      kind: 'renewed_story_cover',
      subject: story_id,
      confirmPrice: () => showConfirm('重新生成封面将消耗生成封面所需的字数，确定要继续吗？'),
      send(paidRequest) {
        paidRequest.markSent()
        return api.regenerateStoryCover({ story_id, ...texts })
      },
    })
    const reply = await outcomeOf(asked)
    if (!reply) return
    const { cover_image } = hasSuccessCode(reply) ? replyData(reply) : {}
    if (cover_image) {
      changes.value.cover = cover_image
      previewing.value = isVisible()
    } else void reportFailedRun({ message: failureOf(reply), isWanted: isPageOpen, showMessage: showAlert })
  }

  /** What has become of the story; nothing while it is not saved, which is told. */
  async function save(wanted: Properties): Promise<Properties | undefined> {
    const title = wanted.title.trim()
    const description = wanted.description.trim()
    const cover_image = changes.value.cover
    if (!title) return void showAlert('故事标题不能为空')
    const isSaved = async () => {
      const found = await loadStory(story_id)
      const stored = found && propertiesOf(found)
      const isDrawn = !cover_image || stored?.cover === cover_image
      return stored?.title === title && stored.description === description && isDrawn
    }
    saving.value = true
    const request = api.updateStoryProperties({
      story_id,
      title,
      description,
      ...(cover_image && { cover_image }),
    })
    const reply = await reportOutcome(request, {
      refusalText: '保存失败',
      noReplyText: '保存失败，请检查网络',
      checkDone: isSaved,
      showMessage: showAlert,
    })
    saving.value = false
    if (!reply) return
    drop()
    return { title, description, cover: recordOrEmpty(reply.data).cover_image || cover_image || wanted.cover }
  }

  return {
    isOver: ref(false),
    unsaved: computed(() => (Object.keys(changes.value).length ? { changes: changes.value } : null)),
    shown,
    changes,
    previewing,
    saving,
    drawing,
    open,
    close,
    cancel,
    renewCover,
    save,
  }
}
export type PropertiesEditor = ReturnType<typeof useProperties>
