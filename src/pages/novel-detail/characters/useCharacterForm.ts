import { ref, type Ref } from 'vue'
import { api } from '@/api'
import type { NovelCharacter } from '@/api/records/character'
import type { Novel } from '@/api/records/novel'
import { accepted, replyText } from '@/api/replies'
import { isShortStory } from '@/shell/works'
import { showPageToast } from '@/shell/dialogs'
import { showActionConfirm } from '../page-dialogs'
import type { CastRole } from './useCharacters'

/** Fills in one character, and keeps it on the service. */
export function useCharacterForm(novelId: string, novel: Readonly<Ref<Novel | null>>, reload: () => unknown) {
  const editing = ref(false)
  const saving = ref(false)
  const edited = ref<{ role: CastRole; character: Partial<NovelCharacter> }>({
    role: 'supporting',
    character: {},
  })

  function edit(role: CastRole, character: Partial<NovelCharacter> = {}) {
    edited.value = { role, character }
    editing.value = true
  }

  /** The service invents a novel's characters along its outline: by hand they come after it. */
  function add(role: CastRole) {
    const isReady = novel.value?.outline?.trim() || (novel.value && isShortStory(novel.value))
    if (isReady) return edit(role)
    return showActionConfirm({ title: '提示', content: '请先完成大纲后再创建角色', onConfirm: () => {} })
  }

  async function save(form: Partial<NovelCharacter>) {
    if (!form.name?.trim()) return showPageToast('请输入角色名称', 'info')
    if (saving.value) return
    saving.value = true
    const { role, character } = edited.value
    const id = character.id ?? null
    const { name, gender, age, identity, personality, biography } = form
    const exit_chapter = character.exit_chapter || null
    const body = { novel_id: novelId, name, gender, age, identity, personality, biography, exit_chapter }
    const call =
      id === null
        ? api.createNovelCharacter({ ...body, type: role })
        : api.updateCharacter({ ...body, character_id: id })
    const reply = await call.catch(() => undefined)
    saving.value = false
    if (!accepted(reply))
      return showPageToast(reply ? replyText(reply, '操作失败') : '保存失败，请重试', 'error')
    editing.value = false
    showPageToast(id === null ? '创建成功' : '更新成功')
    await reload()
  }

  /** `done` closes the form: what was typed in it is not lost by that. */
  const removeLatestMemory = (done: () => void) =>
    showActionConfirm({
      title: '确认删除',
      content: '确定要删除该角色的最新记忆吗？',
      async onConfirm() {
        const { id } = edited.value.character
        const reply = await api.deleteLatestMemory({ character_id: id }).catch(() => undefined)
        if (accepted(reply)) done()
        showPageToast(
          accepted(reply) ? '删除成功' : reply ? replyText(reply, '删除失败') : '删除失败，请重试',
          'info',
        )
      },
    })

  return { editing, saving, edited, edit, add, save, removeLatestMemory }
}

export type CharacterForm = ReturnType<typeof useCharacterForm>
