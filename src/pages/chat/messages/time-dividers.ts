import type { ChatMessage } from '@/api/records/chat'
import { formatDate, timeOnScreen, toEpochSeconds } from '@/shell/formatters'

const dividerPauseMs = 300_000

/** Returns the time of a message in milliseconds. A message without a readable time counts as sent now. */
const timeOf = ({ created_at }: ChatMessage) =>
  Number(created_at) > 1e12 ? Number(created_at) : toEpochSeconds(created_at) * 1000 || Date.now()

export const clockTime = (message: ChatMessage) => formatDate(timeOf(message), 'HH:mm')

function formatDivider(time: number) {
  const date = new Date(time)
  const clock = formatDate(time, 'HH:mm')
  const isToday = date.toDateString() === new Date(timeOnScreen()).toDateString()
  return isToday ? clock : `${date.getMonth() + 1}月${date.getDate()}日 ${clock}`
}

const isBlank = ({ type, content }: ChatMessage) => type === 'text' && !content?.trim()

/**
 * Adds the time that the chat shows between messages (`dividerText`). It is empty if the previous message was sent
 * less than five minutes earlier. Blank messages are left out.
 */
export function groupMessagesByTime(messages: readonly ChatMessage[]) {
  let previousTime = -Infinity
  return messages
    .filter((message) => !isBlank(message))
    .map((message) => {
      const time = timeOf(message)
      const dividerText = time - previousTime > dividerPauseMs ? formatDivider(time) : ''
      previousTime = time
      return { message, dividerText }
    })
}
