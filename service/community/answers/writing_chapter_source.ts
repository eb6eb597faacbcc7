import { ok, pageOf, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { searchRows, rowsOf } from '../../core/rows.ts'

const countOf = (text: string) => [...text].length

const ownWorks = ({ store, user }: Call) => rowsOf(store.novels).filter(({ user_id }) => user_id === user.id)

const pageReply = <Row>(rows: Row[], query: Call['query']) => {
  const { list, has_more } = pageOf(rows, query, 10)
  return ok({ list, has_more })
}

/** Loads chapters of the user's own novels, so that their text can be inserted into a new post. */
export const writingChapterSource: Endpoint = {
  works: (call) =>
    pageReply(
      searchRows(
        ownWorks(call).flatMap(({ id, title, is_short }) => (is_short ? [] : { id, title })),
        call.query.q,
        ({ title }) => [title],
      ),
      call.query,
    ),

  chapters: (call) => {
    const { store, query } = call
    const work = ownWorks(call).find(({ id }) => id === Number(query.work_id))
    if (!work) throw new Refusal('作品不存在', 404)
    const chapters = rowsOf(store.chapters)
      .filter(({ novel_id }) => novel_id === work.id)
      .map(({ id, chapter_num, chapter_title, content }) => ({
        id,
        chapter_num,
        chapter_title,
        characters: countOf(content),
      }))
    return pageReply(
      searchRows(chapters, query.q, (row) => [row.chapter_title, String(row.chapter_num)]),
      query,
    )
  },

  read: (call) => {
    const chapter = call.store.chapters[call.query.chapter_id]
    if (!ownWorks(call).some(({ id }) => id === chapter?.novel_id)) throw new Refusal('章节不存在', 404)
    const { content, chapter_num, chapter_title } = chapter
    return ok({ body: content, characters: countOf(content), chapter_num, chapter_title })
  },
}
