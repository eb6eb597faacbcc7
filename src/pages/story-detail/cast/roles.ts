/**
 * The two roles in a story. `field` is the list of characters in the story's record, `requestField` the list of their
 * ids in a request.
 */
export const roles = {
  main: { name: '主角', field: 'main_characters', requestField: 'main_character_ids' },
  supporting: { name: '配角', field: 'supporting_characters', requestField: 'supporting_character_ids' },
} as const
export type Role = keyof typeof roles
