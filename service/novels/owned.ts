import { Refusal, type Call } from '../core/call.ts'

/** Returns a work of the signed-in user. For works of other users the reply is the same as for deleted ones. */
export function novelOf({ store, user }: Call, id: unknown) {
  const novel = store.novels[String(id)]
  if (novel?.user_id !== user.id) throw new Refusal('作品不存在或已被删除', 404)
  return novel
}

export function chapterOf(call: Call, id: unknown) {
  const chapter = call.store.chapters[String(id)]
  if (!chapter) throw new Refusal('章节不存在或已被删除', 404)
  novelOf(call, chapter.novel_id)
  return chapter
}

export function volumeOf(call: Call, id: unknown) {
  const volume = call.store.volumes[String(id)]
  if (!volume) throw new Refusal('分卷不存在或已被删除', 404)
  novelOf(call, volume.novel_id)
  return volume
}
