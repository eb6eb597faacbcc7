import { by, get, post, quiet, record, retry, seconds, values } from '../call-builders'
import type { IntelParts } from '../records/chapter-intel'
import type { NewChapter, NovelChapter, NovelVolume } from '../records/novel'
import type { Id } from '../records/reply'

/** Either id will do. Findings that go along are applied. */
interface ChapterText extends IntelParts {
  chapter_id?: Id
  id?: Id
  chapter_num?: number | string
  chapter_title?: string
  content: string
  word_count?: number
}

interface ChapterFacts {
  chapter_id: Id
  chapter_title?: string
  chapter_outline: string
  max_words: number
}

interface NewVolume {
  novel_id: Id
  volume_name: string
}

interface Place {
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
  /** The author goes on typing meanwhile, as with `placeQuietly`: no indicator stops touches. */
  saveContentInBackground: post('chapter.php', 'save_content', quiet)(values<ChapterText>()),
  updateChapterTitle: post(
    'chapter.php',
    'update_title',
  )(values<{ chapter_id: Id; chapter_title: string }>()),
  updateOutline: post('chapter.php', 'update_outline')(values<ChapterFacts>()),
  deleteChapter: post('chapter.php', 'delete')(by('chapter_id')),
  generateChapter: post('chapter.php', 'generate_chapter')(record),
  generateContent: post('chapter.php', 'generate_content')(record),

  getVolumes: get<NovelVolume[]>('volumes.php', 'list')(values<{ novel_id: Id | undefined }>()),
  getVolumeChapters: get<NovelChapter[]>('volumes.php', 'chapters')(values<{ volume_id: Id }>()),
  addVolume: post('volumes.php', 'add')(values<NewVolume>()),
  createVolume: post('volumes.php', 'add')(values<NewVolume>()),
  updateVolume: post('volumes.php', 'update')(values<{ volume_id: Id; volume_name: string }>()),
  deleteVolume: post('volumes.php', 'delete')(by('volume_id')),
  addChapterToVolume: post('volumes.php', 'add_chapter')(values<Place>()),
  addChapterToVolumeInBackground: post('volumes.php', 'add_chapter', quiet)(values<Place>()),
  removeChapterFromVolume: post('volumes.php', 'remove_chapter')(values<Place>()),
}
