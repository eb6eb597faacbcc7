import { computed, reactive, shallowRef } from 'vue'
import { readListPage } from '@/composables/list-page'
import type { PageQuery } from '@/platform/address'
import { newRefreshSeed } from '@/view-modules/feed/refresh-history'
import { activityKinds } from '../../../routes'
import { writingV2Request } from '../../../request'
import { isSamePost, type Manuscript } from '../manuscript'
import { writingManuscriptLead, writingManuscriptHistory, storeLeadId } from './seen'

/** 1 moves to the next manuscripts in the list, -1 to the previous ones. */
export type Direction = 1 | -1

type ReelKind =
  /** Manuscripts that the service has chosen for this reader. */
  | 'recommended'
  /** All manuscripts. The page's address names the one to show first. */
  | 'opened'
  /** The user's own manuscripts. The page's address names the one to show first. */
  | 'own'
  /** A single manuscript, opened from the list of the user's votes, comments or favourites. */
  | 'single'

export function reelKindOf({ mine = '', record, post }: PageQuery): ReelKind {
  if (mine === 'posts') return 'own'
  if (activityKinds.includes(mine) || record) return 'single'
  return post ? 'opened' : 'recommended'
}

/** The list of manuscripts through which the reader swipes. Further pages can be loaded at both ends. */
export function useReelRows(query: PageQuery) {
  const reelKind = reelKindOf(query)
  const rows = shallowRef<Manuscript[]>([])
  const cursors = reactive({ [1]: '', [-1]: '' })
  const pendingPage = shallowRef<Promise<number>>()

  const firstParams = () => ({
    recommended: {
      refresh: newRefreshSeed(),
      seen: writingManuscriptHistory(),
      previous_lead: writingManuscriptLead(),
    },
    opened: {},
    own: { anchor: query.post },
    single: {},
  })

  async function requestPage(params: object) {
    const mine = reelKind === 'own' ? 'posts' : ''
    const page = readListPage<Manuscript>(
      await writingV2Request('list', { kind: 'manuscript', mine, ...params }),
    )
    return { ...page, previousCursor: String(page.data.previous_cursor || '') }
  }

  /**
   * Loads the first page of the list and returns the index of the card to show first. `postRequest` loads the
   * manuscript that the page's address names. It is undefined if the address names none.
   */
  async function loadFirst(postRequest: Promise<Manuscript> | undefined): Promise<number> {
    const [page, post] = await Promise.all([
      reelKind === 'single' ? undefined : requestPage(firstParams()[reelKind]),
      postRequest,
    ])
    const listedRows = page?.rows ?? []
    const postIndex = post ? listedRows.findIndex((row) => isSamePost(row, post)) : 0
    if (reelKind === 'own' && (!post?.owner || postIndex < 0)) throw new Error('没有找到这篇投稿')
    rows.value = post && postIndex < 0 ? [post, ...listedRows] : listedRows
    cursors[1] = page?.nextCursor ?? ''
    cursors[-1] = reelKind === 'own' ? page!.previousCursor : ''
    if (reelKind === 'recommended') storeLeadId(Number(listedRows[0]?.id))
    return Math.max(postIndex, 0)
  }

  async function loadPage(direction: Direction): Promise<number> {
    const cursor = cursors[direction]
    const page = await requestPage({ [direction === 1 ? 'before' : 'after']: cursor })
    const nextCursor = direction === 1 ? page.nextCursor : page.previousCursor
    const existingIds = new Set(rows.value.map(({ id }) => String(id)))
    const newRows = page.rows.filter(({ id }) => !existingIds.has(String(id)) && existingIds.add(String(id)))
    cursors[direction] = nextCursor === cursor ? '' : nextCursor
    if (newRows.length)
      rows.value = direction === 1 ? [...rows.value, ...newRows] : [...newRows, ...rows.value]
    return direction === 1 ? 0 : newRows.length
  }

  /**
   * Loads more manuscripts and adds them before the first card or after the last one. If some are being loaded
   * already, the call only waits for these. Resolves with the number of cards that were added before the first one.
   */
  const loadReelPage = (direction: Direction) =>
    (pendingPage.value ??= loadPage(direction).finally(() => (pendingPage.value = undefined)))

  return {
    reelKind,
    rows,
    hasMore: (direction: Direction) => Boolean(cursors[direction]),
    isLoadingPage: computed(() => Boolean(pendingPage.value)),
    loadFirst,
    loadReelPage,
  }
}
