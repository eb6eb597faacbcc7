import { computed, ref, shallowRef } from 'vue'
import type { ComicProject, ProjectCharacter } from '@/api/records/comics'
import { callComicAction } from '../calls/comic-action'
import { useOptionList } from './useOptionList'

const defaultStyle = 'korean_webtoon'

/** The comic of the chapter: its title, art style and characters, and whether it can still be edited. */
export function useProject(chapter: { chapter_id: number; source: string }) {
  const comic = shallowRef<ComicProject>()

  const projectId = computed(() => comic.value?.id)
  const chosenStyle = computed(() => comic.value?.style_key || defaultStyle)
  const isLocked = computed(
    () =>
      Number(comic.value?.is_locked) === 1 ||
      ['pending_audit', 'published'].includes(comic.value?.publish_status ?? ''),
  )

  async function loadProject() {
    const project = await callComicAction<ComicProject>('get_or_create_project', chapter)
    comic.value = project?.id ? project : undefined
  }

  /** Loads whether the comic is locked, since it may have been submitted or published meanwhile. */
  async function refreshLock() {
    const { is_locked, publish_status } = await callComicAction<ComicProject>(
      'get_or_create_project',
      chapter,
      {
        polled: true,
      },
    )
    setProjectFields({ is_locked, publish_status })
  }

  const characterList = useOptionList<ProjectCharacter>('list_project_characters', 'characters', () => ({
    project_id: projectId.value,
  }))

  const savingProject = ref(false)
  /** Saves the title, the art style or other settings of the comic. Rejects if the service refuses them. */
  async function saveProject(changes: Partial<ComicProject>) {
    savingProject.value = true
    try {
      await callComicAction('update_project_meta', { project_id: projectId.value, ...changes })
      setProjectFields(changes)
    } finally {
      savingProject.value = false
    }
  }
  /** Updates the comic on the screen with values that the service already has. */
  const setProjectFields = (changes: Partial<ComicProject>) =>
    void (comic.value = { ...comic.value!, ...changes })

  return {
    comic,
    projectId,
    projectCharacters: computed(() => characterList.value.value ?? []),
    areCharactersKnown: computed(() => characterList.value.value !== undefined),
    charactersFailed: characterList.failed,
    chosenStyle,
    isLocked,
    savingProject,
    loadProject,
    refreshLock,
    loadCharacters: characterList.load,
    saveProject,
    setProjectFields,
  }
}

export type Project = ReturnType<typeof useProject>
