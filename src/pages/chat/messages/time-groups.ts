import type { ChatMessage } from '@/api/records/chat'
import { formatDate, toEpochSeconds } from '@/shell/formatters'

const longestPause = 300_000

/** In milliseconds; a message without a readable time is from now. */
const timeOf = ({ created_at }: ChatMessage) =>
  Number(created_at) > 1e12 ? Number(created_at) : toEpochSeconds(created_at) * 1000 || Date.now()

export const clockTime = (message: ChatMessage) => formatDate(timeOf(message), 'HH:mm')

function dividerAt(time: number) {
  const date = new Date(time)
  const clock = formatDate(time, 'HH:mm')
  const isToday = date.toDateString() === new Date().toDateString()
  return isToday ? clock : `${date.getMonth() + 1}月${date.getDate()}日 ${clock}`
}

const isBlank = ({ type, content }: ChatMessage) => type === 'text' && !content?.trim()

/** The messages that say something. The first after a pause has a divider that tells its time. */
export function groupMessagesByTime(messages: readonly ChatMessage[]) {
  let before = -Infinity
  return messages
    .filter((message) => !isBlank(message))
    .map((message) => {
      const time = timeOf(message)
      const divider = time - before > longestPause ? dividerAt(time) : ''
      before = time
      return { message, divider }
    })
}
