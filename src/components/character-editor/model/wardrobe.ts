export const SLOT_GROUPS = ['服装', '配饰', '发型', '面饰', '面部妆造', '表情', '背景'] as const

/** A part of the character for which the user can choose one item, such as 上衣 or 发型. */
export interface WardrobeSlot {
  id: string
  label: string
  group: (typeof SLOT_GROUPS)[number]
  icon: string
  /** The name under which the service lists the items that fit into this slot. */
  partCode: string
  subType?: 'set' | 'top' | 'bottom' | 'shoe' | 'accessory' | 'hand'
  /** Some items fit into several slots, such as 装饰1 to 装饰3. `slotIndex` numbers these slots, starting at 0. */
  slotIndex?: number
}

/** The slots in the order in which their items are sent to the service. */
// prettier-ignore
export const WARDROBE_SLOTS: readonly WardrobeSlot[] = [
  { id: 'clothing_set', label: '套装', group: '服装', icon: '👗', partCode: 'clothing_set', subType: 'set' },
  { id: 'clothing_top', label: '上衣', group: '服装', icon: '👕', partCode: 'clothing_top', subType: 'top' },
  { id: 'clothing_bottom', label: '下装', group: '服装', icon: '👖', partCode: 'clothing_bottom', subType: 'bottom' },
  { id: 'clothing_shoe', label: '鞋子', group: '服装', icon: '👟', partCode: 'clothing_shoe', subType: 'shoe' },
  { id: 'clothing_accessory_1', label: '装饰1', group: '服装', icon: '🎀', partCode: 'clothing_accessory', subType: 'accessory', slotIndex: 0 },
  { id: 'clothing_accessory_2', label: '装饰2', group: '服装', icon: '🎀', partCode: 'clothing_accessory', subType: 'accessory', slotIndex: 1 },
  { id: 'clothing_accessory_3', label: '装饰3', group: '服装', icon: '🎀', partCode: 'clothing_accessory', subType: 'accessory', slotIndex: 2 },
  { id: 'hand_accessory_1', label: '手部1', group: '配饰', icon: '💍', partCode: 'hand_accessory', subType: 'hand', slotIndex: 0 },
  { id: 'hand_accessory_2', label: '手部2', group: '配饰', icon: '💍', partCode: 'hand_accessory', subType: 'hand', slotIndex: 1 },
  { id: 'hair', label: '发型', group: '发型', icon: '💇', partCode: 'hair' },
  { id: 'face_decoration', label: '面饰', group: '面饰', icon: '🎭', partCode: 'face_decoration' },
  { id: 'full_face_makeup', label: '全脸特效', group: '面部妆造', icon: '✨', partCode: 'full_face_makeup' },
  { id: 'eyebrow_makeup', label: '眉形', group: '面部妆造', icon: '✏️', partCode: 'eyebrow_makeup' },
  { id: 'cheek_makeup', label: '腮红', group: '面部妆造', icon: '🌸', partCode: 'cheek_makeup' },
  { id: 'eye_makeup', label: '眼妆', group: '面部妆造', icon: '👁', partCode: 'eye_makeup' },
  { id: 'lip_makeup', label: '唇妆', group: '面部妆造', icon: '💋', partCode: 'lip_makeup' },
  { id: 'expression', label: '表情', group: '表情', icon: '😊', partCode: 'expression' },
  { id: 'portrait_background', label: '立绘背景', group: '背景', icon: '🖼️', partCode: 'portrait_background' },
]

/**
 * For each slot, the slots that are emptied when the user fills it. A complete outfit (`clothing_set`), for example,
 * replaces the separate top and bottom.
 */
export const EXCLUSIVE_SLOTS: Readonly<Record<string, readonly string[]>> = {
  clothing_set: ['clothing_top', 'clothing_bottom'],
  clothing_top: ['clothing_set'],
  clothing_bottom: ['clothing_set'],
  full_face_makeup: ['eye_makeup', 'lip_makeup', 'eyebrow_makeup', 'cheek_makeup'],
  eye_makeup: ['full_face_makeup'],
  lip_makeup: ['full_face_makeup'],
  eyebrow_makeup: ['full_face_makeup'],
  cheek_makeup: ['full_face_makeup'],
}

export const ERA_FILTERS = {
  all: '全部',
  ancient: '古风',
  vintage: '近代',
  modern: '现代',
  future: '未来',
  fantasy: '幻想',
}

export const STYLE_SORTS = {
  default: '默认排序',
  price_asc: '价格从低到高',
  price_desc: '价格从高到低',
  random: '随机排序',
}
