import { computed } from 'vue'
import { useWorkspace } from '../workspace'
import { toggleId, type ChapterPlan } from './plan'

/** The characters that can appear in the next chapter, and the ids of those that are chosen for it. */
export function useChapterCast(plan: ChapterPlan) {
  const { savedCast } = useWorkspace().characters
  const wizardCharacters = computed(() => [...savedCast.value.protagonist, ...savedCast.value.supporting])
  const requiredCharacters = computed(() =>
    wizardCharacters.value.filter(({ is_required_next_chapter }) => Number(is_required_next_chapter) === 1),
  )
  const optionalCharacters = computed(() =>
    wizardCharacters.value.filter((character) => !requiredCharacters.value.includes(character)),
  )
  const requiredIds = computed(() => requiredCharacters.value.map(({ id }) => String(id)))
  const selectedCharacterIds = computed(() => {
    const newRequiredIds = requiredIds.value.filter((id) => !plan.knownRequiredIds.includes(id))
    return [...new Set([...(plan.characterIds ?? []), ...newRequiredIds])]
  })
  function toggleCharacter(id: string) {
    plan.characterIds = toggleId(selectedCharacterIds.value, id)
    plan.knownRequiredIds = requiredIds.value
  }
  return { wizardCharacters, requiredCharacters, optionalCharacters, selectedCharacterIds, toggleCharacter }
}
