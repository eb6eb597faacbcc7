import { api } from '@/api'
import { useModeration } from '@/composables/useModeration'
import { reportOutcome } from '@/shell/report-outcome'
import type { CharacterPayload, CharacterPlan } from '../plan'
import { profileTexts } from './profile-texts'

interface Needs {
  payload: () => CharacterPayload
  show: (text: string) => void
}

/** What its author tells of the character, which others may read. */
export function useProfile(plan: CharacterPlan, { payload, show }: Needs) {
  const { moderateTexts } = useModeration(show, {
    check_copyright: true,
    unavailableText: '内容审核请求失败，请检查网络后重试',
  })

  const areTextsFilled = () =>
    profileTexts.every(({ field }) => plan.texts[field].trim().length >= (field === 'name' ? 2 : 1))

  function areTextsFine() {
    const texts = profileTexts.map(({ field, checkedAs }) => ({ text: plan.texts[field], label: checkedAs }))
    const filled = [...texts, { text: plan.texts.name, label: '版权检测' }].filter(({ text }) => text.trim())
    return moderateTexts(filled, '检测到角色资料中存在不合规内容，请修改后再继续：')
  }

  /** True when the service has them. */
  async function save() {
    if (!(await areTextsFine())) return false
    const words = { refusalText: '保存失败', noReplyText: '保存失败，请重试' }
    return Boolean(await reportOutcome(api.saveBaseSetting(payload()), { ...words, showMessage: show }))
  }

  return { areTextsFilled, save }
}
