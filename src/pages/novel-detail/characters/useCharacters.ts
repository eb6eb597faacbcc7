import { computed, type Ref } from 'vue'
import type { NovelCharacter } from '@/api/records/character'
import type { Novel } from '@/api/records/novel'
import { removalQuestion, useCast } from '@/components/cast/useCast'
import { showNotice } from '@/shell/dialogs'
import { showActionConfirm } from '../page-dialogs'
import { parseOutlineCharacters, addMissingCharacters } from './outline-characters'

/**
 * The characters of a novel. `savedCast` are those that the service has stored; `cast` also has those that only an
 * old outline mentions.
 */
export function useCharacters(novelId: string, novel: Readonly<Ref<Novel | null>>) {
  const { cast: savedCast, reload, deleteCharacter, ...state } = useCast(novelId)

  const cast = computed(() => {
    const fromOutline = parseOutlineCharacters(novel.value?.outline ?? '')
    return {
      protagonist: addMissingCharacters(savedCast.value.protagonist, fromOutline.protagonists),
      supporting: addMissingCharacters(savedCast.value.supporting, fromOutline.supporting),
    }
  })

  const confirmDeleteCharacter = ({ id, name }: NovelCharacter) =>
    showActionConfirm({
      title: '确认删除',
      content: removalQuestion(name),
      async onConfirm() {
        if (id === null) return showNotice('该角色是从大纲自动生成的，尚未保存到数据库，无法删除。', 'info')
        const isGone = await deleteCharacter(id, {
          refusalText: '删除失败',
          noReplyText: '删除失败，请重试',
          showMessage: (text) => showNotice(text, 'error'),
        })
        if (!isGone) return
        showNotice('删除成功')
        await reload()
      },
    })

  return { ...state, savedCast, cast, reload, remove: confirmDeleteCharacter }
}
