/** How an event type, such as a turning point, is shown. `tint` is the background colour of its label. */
interface EventType {
  label: string
  color: string
  tint: string
}

const eventTypes: Record<string, EventType> = {
  milestone: { label: '关键节点', color: '#FF2D55', tint: '#FFF0F5' },
  key_clue: { label: '关键线索', color: '#FF9800', tint: '#FFF8E1' },
  key_turn: { label: '重点转折', color: '#9C27B0', tint: '#F3E5F5' },
  normal: { label: '普通推进', color: '#666666', tint: '#FAFAFA' },
  climax: { label: '高潮冲突', color: '#F44336', tint: '#FFEBEE' },
  advancement: { label: '剧情推进', color: '#2196F3', tint: '#E3F2FD' },
  foreshadow: { label: '伏笔铺垫', color: '#FFA000', tint: '#FFF8E1' },
  revelation: { label: '真相揭秘', color: '#3F51B5', tint: '#E8EAF6' },
}

/**
 * Returns the label of an event type, and the colours of its card. Types that the app does not know are shown as 节点.
 */
export function eventStyle(type: string) {
  const knownType = Object.hasOwn(eventTypes, type) ? eventTypes[type]! : undefined
  const { label, color, tint } = knownType ?? { ...eventTypes.normal!, label: '节点' }
  return {
    label,
    cardColor: color + (knownType && type !== 'normal' ? '15' : '08'),
    edgeColor: knownType ? color : '#2196F3',
    tagStyle: { background: tint, color },
  }
}
