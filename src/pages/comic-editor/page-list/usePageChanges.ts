import { ref, type Ref } from 'vue'
import type { ComicLayout, ComicPage } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { includesId, isSameId, listOrEmpty } from '@/api/replies'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reloadAfterChange } from '../calls/reload-after-change'
import type { Shots } from '../shots/useShots'
import type { Pages } from './usePages'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
  showEditorMessage: (text: string) => void
}

export function usePageChanges({ projectId, pages, shots, showEditorMessage }: Editor) {
  const { currentPage, reload, selectPage } = pages
  const addingPage = ref(false)
  const deletingPage = ref<Id>()
  const changingLayout = ref(false)

  const call = (action: string, fields: object) =>
    callComicAction(action, { project_id: projectId.value, ...fields }).catch(pages.rethrowAndReloadIfGone)
  const showFailure = (failure: unknown) => showEditorMessage((failure as Error).message)

  const changePages = (action: string, fields: object, isChangeSaved: () => boolean) =>
    reloadAfterChange(call(action, fields), reload, isChangeSaved)
  const findPage = (id: Id) => pages.list.value.find((page) => isSameId(page.id, id))

  /** Resolves with true if the page was created. */
  async function createPage() {
    if (!pages.list.value.length) {
      showEditorMessage('请先完成一键分镜并选择画风，再新建页面')
      return false
    }
    addingPage.value = true
    const existingIds = pages.list.value.map(({ id }) => id)
    try {
      const isNew = ({ id }: ComicPage) => !includesId(existingIds, id)
      await changePages('create_page', { page_label: '新页面' }, () => pages.list.value.some(isNew))
      showEditorMessage('页面已创建')
      return true
    } catch (failure) {
      showFailure(failure)
      return false
    } finally {
      addingPage.value = false
    }
  }

  async function createPageAndOpen() {
    if (await createPage()) await selectPage(pages.list.value.at(-1)!)
  }

  async function deletePage({ id }: ComicPage) {
    if (deletingPage.value || !(await showConfirm('确定删除该页面吗？'))) return
    deletingPage.value = id
    try {
      await changePages('delete_page', { page_id: id }, () => !findPage(id))
      showEditorMessage('页面已删除')
    } catch (failure) {
      showFailure(failure)
    } finally {
      deletingPage.value = undefined
    }
  }

  async function countShots({ id }: ComicPage) {
    if (isSameId(currentPage.value?.id, id) && !pages.isPageLoading.value && !pages.hasPageLoadFailed.value)
      return shots.currentShots.value.length
    return listOrEmpty((await call('list_shots', { page_id: id }))?.shots).length
  }

  async function switchPageLayout(page: ComicPage, { layout_code, shot_count }: ComicLayout) {
    changingLayout.value = true
    try {
      const shotCount = await countShots(page)
      if (Number(shot_count) < shotCount)
        return showEditorMessage(
          `新布局只有 ${shot_count} 格，少于当前 ${shotCount} 个镜头，请先删除多余镜头`,
        )
      const hasNewLayout = () => findPage(page.id)?.layout_code === layout_code
      await changePages('set_page_layout', { page_id: page.id, layout_code }, hasNewLayout)
      const shownPage = currentPage.value
      if (shownPage && isSameId(shownPage.id, page.id)) await selectPage(shownPage)
      showEditorMessage('页面布局已切换')
    } catch (failure) {
      showEditorMessage(`切换布局失败：${(failure as Error).message}`)
    } finally {
      changingLayout.value = false
    }
  }

  return {
    addingPage,
    deletingPage,
    changingLayout,
    createPage,
    createPageAndOpen,
    deletePage,
    switchPageLayout,
  }
}
