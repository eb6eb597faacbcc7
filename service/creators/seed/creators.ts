import type { CreatorRow } from '../rows.ts'

export const newcomer: CreatorRow = {
  exp: 0,
  points: 0,
  realname_status: 0,
  bank_card_last4: '',
  income: 0,
  frozen: 0,
  earned: 0,
  pending: 0,
}

/** Creators by user id. User 1 is an experienced one, user 2 has just begun. */
export const seedCreators = (): Record<string, CreatorRow> => ({
  1: {
    exp: 1880,
    points: 1280,
    realname_status: 2,
    bank_card_last4: '0187',
    income: 268.4,
    frozen: 36.5,
    earned: 604.9,
    pending: 0,
  },
  2: { ...newcomer, exp: 60, points: 12 },
})
