import { ref } from 'vue'
import { api } from '@/api'
import type { NewCharacter, NovelCharacter } from '@/api/records/character'
import { isSuccess, isSameId } from '@/api/replies'
import { updateRow } from '@/composables/update-row'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { showNotice } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { castIn, everyoneIn, type CastRole } from './useCast'

interface CastAccess {
  loadedCharacters: () => NovelCharacter[] | null
  reload: () => unknown
}

/** Creates and edits the characters of a novel or story. `character-sheet.vue` shows the fields. */
export function useCharacterForm(workId: string, { loadedCharacters, reload }: CastAccess) {
  const isSheetOpen = ref(false)
  const editedMember = ref<{ role: CastRole; character: Partial<NovelCharacter> }>({
    role: 'supporting',
    character: {},
  })

  const create = createOnceSender<NewCharacter, NovelCharacter>({
    send: api.createNovelCharacter,
    existingRows: loadedCharacters,
    async loadRows() {
      const reply = await api.getCharacters(workId)
      return { ...reply, data: everyoneIn(castIn(reply.data)) }
    },
    isCreatedFrom: (character, { name }) => isSameTrimmed(character.name, name),
    confirmsCreation: isSuccess,
  })

  function openCharacterForm(role: CastRole, character: Partial<NovelCharacter> = {}) {
    editedMember.value = { role, character }
    isSheetOpen.value = true
  }

  async function saveCharacterForm({ exit_chapter, ...texts }: CharacterDraft) {
    if (!texts.name.trim()) return void showNotice('请输入角色名称', 'info')
    const { role, character } = editedMember.value
    const id = character.id ?? null
    const changes = { ...texts, exit_chapter: Number(exit_chapter) || null }
    const body = { novel_id: workId, ...changes }
    const call =
      id === null ? create({ ...body, type: role }) : api.updateCharacter({ ...body, character_id: id })
    const isSaved = await reportOutcome(call, {
      refusalText: '操作失败',
      noReplyText: '保存失败，请重试',
      showMessage: (text) => showNotice(text, 'error'),
    })
    if (!isSaved) return
    const stored = loadedCharacters()?.find((other) => isSameId(other.id, id))
    if (id !== null) updateRow(stored, changes)
    showNotice(id === null ? '创建成功' : '更新成功')
    void reload()
    return true
  }

  return { workId, isSheetOpen, editedMember, openCharacterForm, saveCharacterForm }
}

export type CharacterForm = ReturnType<typeof useCharacterForm>

export const draftOf = (character: Partial<NovelCharacter>) => {
  const { name, gender, age, identity, personality, biography, exit_chapter } = character
  return {
    name: name ?? '',
    gender: gender ?? '',
    age: age ?? '',
    identity: identity ?? '',
    personality: personality ?? '',
    biography: biography ?? '',
    exit_chapter: exit_chapter || ('' as const),
  }
}
export type CharacterDraft = ReturnType<typeof draftOf>
