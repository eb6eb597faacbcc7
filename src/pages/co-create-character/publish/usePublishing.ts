import { redirectTo } from '@/platform/pages'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { askRenameOrPrivate, isDefaultUsername } from '@/shell/username-gate'
import { openCreationsTab } from '@/shell/works'
import type { CharacterWizard } from '../wizard'
import { createPublisher } from './create-publisher'

/**
 * Publishes the new character, either privately or for co-creation (other users may use the character in their
 * stories). For co-creation, the user first has to accept an agreement: `openAgreement` shows it, and
 * `publishCharacterNow` has to be called when the user accepts.
 */
export function usePublishing(
  { plan, sending, discardDraft, isWanted }: CharacterWizard,
  openAgreement: () => void,
) {
  const publish = createPublisher(plan.characterId)
  let isConfirming = false

  async function publishCharacterNow() {
    if (sending.value) return
    sending.value = true
    const publication = { character_id: plan.characterId, publish_type: plan.publishType }
    const reply = await reportOutcome(publish(publication), {
      refusalText: '发布失败',
      noReplyText: '发布失败，请重试',
      showMessage: showAlert,
    })
    sending.value = false
    if (!reply) return
    discardDraft()
    await showAlert('发布成功！')
    if (isWanted()) await openCreationsTab('character')
  }

  async function confirmAndPublish() {
    if (plan.publishType === 'co_create' && isDefaultUsername()) {
      const answer = await askRenameOrPrivate({ targetName: '角色', privateLabel: '私密发布' })
      if (answer === 'edit') return redirectTo('/pages/edit-profile/edit-profile')
      plan.publishType = 'private'
    }
    const isForOthers = plan.publishType === 'co_create'
    const question = [
      '一旦确认发布后，将无法修改角色信息，只能对角色立绘做出调整。',
      '请确认是否发布？',
      ...(isForOthers ? ['注意：共创发布后将无法改为私密发布。'] : []),
    ]
    if (!(await showConfirm(question.join('\n\n')))) return
    if (isForOthers) openAgreement()
    else await publishCharacterNow()
  }

  async function publishWithChecks() {
    if (isConfirming) return
    isConfirming = true
    await confirmAndPublish()
    isConfirming = false
  }

  return { publishWithChecks, publishCharacterNow }
}
