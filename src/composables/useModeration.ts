import { ref } from 'vue'
import { api } from '@/api'
import { whyRefused } from '@/api/answers'
import type { ModerationResult } from '@/api/records/world'
import { dataOf, isNo, listIn, replyText } from '@/api/replies'
import type { NoticeKind } from '@/shell/dialogs'

export interface CheckedText {
  text: string
  /** What the user knows it by. */
  label: string
}

interface CheckRules {
  /** Has the service look for names that belong to somebody else, too. */
  check_copyright?: boolean
  /** Said where no check was made and the service does not say why, which then stops the user. */
  unchecked?: string
}

const tooOften = 429

/**
 * Has the service check texts that others may read. `show` tells the user what it refuses. Unless the rules say
 * otherwise, a check that cannot be reached stops nobody: the service checks again what is published.
 */
export function useModeration(
  show: (message: string, kind: NoticeKind) => void,
  { unchecked, ...asked }: CheckRules = {},
) {
  const checking = ref(false)

  function refuse(message: string, kind: NoticeKind = 'error') {
    show(message, kind)
    return false
  }

  function judge(results: ModerationResult[], prefix: string) {
    const refused = results.filter((result) => isNo(result.is_compliant))
    if (!refused.length) return true
    if (refused.some(({ rejected }) => rejected)) return refuse('触发风控敏感无法通过审核，请输入合规内容')
    const lines = refused.map(
      ({ label, reason }) => `【${label || '未知字段'}】${reason ? `：${reason}` : '包含违规内容'}`,
    )
    return refuse(`${prefix}\n\n${lines.join('\n')}`, 'info')
  }

  /** True when the texts may be used. */
  async function moderateTexts(texts: CheckedText[], prefix = '检测到不合规内容，请修改后再继续：') {
    if (!texts.length) return true
    checking.value = true
    try {
      const reply = await api.contentModeration({ texts, ...asked })
      if (Number(reply?.code ?? 0) !== 200)
        return refuse(replyText(reply, unchecked ?? '审核服务异常，请稍后重试'))
      return judge(listIn<ModerationResult>(dataOf(reply).results), prefix)
    } catch (failure: any) {
      if (Number(failure?.code) !== tooOften) return unchecked ? refuse(whyRefused(failure, unchecked)) : true
      return refuse(failure.msg || '操作太频繁，请稍后再试')
    } finally {
      checking.value = false
    }
  }

  return { checking, moderateTexts }
}
