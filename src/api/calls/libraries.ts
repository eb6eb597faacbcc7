import { address, idAs, get, post, anyFields, fieldsOf } from '../call-builders'
import type {
  LibraryDetail,
  LibraryKind,
  LibraryPreset,
  PrivateLibraryItem,
  PublicLibrary,
} from '../records/library'
import type { Id, ListPage, PageSizeQuery } from '../records/reply'
import { serviceClient } from '../service-client'

interface LibraryItem extends Pick<PrivateLibraryItem, 'name' | 'content'> {
  type: 'scenario' | 'style' | 'vocab' | 'meme'
}

interface LibraryQuery extends Partial<PageSizeQuery> {
  keyword?: string
  category?: string
  sort?: string
}

interface Rating {
  library_id: Id
  /** The number of stars, from 1 to 5. */
  rating: number
  comment: string
}

type NewPreset = Omit<LibraryPreset, 'id'>
/** The service sends either a plain list or a record that contains the list. The type allows both. */
type Presets = LibraryPreset[] & ListPage<LibraryPreset>

export const libraryCalls = {
  getPrivateLibrary: get<Record<LibraryKind, PrivateLibraryItem[]>>('private_library.php', 'list')(),
  addLibraryItem: (item: LibraryItem) => post('private_library.php', `add_${item.type}`)(anyFields)(item),
  updateLibraryItem: (item: LibraryItem & { id: Id }) =>
    post('private_library.php', `update_${item.type}`)(anyFields)(item),
  deleteLibraryItem: (type: LibraryItem['type'], id: Id) =>
    post('private_library.php', `delete_${type}`)(anyFields)({ id }),
  getPrivateLibraryPresets: get<Presets>('private_library.php', 'presets')(),
  createPrivateLibraryPreset: post('private_library.php', 'create_preset')(fieldsOf<NewPreset>()),
  updatePrivateLibraryPreset: post('private_library.php', 'update_preset')(fieldsOf<LibraryPreset>()),
  deletePrivateLibraryPreset: post('private_library.php', 'delete_preset')(fieldsOf<{ id: Id }>()),
  getPublicLibraries: get<ListPage<PublicLibrary>>(
    'public_library.php',
    'get_list',
  )(fieldsOf<LibraryQuery>()),
  searchPublicLibraries: ({ keyword = '', page = 1, page_size = 20 }: LibraryQuery) =>
    serviceClient.get<ListPage<PublicLibrary>>(
      address('public_library.php', 'get_list', { keyword, page, page_size }),
    ),
  getPublicLibraryDetail: get<LibraryDetail>('public_library.php', 'get_detail')(idAs('id')),
  getMyPublicLibraries: get<ListPage<PublicLibrary>>('public_library.php', 'get_my_list')(),
  joinPublicLibrary: post('public_library.php', 'join')(idAs('library_id')),
  leavePublicLibrary: post('public_library.php', 'leave')(idAs('library_id')),
  ratePublicLibrary: post('public_library.php', 'rate')(fieldsOf<Rating>()),
  usePublicLibrary: post('public_library.php', 'use')(idAs('id')),
  searchLibraries: (keyword: string, page = 1, pageSize = 20) =>
    serviceClient.get<ListPage<PublicLibrary>>(
      address('search.php', '', { type: 'library', keyword, page, pageSize }),
    ),
}
