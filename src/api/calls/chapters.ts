import { by, get, post, quiet, record, retry, seconds, values } from '../call-builders'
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
  getChapters: get<NovelChapter[]>('chapter.php', 'list')(by('novel_id')),
  getChapter: get<NovelChapter>('chapter.php', 'detail')(by('id')),
  getChapterDetail: get<NovelChapter>('chapter.php', 'detail')(values<{ id: Id }>()),
  createChapter: post<{ id?: Id }>('chapter.php', 'create')(values<NewChapter>()),
  updateChapter: post('chapter.php', 'save_content')(values<ChapterText>()),
  saveContent: post('chapter.php', 'save_content', { ...retry, ...seconds(120) })(values<ChapterText>()),
  /** Saves without the usual loading indicator, which would block touches while the author goes on typing. */
  saveContentInBackground: post('chapter.php', 'save_content', quiet)(values<ChapterText>()),
  updateChapterTitle: post(
    'chapter.php',
    'update_title',
  )(values<{ chapter_id: Id; chapter_title: string }>()),
  updateOutline: post('chapter.php', 'update_outline')(values<ChapterPlan>()),
  deleteChapter: post('chapter.php', 'delete')(by('chapter_id')),
  generateChapter: post('chapter.php', 'generate_chapter')(record),
  generateContent: post('chapter.php', 'generate_content')(record),

  getVolumes: get<NovelVolume[]>('volumes.php', 'list')(values<{ novel_id: Id | undefined }>()),
  getVolumeChapters: get<NovelChapter[]>('volumes.php', 'chapters')(values<{ volume_id: Id }>()),
  addVolume: post('volumes.php', 'add')(values<NewVolume>()),
  createVolume: post('volumes.php', 'add')(values<NewVolume>()),
  updateVolume: post('volumes.php', 'update')(values<{ volume_id: Id; volume_name: string }>()),
  deleteVolume: post('volumes.php', 'delete')(by('volume_id')),
  addChapterToVolume: post('volumes.php', 'add_chapter')(values<ChapterInVolume>()),
  addChapterToVolumeInBackground: post('volumes.php', 'add_chapter', quiet)(values<ChapterInVolume>()),
  removeChapterFromVolume: post('volumes.php', 'remove_chapter')(values<ChapterInVolume>()),
}
