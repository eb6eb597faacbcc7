import { shallowRef } from 'vue'
import { api } from '@/api'
import { isNotRefused } from '@/api/outcomes'
import type { Session } from '../session/useSession'
import { inputCost, reservationNote, reservedCredits } from './cost'

interface Question {
  credits: number
  note: string
  answer: (agreed: boolean) => void
}

/** Asks the user to agree to the cost of each message, until they choose not to be asked again. */
export function useCostQuestion({ chatSession }: Pick<Session, 'chatSession'>) {
  const question = shallowRef<Question>()
  const isQuestionOff = () => Number(chatSession.value.no_deduct_tip) === 1

  /**
   * Resolves with true if the user agrees, or does not want to be asked. There is only one dialog: if another message is
   * still waiting for an answer in it, that message counts as declined.
   */
  async function confirmCost(text: string, hasImage = false): Promise<boolean> {
    if (isQuestionOff()) return true
    question.value?.answer(false)
    return new Promise((resolve) => {
      question.value = {
        credits: reservedCredits(inputCost(text, hasImage)),
        note: reservationNote(text, hasImage),
        answer(agreed) {
          question.value = undefined
          resolve(agreed)
        },
      }
    })
  }

  /**
   * Saves that the user does not want to be asked about the price again. `no_deduct_tip` changes before the service
   * has replied, because the message that is sent next already contains this setting.
   */
  async function turnQuestionOff() {
    chatSession.value.no_deduct_tip = 1
    const reply = await api.toggleDeductTip({ session_id: chatSession.value.id, value: 1 }).catch(() => null)
    if (!isNotRefused(reply)) chatSession.value.no_deduct_tip = 0
  }

  return { question, isQuestionOff, confirmCost, turnQuestionOff }
}

export type CostQuestion = ReturnType<typeof useCostQuestion>
