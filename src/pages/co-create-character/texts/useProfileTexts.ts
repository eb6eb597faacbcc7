import { api } from '@/api'
import { useModeration } from '@/composables/useModeration'
import { reportOutcome } from '@/shell/report-outcome'
import type { CharacterPayload, CharacterPlan } from '../plan'
import { profileFields } from './profile-texts'

interface Options {
  buildPayload: () => CharacterPayload
  showMessage: (text: string) => void
}

/** Checks and saves the name, personality and other texts of a character. */
export function useProfileTexts(plan: CharacterPlan, { buildPayload, showMessage }: Options) {
  const { moderateTexts } = useModeration(showMessage, {
    check_copyright: true,
    unavailableText: '内容审核请求失败，请检查网络后重试',
  })

  const areTextsFilled = () =>
    profileFields.every(({ field }) => plan.texts[field].trim().length >= (field === 'name' ? 2 : 1))

  function checkProfileTexts() {
    const texts = profileFields.map(({ field, moderationLabel }) => ({
      text: plan.texts[field],
      label: moderationLabel,
    }))
    const filled = [...texts, { text: plan.texts.name, label: '版权检测' }].filter(({ text }) => text.trim())
    return moderateTexts(filled, '检测到角色资料中存在不合规内容，请修改后再继续：')
  }

  async function moderateAndSave() {
    if (!(await checkProfileTexts())) return false
    const texts = { refusalText: '保存失败', noReplyText: '保存失败，请重试' }
    return Boolean(await reportOutcome(api.saveBaseSetting(buildPayload()), { ...texts, showMessage }))
  }

  return { areTextsFilled, moderateAndSave }
}
