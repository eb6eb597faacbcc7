import { computed, type Ref } from 'vue'
import type { NovelCharacter } from '@/api/records/character'
import type { Novel } from '@/api/records/novel'
import { removalQuestion, useCast } from '@/components/cast/useCast'
import { showNotice } from '@/shell/dialogs'
import { showActionConfirm } from '../page-dialogs'
import { parseOutlineCharacters, withOutline } from './outline-characters'

/** Who is in the novel: whom the service knows, and on the page also those that only an old outline names. */
export function useCharacters(novelId: string, novel: Readonly<Ref<Novel | null>>) {
  const { cast: savedCast, reload, deleteCharacter, ...state } = useCast(novelId)

  const cast = computed(() => {
    const found = parseOutlineCharacters(novel.value?.outline ?? '')
    return {
      protagonist: withOutline(savedCast.value.protagonist, found.protagonists),
      supporting: withOutline(savedCast.value.supporting, found.supporting),
    }
  })

  const remove = ({ id, name }: NovelCharacter) =>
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

  return { ...state, savedCast, cast, reload, remove }
}
