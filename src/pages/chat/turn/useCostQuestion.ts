import { shallowRef } from 'vue'
import { api } from '@/api'
import { hasAgreed } from '@/api/answers'
import type { Session } from '../session/useSession'
import { estimateOf, preDeductionNote, preDeductionOf } from './cost'

interface Question {
  amount: number
  note: string
  answer: (agreed: boolean) => void
}

/** Tells what is held back for a reply, until the user wants to hear no more of it. */
export function useCostQuestion({ session }: Pick<Session, 'session'>) {
  const question = shallowRef<Question>()
  const isWaived = () => Number(session.value.no_deduct_tip) === 1

  /** Resolves with whether the user agrees. */
  async function confirmCost(text: string, hasPicture = false): Promise<boolean> {
    if (isWaived()) return true
    const agreed = await new Promise<boolean>(
      (answer) =>
        (question.value = {
          amount: preDeductionOf(estimateOf(text, hasPicture)),
          note: preDeductionNote(text, hasPicture),
          answer,
        }),
    )
    question.value = undefined
    return agreed
  }

  /** Counts at once: the message that is confirmed with it says so already. */
  async function waive() {
    session.value.no_deduct_tip = 1
    const reply = await api.toggleDeductTip({ session_id: session.value.id, value: 1 }).catch(() => null)
    if (!hasAgreed(reply)) session.value.no_deduct_tip = 0
  }

  return { question, isWaived, confirmCost, waive }
}

export type CostQuestion = ReturnType<typeof useCostQuestion>
