import { rowsOf, type Table } from '../../core/rows.ts'
import type { UserRow } from '../rows.ts'

/** Which user follows which, as `follower:followed`. The latest come last. */
export type Follows = Record<string, true>

/** User 1 has three pages of followers, and follows three pages of users. */
export function seedFollows(users: Table<UserRow>): Follows {
  const follows: Follows = {}
  const follow = (follower: number, followed: number) => (follows[`${follower}:${followed}`] = true)
  for (const { id } of rowsOf(users)) {
    if (id > 20) follow(id, 1)
    if (id > 2 && id < 50) follow(1, id)
    if (id % 9 === 4) follow(id, 2)
    if (id > 30) for (let writer = 3 + (id % 5); writer < 31; writer += 5) follow(id, writer)
  }
  for (const id of [1, 2]) {
    users[id].followers_count = Object.keys(follows).filter((key) => key.endsWith(`:${id}`)).length
    users[id].following_count = Object.keys(follows).filter((key) => key.startsWith(`${id}:`)).length
  }
  return follows
}
