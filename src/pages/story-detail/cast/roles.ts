/** In which list of a story somebody stands, and how the service is told of that list. */
export const roles = {
  main: { name: '主角', field: 'main_characters', sent: 'main_character_ids' },
  supporting: { name: '配角', field: 'supporting_characters', sent: 'supporting_character_ids' },
} as const
export type Role = keyof typeof roles
