import { computed, reactive, shallowRef } from 'vue'
import { readListPage } from '@/composables/list-page'
import type { PageQuery } from '@/platform/address'
import { newRefreshSeed } from '@/view-modules/feed/refresh-history'
import { activityKinds } from '../../../routes'
import { writingV2Request } from '../../../request'
import { isSame, type Manuscript } from '../manuscript'
import { writingManuscriptHistory, writingManuscriptLead } from './seen'

/** Towards older manuscripts, or towards newer ones. */
export type Direction = 1 | -1

type Reel =
  /** Made by the service for its reader. */
  | 'recommended'
  /** Begins with one manuscript. */
  | 'opened'
  /** The reader's own manuscripts, around one of them. */
  | 'own'
  /** One manuscript, opened from a record of what its reader has done. */
  | 'single'

export function reelOf({ mine = '', record, post }: PageQuery): Reel {
  if (mine === 'posts') return 'own'
  if (activityKinds.includes(mine) || record) return 'single'
  return post ? 'opened' : 'recommended'
}

/** The cards of a reel, in both directions. */
export function useReelRows(query: PageQuery) {
  const reel = reelOf(query)
  const rows = shallowRef<Manuscript[]>([])
  const cursors = reactive({ [1]: '', [-1]: '' })
  const pending = shallowRef<Promise<number>>()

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

  async function ask(params: object) {
    const mine = reel === 'own' ? 'posts' : ''
    const page = readListPage<Manuscript>(
      await writingV2Request('list', { kind: 'manuscript', mine, ...params }),
    )
    return { ...page, previousCursor: String(page.data.previous_cursor || '') }
  }

  /** `opened` is the manuscript that its route names. The reel begins there. */
  async function loadFirst(opened: Promise<Manuscript> | undefined): Promise<number> {
    const [page, post] = await Promise.all([reel === 'single' ? undefined : ask(firstParams()[reel]), opened])
    const listed = page?.rows ?? []
    const place = post ? listed.findIndex((row) => isSame(row, post)) : 0
    if (reel === 'own' && (!post?.owner || place < 0)) throw new Error('没有找到这篇投稿')
    rows.value = post && place < 0 ? [post, ...listed] : listed
    cursors[1] = page?.nextCursor ?? ''
    cursors[-1] = reel === 'own' ? page!.previousCursor : ''
    if (reel === 'recommended') writingManuscriptLead(Number(listed[0]?.id))
    return Math.max(place, 0)
  }

  async function loadPage(direction: Direction): Promise<number> {
    const cursor = cursors[direction]
    const page = await ask({ [direction === 1 ? 'before' : 'after']: cursor })
    const next = direction === 1 ? page.nextCursor : page.previousCursor
    const known = new Set(rows.value.map(({ id }) => String(id)))
    const fresh = page.rows.filter(({ id }) => !known.has(String(id)) && known.add(String(id)))
    cursors[direction] = next === cursor ? '' : next
    if (fresh.length) rows.value = direction === 1 ? [...rows.value, ...fresh] : [...fresh, ...rows.value]
    return direction === 1 ? 0 : fresh.length
  }

  /** One page at a time. Resolves with how many cards have come before the first. */
  const loadReelPage = (direction: Direction) =>
    (pending.value ??= loadPage(direction).finally(() => (pending.value = undefined)))

  return {
    reel,
    rows,
    hasMore: (direction: Direction) => Boolean(cursors[direction]),
    paging: computed(() => Boolean(pending.value)),
    loadFirst,
    loadReelPage,
  }
}
