import { showConfirm } from '@/shell/dialogs'

/** What a new meeting replaces: the last discussion, and the quest (任务目标) if AI has written one from it. */
export const replacedResults = (hasQuest: boolean) => (hasQuest ? '上次的讨论和任务目标' : '上次的讨论')

/**
 * Asks whether the same characters should discuss the story or chapter again, which costs credits. The cancel button
 * opens their last discussion. A tap outside of the dialog would count as this button, so such taps are ignored.
 */
export const confirmNewMeeting = (hasQuest: boolean) =>
  showConfirm(
    `这些角色已经开过会。重新开会将替换${replacedResults(hasQuest)}，并预扣 2000 字包，结束后返还差额。`,
    { confirmText: '重新开会', cancelText: '查看上次讨论', closesOnOutsideTap: false },
  )
