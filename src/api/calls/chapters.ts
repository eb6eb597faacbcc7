import {
  idAs,
  get,
  post,
  noLoadingIndicator,
  anyFields,
  retry,
  timeoutSeconds,
  fieldsOf,
} from '../call-builders'
import type { IntelParts } from '../records/chapter-intel'
import type { NewChapter, NovelChapter, NovelVolume } from '../records/novel'
import type { Id } from '../records/reply'

/**
 * The request that saves the text of a chapter, which is identified by `chapter_id` or `id`. It can also contain what
 * AI has found in the text, such as new characters. The service then updates the novel with it.
 */
interface ChapterText extends IntelParts {
  chapter_id?: Id
  id?: Id
  chapter_num?: number | string
  chapter_title?: string
  content: string
  word_count?: number
}

interface ChapterPlan {
  chapter_id: Id
  chapter_title?: string
  chapter_outline: string
  max_words: number
}

interface NewVolume {
  novel_id: Id
  volume_name: string
}

interface ChapterInVolume {
  chapter_id: Id
  volume_id: Id
}

export const chapterCalls = {
  getChapters: get<NovelChapter[]>('chapter.php', 'list')(idAs('novel_id')),
  getChapter: get<NovelChapter>('chapter.php', 'detail')(idAs('id')),
  getChapterDetail: get<NovelChapter>('chapter.php', 'detail')(fieldsOf<{ id: Id }>()),
  createChapter: post<{ id?: Id }>('chapter.php', 'create')(fieldsOf<NewChapter>()),
  updateChapter: post('chapter.php', 'save_content')(fieldsOf<ChapterText>()),
  saveContent: post('chapter.php', 'save_content', { ...retry, ...timeoutSeconds(120) })(
    fieldsOf<ChapterText>(),
  ),
  /** Saves without the usual loading indicator, which would block touches while the author goes on typing. */
  saveChapterTextInBackground: post(
    'chapter.php',
    'save_content',
    noLoadingIndicator,
  )(fieldsOf<ChapterText>()),
  updateChapterTitle: post(
    'chapter.php',
    'update_title',
  )(fieldsOf<{ chapter_id: Id; chapter_title: string }>()),
  updateOutline: post('chapter.php', 'update_outline')(fieldsOf<ChapterPlan>()),
  deleteChapter: post('chapter.php', 'delete')(idAs('chapter_id')),
  generateChapter: post('chapter.php', 'generate_chapter')(anyFields),
  generateContent: post('chapter.php', 'generate_content')(anyFields),

  getVolumes: get<NovelVolume[]>('volumes.php', 'list')(fieldsOf<{ novel_id: Id | undefined }>()),
  getVolumeChapters: get<NovelChapter[]>('volumes.php', 'chapters')(fieldsOf<{ volume_id: Id }>()),
  addVolume: post('volumes.php', 'add')(fieldsOf<NewVolume>()),
  createVolume: post('volumes.php', 'add')(fieldsOf<NewVolume>()),
  updateVolume: post('volumes.php', 'update')(fieldsOf<{ volume_id: Id; volume_name: string }>()),
  deleteVolume: post('volumes.php', 'delete')(idAs('volume_id')),
  addChapterToVolume: post('volumes.php', 'add_chapter')(fieldsOf<ChapterInVolume>()),
  addChapterToVolumeInBackground: post(
    'volumes.php',
    'add_chapter',
    noLoadingIndicator,
  )(fieldsOf<ChapterInVolume>()),
  removeChapterFromVolume: post('volumes.php', 'remove_chapter')(fieldsOf<ChapterInVolume>()),
}
