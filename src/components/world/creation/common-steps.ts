/**
 * The numbers of the steps that the drawers for new stories and new chapters share: the user chooses the characters,
 * the characters discuss, AI writes the quest (what the story or chapter is about), and the user chooses a title.
 * Each drawer has other steps before or after them.
 */
export const commonSteps = { cast: 2, meeting: 3, quest: 4, title: 5 }
