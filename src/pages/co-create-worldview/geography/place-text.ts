/** The name and the description of a continent or of a region on it. */
export interface PlaceText {
  name: string
  desc: string
}

/** A continent or region, as the naming dialog needs it. */
export interface NamingOptions {
  kind: 'continent' | 'region'
  /**
   * The texts that the user has typed but not saved are kept in `typed`. So they survive a tap outside the dialog,
   * and a restart of the app.
   */
  place: { typed?: PlaceText }
  stored: PlaceText
  /** Sent to AI, so that the generated name or description suits the place. */
  promptFields: { continent_template_name: string; element_type?: string }
  cancelText: string
  cancel?: () => void
  save: (text: PlaceText) => void
}

export const namingTexts = {
  continent: {
    title: '给这片大陆命名',
    noun: '大陆',
    hints: { name: '例如：东土神州...', desc: '介绍一下这片大陆（可选）...' },
    aiActions: { name: 'AI命名', desc: 'AI介绍' },
  },
  region: {
    title: '命名区域',
    noun: '区域',
    hints: { name: '给这片区域起个名字（可选）...', desc: '介绍一下这片区域...' },
    aiActions: { name: '命名', desc: '介绍' },
  },
}

export const maxLengths = { name: 10, desc: 200 }

export function problemIn({ name, desc }: PlaceText, kind: NamingOptions['kind']) {
  const { noun } = namingTexts[kind]
  if (!name && kind === 'continent') return '请为大陆命名'
  if (name.length > maxLengths.name) return `${noun}名称不能超过${maxLengths.name}字`
  return desc.length > maxLengths.desc ? `${noun}介绍不能超过${maxLengths.desc}字` : ''
}
