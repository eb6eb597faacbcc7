import { reactive } from 'vue'
import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import { creationRefusalWords, maybePaidText } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import { isRefused, listIn, recordIn, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { tellFailedRun } from '@/shell/failed-run'
import type { CharacterPayload, CharacterPlan } from '../plan'
import { profileTexts, type TextField } from './profile-texts'

interface Needs {
  payload: () => CharacterPayload
  isWanted: StillWanted
  show: (text: string) => void
  /** A text was paid for, or may have been. */
  onPaid: () => void
}

const failedText = '生成失败，请重试'

/** The service writes the texts of a character, each from those before it; several may be on their way. */
export function useAiTexts(plan: CharacterPlan, { payload, isWanted, show, onPaid }: Needs) {
  const running = reactive<Partial<Record<TextField, boolean>>>({})

  /** Says what has to be there first. */
  function canWrite(field: TextField) {
    const before = profileTexts.slice(
      0,
      profileTexts.findIndex((text) => text.field === field),
    )
    const missing = before.find((text) => !plan.texts[text.field])?.missing
    if (missing) void showAlert(missing)
    return !missing
  }

  async function request(field: TextField) {
    if (field === 'name') {
      const reply = await api.aiGenerateName({ ...payload(), style: '' }, isWanted)
      return { reply, text: listIn<string>(recordIn(reply.data ?? reply).names)[0] }
    }
    const generate_type = profileTexts.find((text) => text.field === field)!.type
    const reply = await api.aiGenerateProfile({ ...payload(), generate_type }, isWanted)
    const data = recordIn(reply.data ?? reply)
    return { reply, text: data[field] || data.content || data.text || data.result }
  }

  const tell = (message: string, text: string) =>
    tellFailedRun({ message, words: creationRefusalWords, isWanted, say: () => show(text) })

  async function write(field: TextField) {
    if (running[field]) return
    running[field] = true
    try {
      const { reply, text } = await request(field)
      if (text) {
        plan.texts[field] = String(text)
        plan.byAi[field] = true
        onPaid()
        return
      }
      const reason = isRefused(reply) ? replyText(reply, failedText) : '生成结果为空，请重试'
      void tell(reason, reason)
    } catch (failure: any) {
      void tell(failure?.message ?? '', isUnanswered(failure) ? maybePaidText : failedText)
      if (isUnanswered(failure)) onPaid()
    } finally {
      running[field] = false
    }
  }

  return { running, canWrite, write }
}
