/*
 * Brings a list in the store to a wanted length by changing the store's tables in place. `fill`
 * checks the request and hands it to the filler for its `kind`. Each filler lets `removeExtraRows`
 * delete the surplus rows, then adds numbered rows, continuing from the count of rows that were
 * kept. The filler for chapters can also spread a total word count and a number of volumes over
 * the chapters.
 */
import { postsOfKind } from '../community/posts.ts'
import { newChapter } from '../novels/chapters.ts'
import { peopleOf } from '../novels/seed/novels.ts'
import { emptyStoryParts } from '../novels/seed/short-stories.ts'
import { messageMaker } from '../users/seed/notifications.ts'
import type { WorldChapterRow } from '../worlds/rows.ts'
import type { Store } from './call.ts'
import { picture } from './pictures.ts'
import { composeProse } from './prose.ts'
import { addRow, rowsOf, type Table } from './rows.ts'
import { daysAgo } from './times.ts'

/** Tells the service how long a list should be. Tests send it to `/__service/fill`. */
interface ListSize {
  /**
   * One of the keys of `fillers`. For any other value `fill` throws an error that lists the valid
   * ones.
   */
  kind: string
  /** How many rows the list named by `kind` will have. The service adds or deletes rows until the number is right. */
  count: number
  /**
   * The owner of the works or messages. The other fillers ignore it.
   */
  user?: number
  novel?: number
  /** The id of the story that gets `count` chapters. */
  story?: number
  /** The length of the novel: the word counts of all its chapters together. */
  words?: number
  /** The novel gets this many volumes, and its chapters are spread over them. */
  volumes?: number
}

const fillers: Record<string, (store: Store, wanted: ListSize) => void> = {
  works(store, { count, user = 1 }) {
    const existingCount = removeExtraRows(
      store.novels,
      rowsOf(store.novels).filter((novel) => novel.user_id === user),
      count,
    )
    for (let number = existingCount + 1; number <= count; number++)
      addRow(store.novels, {
        user_id: user,
        title: `旧稿第${number}号`,
        author_name: store.users[user].username,
        cover_image: picture(600, 800, `旧稿${number}`),
        is_short: number % 4 === 0 ? 1 : 0,
        gender: number % 2 ? 'male' : 'female',
        idea: '箱底翻出来的故事。',
        outline: '',
        template_id: 1,
        template_data: '{}',
        created_at: daysAgo(400 + number),
        ...emptyStoryParts,
      })
  },

  messages(store, { count, user = 1 }) {
    const own = rowsOf(store.notifications).filter((row) => row.user_id === user)
    const messageOf = messageMaker(store)
    // The index starts at 0 here, so the number of kept rows is also the first free index: with 3
    // kept rows and a `count` of 5, messages 3 and 4 are added.
    for (let index = removeExtraRows(store.notifications, own, count); index < count; index++)
      addRow(store.notifications, messageOf(index, user))
    // Kept messages become unread too, so the number of unread messages equals the length of the
    // list.
    for (const row of rowsOf(store.notifications)) if (row.user_id === user) row.is_read = 0
  },

  posts: (store, { count }) => fillPosts(store, 'circle', count),
  manuscripts: (store, { count }) => fillPosts(store, 'manuscript', count),

  worlds(store, { count }) {
    const seeds = rowsOf(store.worlds)
    for (let number = removeExtraRows(store.worlds, seeds, count) + 1; number <= count; number++) {
      // New worlds are copies of the existing ones in turn, so at least one must exist. With 3
      // worlds, number 4 copies `seeds[1]` and number 5 `seeds[2]`. The old id goes only into the
      // name, because `addRow` assigns a new one.
      const { id, name, ...world } = seeds[number % seeds.length]
      addRow(store.worlds, { ...world, name: `${name}（${id}-${number}）`, visibility: 'public' })
    }
  },

  storyChapters(store, { count, story = 1 }) {
    const own = rowsOf(store.worldChapters).filter(({ story_id }) => story_id === story)
    for (let number = removeExtraRows(store.worldChapters, own, count) + 1; number <= count; number++)
      addRow<WorldChapterRow>(store.worldChapters, {
        story_id: story,
        title: `长路之${number}`,
        chapter_no: number,
        audit_status: 'approved',
        status: 'published',
        is_locked: 0,
        has_published_comic: false,
        actual_word_count: 3000,
        target_word_count: 3000,
      })
  },

  chapters(store, { count, novel = 1, words, volumes }) {
    const existingCount = removeExtraRows(
      store.chapters,
      rowsOf(store.chapters).filter((row) => row.novel_id === novel),
      count,
    )
    const content = composeProse(300, novel, peopleOf(novel))
    for (let number = existingCount + 1; number <= count; number++)
      addRow(
        store.chapters,
        newChapter({
          novel_id: novel,
          chapter_num: number,
          chapter_title: `长路之${number}`,
          content,
          chapter_outline: '他们继续赶路。',
        }),
      )
    // Read again after the loop, so that words and volumes are spread over kept and new chapters
    // alike.
    const chapters = rowsOf(store.chapters).filter((row) => row.novel_id === novel)
    if (words !== undefined) {
      const each = Math.floor(words / count)
      for (const chapter of chapters) chapter.word_count = each
      // The first chapter also takes the remainder, so that the sum is exact: 10000 words in 3
      // chapters give 3334, 3333 and 3333.
      if (chapters[0]) chapters[0].word_count = words - each * (count - 1)
    }
    if (volumes !== undefined) {
      const own = rowsOf(store.volumes).filter((row) => row.novel_id === novel)
      for (let number = removeExtraRows(store.volumes, own, volumes) + 1; number <= volumes; number++)
        addRow(store.volumes, { novel_id: novel, volume_name: `第${number}卷` })
      const ids = rowsOf(store.volumes).flatMap((row) => (row.novel_id === novel ? row.id : []))
      // Gives each volume a run of consecutive chapters of nearly equal length: 10 chapters in 3
      // volumes are split 4, 3 and 3. With 0 volumes there are no ids, and each chapter gets
      // volume 0.
      chapters.forEach((chapter, at) => (chapter.volume_id = ids[Math.floor((at * volumes) / count)] ?? 0))
    }
  },
}

function fillPosts(store: Store, kind: string, count: number) {
  const seeds = postsOfKind(store, kind)
  for (let number = removeExtraRows(store.posts, seeds, count) + 1; number <= count; number++) {
    const { id, title, ...post } = seeds[number % seeds.length]
    addRow(store.posts, { ...post, title: `${title}（${id}-${number}）` })
  }
}

/** Adds or deletes rows until a list has the length that a test needs. */
export function fill(store: Store, wanted: ListSize) {
  const filler = fillers[wanted.kind]
  // The negated comparison also rejects a missing count and NaN, for which `count < 0` would be
  // false.
  if (!filler || !(wanted.count >= 0))
    throw new Error(`kind: ${Object.keys(fillers).join(', ')}; count: a number`)
  filler(store, wanted)
}

/**
 * Deletes the rows after the first `count` and returns how many are left. `rows` must be the
 * matching rows of `table`, oldest first, so that the newest are deleted. Of 5 rows, a `count` of
 * 3 keeps 3, and a `count` of 8 keeps all 5, so the caller goes on with number 6.
 */
function removeExtraRows<Row extends { id: number }>(table: Table<Row>, rows: Row[], count: number) {
  for (const row of rows.slice(count)) delete table[row.id]
  return Math.min(rows.length, count)
}
