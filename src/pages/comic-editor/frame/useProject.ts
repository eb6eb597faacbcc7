import { computed, ref, shallowRef } from 'vue'
import type { ComicProject, ComicStyle, ProjectCharacter } from '@/api/records/comics'
import { listIn } from '@/api/replies'
import { callComicAction } from '../calls/comic-action'

const usualStyle = 'korean_webtoon'

export const styleKey = (style: ComicStyle | undefined) => style?.style_key || style?.key || ''

/** The comic of the chapter that the page was opened for, and what holds for all of its pages. */
export function useProject(chapter: { chapter_id: number; source: string }) {
  const project = shallowRef<ComicProject>()
  const characters = shallowRef<ProjectCharacter[]>([])

  const projectId = computed(() => project.value?.id)
  const chosenStyle = computed(() => project.value?.style_key || usualStyle)
  const isLocked = computed(
    () =>
      Number(project.value?.is_locked) === 1 ||
      ['pending_audit', 'published'].includes(project.value?.publish_status ?? ''),
  )

  async function loadProject() {
    const found = await callComicAction<ComicProject>('get_or_create_project', chapter)
    project.value = found?.id ? found : undefined
  }

  async function loadCharacters() {
    const project_id = projectId.value
    const reply = await callComicAction('list_project_characters', { project_id }).catch(() => undefined)
    characters.value = listIn<ProjectCharacter>(reply?.characters)
  }

  const saving = ref(false)
  /** Rejects when the service does not take it. */
  async function saveProject(changes: Partial<ComicProject>) {
    saving.value = true
    try {
      await callComicAction('update_project_meta', { project_id: projectId.value, ...changes })
      changeProject(changes)
    } finally {
      saving.value = false
    }
  }
  /** For what another reply has told of it. */
  const changeProject = (changes: Partial<ComicProject>) =>
    void (project.value = { ...project.value!, ...changes })

  return {
    project,
    projectId,
    characters,
    chosenStyle,
    isLocked,
    saving,
    loadProject,
    loadCharacters,
    saveProject,
    changeProject,
  }
}

export type Project = ReturnType<typeof useProject>
