import { ref, shallowRef, triggerRef, type Ref, type ShallowRef } from 'vue'
import { api } from '@/api'
import { threeTries } from '@/api/auto-retry'
import type { NovelChapter, NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted } from '@/api/replies'

export const isLoose = ({ volume_id }: NovelChapter) => !volume_id || volume_id === '0'

/** The volumes, the newest first, and which chapter stands in which. */
export function useVolumes(novelId: Ref<string>, chapters: ShallowRef<NovelChapter[]>) {
  const volumes = ref<NovelVolume[]>([])
  const volumeChapters = shallowRef(new Map<Id, NovelChapter[]>())
  const expandedVolumeId = ref<Id | null>(null)
  let moves = 0

  const inNovelsList = (volume: Id) =>
    chapters.value.filter(({ volume_id }) => String(volume_id) === String(volume))

  /** Done with the volumes themselves: the novel's own list tells what is in them until theirs have come. */
  async function loadVolumes(isWanted = () => true) {
    const reply = await threeTries(() => api.getVolumes({ novel_id: novelId.value })).catch(() => null)
    if (!isWanted() || !accepted(reply)) return
    volumes.value = [...(reply?.data ?? [])].reverse()
    if (!volumes.value.some(({ id }) => id === expandedVolumeId.value))
      expandedVolumeId.value = volumes.value[0]?.id ?? null
    for (const { id } of volumes.value) if (!volumeChapters.value.has(id)) showInVolume(id, inNovelsList(id))
    void loadEach(isWanted)
  }

  async function loadEach(isWanted: () => boolean) {
    for (const { id } of volumes.value) {
      if (!isWanted()) return
      await loadVolumeChapters(id)
    }
  }

  async function loadVolumeChapters(volume: Id): Promise<void> {
    const movesBefore = moves
    const reply = await api.getVolumeChapters({ volume_id: volume }).catch(() => null)
    // What was asked for before a chapter moved would move it back.
    if (moves !== movesBefore) return loadVolumeChapters(volume)
    // A volume is not empty because a request has failed.
    const list: NovelChapter[] = accepted(reply) ? (reply?.data ?? []) : inNovelsList(volume)
    const inside = new Set(list.map(({ id }) => String(id)))
    for (const chapter of chapters.value) if (inside.has(String(chapter.id))) chapter.volume_id = volume
    showInVolume(volume, list)
  }

  function showInVolume(volume: Id, list: NovelChapter[]) {
    volumeChapters.value.set(volume, list)
    triggerRef(volumeChapters)
    triggerRef(chapters)
  }

  function toggleVolume(volume: Id) {
    expandedVolumeId.value = expandedVolumeId.value === volume ? null : volume
    if (expandedVolumeId.value !== null) void loadVolumeChapters(volume)
  }

  /** Puts one chapter into a volume or takes it out, as the service has just done. */
  function moveChapter(moved: NovelChapter, volume: NovelVolume, isInside: boolean) {
    moves++
    const isOther = ({ id }: NovelChapter) => String(id) !== String(moved.id)
    const list = (volumeChapters.value.get(volume.id) ?? []).filter(isOther)
    if (isInside) list.push(moved)
    for (const chapter of chapters.value)
      if (!isOther(chapter)) chapter.volume_id = isInside ? volume.id : null
    volume.chapter_count = list.length
    showInVolume(volume.id, list)
  }

  /** Removes a volume, as the service has just done; its chapters stay. */
  function dropVolume({ id: volume }: NovelVolume) {
    moves++
    volumes.value = volumes.value.filter(({ id }) => id !== volume)
    for (const chapter of chapters.value)
      if (String(chapter.volume_id) === String(volume)) chapter.volume_id = null
    showInVolume(volume, [])
  }

  return {
    volumes,
    volumeChapters,
    expandedVolumeId,
    loadVolumes,
    loadVolumeChapters,
    toggleVolume,
    moveChapter,
    dropVolume,
  }
}
