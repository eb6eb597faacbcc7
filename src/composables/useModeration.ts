import { ref } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type { ModerationResult } from '@/api/records/world'
import { replyData, isExplicitlyFalse, listOrEmpty, replyText } from '@/api/replies'
import type { NoticeKind } from '@/shell/dialogs'

export interface CheckedText {
  text: string
  /** The name of the field, as the user sees it. */
  label: string
}

interface CheckRules {
  /** Also checks whether the texts contain protected names. */
  check_copyright?: boolean
  /**
   * By default, texts are accepted if the request fails, for example because the phone is offline. Set this message
   * to refuse them instead. The user sees this message, or the reason in the error if there is one.
   */
  unavailableText?: string
}

const tooManyRequests = 429

/**
 * Asks the service whether texts may be published. If it refuses them, `show` tells the user why. If the service
 * cannot be reached, the texts are accepted by default, since they are checked again when they are published.
 */
export function useModeration(
  show: (message: string, kind: NoticeKind) => void,
  { unavailableText, ...rules }: CheckRules = {},
) {
  const moderating = ref(false)

  function refuse(message: string, kind: NoticeKind = 'error') {
    show(message, kind)
    return false
  }

  function judge(results: ModerationResult[], prefix: string) {
    const refused = results.filter((result) => isExplicitlyFalse(result.is_compliant))
    if (!refused.length) return true
    if (refused.some(({ rejected }) => rejected)) return refuse('触发风控敏感无法通过审核，请输入合规内容')
    const lines = refused.map(
      ({ label, reason }) => `【${label || '未知字段'}】${reason ? `：${reason}` : '包含违规内容'}`,
    )
    return refuse(`${prefix}\n\n${lines.join('\n')}`, 'info')
  }

  /** Resolves with true if the texts may be used. */
  async function moderateTexts(texts: CheckedText[], prefix = '检测到不合规内容，请修改后再继续：') {
    if (!texts.length) return true
    moderating.value = true
    try {
      const reply = await api.contentModeration({ texts, ...rules })
      if (Number(reply?.code ?? 0) !== 200)
        return refuse(replyText(reply, unavailableText ?? '审核服务异常，请稍后重试'))
      return judge(listOrEmpty<ModerationResult>(replyData(reply).results), prefix)
    } catch (failure: any) {
      if (Number(failure?.code) !== tooManyRequests)
        return unavailableText ? refuse(refusalReason(failure, unavailableText)) : true
      return refuse(failure.msg || '操作太频繁，请稍后再试')
    } finally {
      moderating.value = false
    }
  }

  return { moderating, moderateTexts }
}
