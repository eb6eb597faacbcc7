export interface VisitRow {
  id: number
  user_id: number
  target_type: 'character' | 'world' | 'story'
  target_id: number
  visited_at: string
}
