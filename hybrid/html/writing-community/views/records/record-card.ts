import { writingPostImageSources } from '../../post-pictures'
import { titleOf, type WritingPost } from '../../records'

/** The texts and the picture of one row in the lists of what the user has written or done. */
export interface RecordCard {
  title?: string
  excerpt?: string
  /** `for` if the user has voted 值得封神, `against` for 建议重写. */
  vote?: 'for' | 'against'
  label?: string
  date?: string
  countLabels?: string[]
  picture?: string
}

const dayOf = (moment?: string) => moment?.slice(0, 10)

/** The card of a manuscript that the user has submitted or voted on. */
export const manuscriptCard = (row: WritingPost): RecordCard => ({
  title: titleOf(row),
  excerpt: row.manuscript_excerpt || row.editor_note,
  vote: row.my_vote_side && (Number(row.my_vote_side) > 0 ? 'for' : 'against'),
  date: dayOf(row.created_at),
  countLabels: [`${row.vote_count || 0} 票`, `${row.reply_count || 0} 条评论`],
  picture: writingPostImageSources(row.layout)[0],
})

export const activityCard = (row: WritingPost): RecordCard => ({
  title: titleOf(row),
  excerpt: row.activity_excerpt || row.excerpt,
  date: dayOf(row.activity_at),
})

export const questionCard = (row: WritingPost): RecordCard => ({
  ...activityCard(row),
  label: row.activity_kind === 'answer' ? '我的回答' : row.kind === 'help' ? '我的求助' : '我发起的话题',
})
