/** What a place is called, and what there is to tell about it. */
export interface PlaceText {
  name: string
  desc: string
}

/** A place with a dialog of its own, for a continent or for what stands in a cell. */
export interface PlaceNaming {
  kind: 'continent' | 'region'
  /** Holds what was typed until it is taken over: so it outlives a slip beside the dialog, and the page. */
  place: { typed?: PlaceText }
  stored: PlaceText
  /** What the AI is told of it. */
  subject: { continent_template_name: string; element_type?: string }
  cancelText: string
  cancel?: () => void
  save: (text: PlaceText) => void
}

export const placeKinds = {
  continent: {
    title: '给这片大陆命名',
    noun: '大陆',
    hints: { name: '例如：东土神州...', desc: '介绍一下这片大陆（可选）...' },
    questions: { name: 'AI命名', desc: 'AI介绍' },
  },
  region: {
    title: '命名区域',
    noun: '区域',
    hints: { name: '给这片区域起个名字（可选）...', desc: '介绍一下这片区域...' },
    questions: { name: '命名', desc: '介绍' },
  },
}

export const limits = { name: 10, desc: 200 }

export function problemIn({ name, desc }: PlaceText, kind: PlaceNaming['kind']) {
  const { noun } = placeKinds[kind]
  if (!name && kind === 'continent') return '请为大陆命名'
  if (name.length > limits.name) return `${noun}名称不能超过${limits.name}字`
  return desc.length > limits.desc ? `${noun}介绍不能超过${limits.desc}字` : ''
}
