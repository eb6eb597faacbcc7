import { ok, required, type Call, type Endpoint, type Store } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { chapterOf, novelOf, volumeOf } from '../owned.ts'

const chaptersIn = (store: Store, volumeId: number) =>
  rowsOf(store.chapters).filter((chapter) => chapter.volume_id === volumeId)

export const volumes: Endpoint = {
  list: (call) => {
    const novel = novelOf(call, call.query.novel_id)
    const own = rowsOf(call.store.volumes).filter((volume) => volume.novel_id === novel.id)
    return ok(own.map((volume) => ({ ...volume, chapter_count: chaptersIn(call.store, volume.id).length })))
  },

  chapters: (call) => {
    const chapters = chaptersIn(call.store, volumeOf(call, call.query.volume_id).id)
    return ok(chapters.map((chapter) => ({ ...chapter, content: undefined })))
  },

  add: (call) => {
    const novel_id = novelOf(call, call.body.novel_id).id
    const volume_name = required(call.body.volume_name, '请输入分卷名称')
    return ok({ id: addRow(call.store.volumes, { novel_id, volume_name }).id }, '添加成功')
  },

  update: (call) => {
    volumeOf(call, call.body.volume_id).volume_name = required(call.body.volume_name, '请输入分卷名称')
    return ok(undefined, '保存成功')
  },

  delete: (call) => {
    const { id } = volumeOf(call, call.body.volume_id)
    for (const chapter of chaptersIn(call.store, id)) chapter.volume_id = 0
    delete call.store.volumes[id]
    return ok(undefined, '删除成功')
  },

  add_chapter: (call) => moveChapter(call, volumeOf(call, call.body.volume_id).id),
  remove_chapter: (call) => moveChapter(call, 0),
}

function moveChapter(call: Call, volumeId: number) {
  chapterOf(call, call.body.chapter_id).volume_id = volumeId
  return ok()
}
