import { by, get, post, record, retry, seconds } from '../call-builders'
import type { NovelChapter, NovelVolume } from '../records/novel'

export const chapterCalls = {
  getChapters: get<NovelChapter[]>('chapter.php', 'list')(by('novel_id')),
  getChapter: get<NovelChapter>('chapter.php', 'detail')(by('id')),
  getChapterDetail: get<NovelChapter>('chapter.php', 'detail')(record),
  createChapter: post('chapter.php', 'create')(record),
  updateChapter: post('chapter.php', 'save_content')(record),
  saveContent: post('chapter.php', 'save_content', { ...retry, ...seconds(120) })(record),
  updateChapterTitle: post('chapter.php', 'update_title')(record),
  updateOutline: post('chapter.php', 'update_outline')(record),
  deleteChapter: post('chapter.php', 'delete')(by('chapter_id')),
  generateChapter: post('chapter.php', 'generate_chapter')(record),
  generateContent: post('chapter.php', 'generate_content')(record),

  getVolumes: get<NovelVolume[]>('volumes.php', 'list')(record),
  getVolumeChapters: get<NovelChapter[]>('volumes.php', 'chapters')(record),
  addVolume: post('volumes.php', 'add')(record),
  createVolume: post('volumes.php', 'add')(record),
  updateVolume: post('volumes.php', 'update')(record),
  deleteVolume: post('volumes.php', 'delete')(by('volume_id')),
  addChapterToVolume: post('volumes.php', 'add_chapter')(record),
  removeChapterFromVolume: post('volumes.php', 'remove_chapter')(record),
}
