import { get, post, noLoadingIndicator, anyFields, fieldsOf } from '../call-builders'
import type {
  ChatListEntry,
  CreationTab,
  CreationTabKey,
  BrowseHistoryItem,
} from '../records/creation-center'
import type { OcCharacter } from '../records/oc-character'
import type { Id, ListPage, PageSizeQuery } from '../records/reply'
import type { World, WorldStory } from '../records/world'

interface ItemOrder {
  item_type: CreationTabKey
  orders: { item_id: Id; sort_order: number }[]
}

interface Visit {
  target_type: 'character' | 'world' | 'story'
  target_id: Id
}

/** One page of a list of characters, worlds or stories in the co-creation hub. The cards of favourites get a mark. */
type WorkPage<Work> = ListPage<Work & { is_favorite?: boolean | number | string }>

const pagedGet = <Page>(action: string) => get<Page>('creation_center.php', action)(fieldsOf<PageSizeQuery>())

export const creationCenterCalls = {
  getCreationTabs: get<{ tabs?: CreationTab[] }>('creation_center.php', 'get_tabs')(),
  saveCreationTabs: post('creation_center.php', 'save_tabs')(fieldsOf<{ tabs: CreationTab[] }>()),
  getCreationItemOrder: get('creation_center.php', 'get_item_order')(anyFields),
  saveCreationItemOrder: post('creation_center.php', 'save_item_order')(fieldsOf<ItemOrder>()),
  getCreationCharacters: pagedGet<WorkPage<OcCharacter>>('get_creation_characters'),
  getCreationWorlds: pagedGet<WorkPage<World>>('get_creation_worlds'),
  getCreationStories: pagedGet<WorkPage<WorldStory>>('get_creation_stories'),
  getCreationHistory: pagedGet<ListPage<BrowseHistoryItem>>('get_history'),
  getCreationChats: pagedGet<ListPage<ChatListEntry>>('get_chats'),
  pinCreationChat: post('creation_center.php', 'pin_chat')(fieldsOf<{ session_id: Id; is_pinned: 0 | 1 }>()),
  deleteCreationChat: post('creation_center.php', 'delete_chat')(fieldsOf<{ session_id: Id }>()),
  recordHistory: post('creation_center.php', 'record_history', noLoadingIndicator)(fieldsOf<Visit>()),
}
