import type { ChatSession, MemorySnapshot } from '@/api/records/chat'

const textsByType: Record<string, [source: string, untitled: string]> = {
  adventure: ['来自奇遇：', '奇遇时刻'],
  moment: ['来自动态：', '动态说说'],
  story: ['来自故事：', '故事时刻'],
}

/** The text below the character's name: the memory that the chat is about. */
export function memoryLabel({ moment_type }: Partial<ChatSession>, { moment_title }: MemorySnapshot) {
  if (!moment_type || moment_type === 'none') return '选择时刻'
  const [source, untitled] = textsByType[moment_type] ?? ['来自：', '自定义']
  return source + (moment_title || untitled)
}
