export type TaskKey =
  | 'continue'
  | 'opening'
  | 'options'
  | 'research'
  | 'continuity'
  | 'clue_plan'
  | 'proofread'
  | 'rewrite'
  | 'selection_review'
  | 'short_review'
  | 'short_ending'

export interface Task {
  title: string
  description: string
  /**
   * Shown on the task's button in the start view. Tasks without an icon open from the toolbar that floats over the
   * text.
   */
  icon?: string
  /** The service's name for the task, if it differs from the key. */
  tool?: string
  /** An example of further instructions, shown in the empty input field. */
  hint?: string
  /** For the button that puts the result into the text. */
  applyLabel?: string
}
type Tasks = Partial<Record<TaskKey, Task>>

const chapterTasks: Tasks = {
  continue: {
    title: '从这里续写',
    description: '接住前文，在当前光标处写下一段。',
    hint: '例如：让主角先发现门后的声音',
    applyLabel: '插入此处',
  },
  opening: {
    title: '试写开头',
    description: '给这一章写一个可以接着改的开头。',
    icon: '✦',
    tool: 'continue',
    hint: '例如：让主角在暴雨中醒来',
    applyLabel: '写入正文',
  },
  options: {
    title: '接下来怎么写',
    description: '给出几种走向，找一条你想写的。',
    icon: '↗',
    hint: '例如：我想让冲突升级，先不揭晓身份',
  },
  research: { title: '联网查资料', description: '查找公开资料，整理要点并附上来源。', icon: '◎' },
  continuity: {
    title: '检查前后衔接',
    description: '核对人物、时间和设定有没有对不上。',
    icon: '✓',
    hint: '例如：留意人物在两章里的行动顺序',
  },
  clue_plan: {
    title: '想想怎么收伏笔',
    description: '梳理还没收的线索，给出埋点和回收时机。',
    icon: '◇',
    hint: '例如：本章想推进那封匿名信',
  },
  proofread: {
    title: 'AI 纠错',
    description: '修正错字、标点和病句，保留原意。',
    applyLabel: '采用纠错结果',
  },
  rewrite: {
    title: 'AI 改写',
    description: '改写选中的几句，保留人物、事实和情节。',
    hint: '例如：少一点解释，多一点动作',
    applyLabel: '采用改写结果',
  },
  selection_review: {
    title: 'AI 审查',
    description: '从读者视角审查选中片段，指出节奏、逻辑和表达上的问题，并给出修改建议。',
    hint: '例如：看看这段对话能否让读者理解两人的冲突',
  },
}

const shortStoryVersion = (key: TaskKey, description: string, hint: string) => ({
  [key]: { ...chapterTasks[key], description, hint },
})

const shortStoryTasks: Tasks = {
  ...chapterTasks,
  ...shortStoryVersion(
    'continue',
    '紧接光标前的情节，把故事推进到下一个转折。',
    '例如：让线索在这场争执里自然浮出',
  ),
  ...shortStoryVersion(
    'opening',
    '试写一个短篇开场，用具体行动尽快把人物推入冲突。',
    '例如：开场就让她收到一封写给别人的信',
  ),
  ...shortStoryVersion(
    'options',
    '给出三种短篇推进方向，比较转折、代价和能否收住。',
    '例如：用一次选择推动故事，少补背景',
  ),
  ...shortStoryVersion(
    'selection_review',
    '审查这段的冲突、节奏和信息密度，找出值得保留或压缩的地方。',
    '例如：判断这段对白能不能推动反转',
  ),
  short_review: {
    title: '短篇节奏体检',
    description: '通读当前短篇，找出入戏太晚、冲突停滞或转折铺垫不足的位置。',
    icon: '✓',
    hint: '例如：着重看看中段哪里可以压紧',
  },
  short_ending: {
    title: '设计短篇收尾',
    description: '围绕正文里已经铺下的线索，整理能兑现核心冲突的结尾方案。',
    icon: '◇',
    hint: '例如：保留开放式结尾，同时兑现那封信',
  },
}

export const tasksFor = (isShortStory: boolean) => (isShortStory ? shortStoryTasks : chapterTasks)

/**
 * Returns the tasks that the assistant offers when it opens. If the text is still empty, 试写开头 (AI writes a beginning)
 * is one of them. A short story with some text also gets tasks for which AI reads the whole story.
 */
export const homeTaskKeys = (isShortStory: boolean, isBlank: boolean): TaskKey[] => [
  ...(isBlank ? (['opening'] as const) : []),
  'options',
  ...(isShortStory
    ? [...(isBlank ? [] : (['short_review', 'short_ending'] as const)), 'research' as const]
    : (['research', 'continuity', 'clue_plan'] as const)),
]

const isOneOf =
  (...tools: string[]) =>
  (tool: string) =>
    tools.includes(tool)
export const revises = isOneOf('proofread', 'rewrite')
/** These tools only work if the user has selected some text. */
export const needsSelection = isOneOf('proofread', 'rewrite', 'selection_review')
export const readsChapters = isOneOf('continuity', 'clue_plan')
export const readsShortStory = isOneOf('short_review', 'short_ending')
/** The results of these tools are not prose but advice, which is shown as cards. */
export const givesAdvice = isOneOf(
  'options',
  'research',
  'selection_review',
  'continuity',
  'clue_plan',
  'short_review',
  'short_ending',
)
/**
 * These tools give several pieces of advice. The user first sees a list of their titles, and opens one piece of
 * advice from it.
 */
export const givesAdviceList = isOneOf('options', 'continuity', 'clue_plan', 'short_review', 'short_ending')
