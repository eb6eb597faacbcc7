import type { NovelCharacter } from '@/api/records/character'
import type { Id } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { deleteLatestMemory, removalQuestion, useCast } from '@/components/cast/useCast'
import { useCharacterForm } from '@/components/cast/useCharacterForm'
import { showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { useStoryWorkspace } from '../workspace'

const unstoredText =
  '该角色是从大纲自动生成的，尚未保存到数据库，无法删除。\n\n提示：如果想移除该角色，请在大纲中删除相应内容，或直接忽略即可。'

export function useStoryCast() {
  const { storyId, showStoryToast } = useStoryWorkspace()
  const { reload, deleteCharacter, ...castState } = useCast(storyId, {
    isUsableReply: (reply) => isSuccess(reply) && Boolean(reply?.data),
  })

  const showFailure = (text: string) => showStoryToast(text, 'error')

  async function loadStoryCharacters() {
    await reload()
    if (castState.failure.value && hasLoginToken()) showStoryToast('加载角色失败', 'error')
  }

  async function confirmDeleteCharacter({ id, name }: NovelCharacter) {
    const dialogOptions = { title: '确认删除', confirmText: '确认删除' }
    if (!(await showConfirm(removalQuestion(name, '\n'), dialogOptions))) return
    if ((id ?? null) === null) return showStoryToast(unstoredText, 'info')
    const refusalText = '删除失败，请重试'
    if (!(await deleteCharacter(id!, { refusalText, showMessage: () => showFailure(refusalText) }))) return
    showStoryToast('删除成功')
    await loadStoryCharacters()
  }

  async function confirmDeleteLatestMemory(character_id: Id, closeSheet: () => void) {
    const dialogOptions = { title: '确认删除', confirmText: '确定删除' }
    if (!(await showConfirm('确定要删除该角色的最新记忆吗？此操作不可恢复。', dialogOptions))) return
    if (!(await deleteLatestMemory(character_id, showFailure))) return
    closeSheet()
    showStoryToast('删除成功')
    await loadStoryCharacters()
  }

  return {
    ...castState,
    loadStoryCharacters,
    remove: confirmDeleteCharacter,
    confirmDeleteLatestMemory,
    form: useCharacterForm(storyId, {
      loadedCharacters: castState.loadedCharacters,
      reload: loadStoryCharacters,
    }),
  }
}

export type StoryCast = ReturnType<typeof useStoryCast>
