import { computed, ref, shallowRef } from 'vue'
import type { ComicProject, ProjectCharacter } from '@/api/records/comics'
import { callComicAction } from '../calls/comic-action'
import { useOptions } from './useOptions'

const usualStyle = 'korean_webtoon'

/** The comic of the chapter that the page was opened for, and what holds for all of its pages. */
export function useProject(chapter: { chapter_id: number; source: string }) {
  const record = shallowRef<ComicProject>()

  const projectId = computed(() => record.value?.id)
  const chosenStyle = computed(() => record.value?.style_key || usualStyle)
  const isLocked = computed(
    () =>
      Number(record.value?.is_locked) === 1 ||
      ['pending_audit', 'published'].includes(record.value?.publish_status ?? ''),
  )

  async function loadProject() {
    const found = await callComicAction<ComicProject>('get_or_create_project', chapter)
    record.value = found?.id ? found : undefined
  }

  /** Whether it may still be changed, as the service knows by now. */
  async function refreshState() {
    const { is_locked, publish_status } = await callComicAction<ComicProject>(
      'get_or_create_project',
      chapter,
      {
        polled: true,
      },
    )
    setProjectFields({ is_locked, publish_status })
  }

  const cast = useOptions<ProjectCharacter>('list_project_characters', 'characters', () => ({
    project_id: projectId.value,
  }))

  const saving = ref(false)
  /** Rejects when the service does not take it. */
  async function saveProject(changes: Partial<ComicProject>) {
    saving.value = true
    try {
      await callComicAction('update_project_meta', { project_id: projectId.value, ...changes })
      setProjectFields(changes)
    } finally {
      saving.value = false
    }
  }
  /** For what another reply has told of it. */
  const setProjectFields = (changes: Partial<ComicProject>) =>
    void (record.value = { ...record.value!, ...changes })

  return {
    record,
    projectId,
    characters: computed(() => cast.value.value ?? []),
    areCharactersKnown: computed(() => cast.value.value !== undefined),
    charactersFailed: cast.failed,
    chosenStyle,
    isLocked,
    saving,
    loadProject,
    refreshState,
    loadCharacters: cast.load,
    saveProject,
    setProjectFields,
  }
}

export type Project = ReturnType<typeof useProject>
