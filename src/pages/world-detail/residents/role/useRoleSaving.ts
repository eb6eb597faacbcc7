import { computed, ref } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import { updateRow } from '@/composables/update-row'
import { useModeration } from '@/composables/useModeration'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import type { Residents } from '../useResidents'
import { hasRole, type Role } from './role'

/** Saves the role of a character in this world, if it passes the service's content moderation. */
export function useRoleSaving(worldId: () => Id, residents: Residents) {
  const { moderating, moderateTexts } = useModeration((message) => void showAlert(message))
  const saving = ref(false)
  const busy = computed(() => moderating.value || saving.value)

  async function saveResidentRole(role: Role, typedTitle: string): Promise<boolean> {
    if (busy.value) return false
    const title = typedTitle.trim()
    if (!title) return !(await showAlert('请输入角色身份'))
    const texts = [{ text: title, label: '角色身份' }]
    if (!(await moderateTexts(texts, '检测到角色身份中存在不合规内容，请修改后再继续：'))) return false

    saving.value = true
    const values = { worldview_id: worldId(), role_title: title, intro: role.intro.trim(), ...role.idParams }
    const request = 'character_id' in values ? api.addMainCharacter(values) : api.updateMainCharacter(values)
    const messages = { refusalText: '操作失败', noReplyText: '网络错误，请稍后重试' }
    const checkDone = () => residents.checkRoleSaved(role, title)
    const reply = await reportOutcome(request, { ...messages, checkDone, showMessage: showAlert })
    saving.value = false
    if (!reply) return false
    updateRow(residents.rows.find(hasRole(role)), { role_title: title })
    return true
  }

  return { moderating, saving, busy, saveResidentRole }
}
