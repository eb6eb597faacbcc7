import { address, by, get, post, record } from '../call-builders'
import type { Id } from '../records/reply'
import { serviceClient } from '../service-client'

interface LibraryItem {
  type: 'scenario' | 'style' | 'vocab' | 'meme'
  [field: string]: unknown
}

interface LibrarySearch {
  keyword?: string
  page?: number
  page_size?: number
}

export const libraryCalls = {
  getPrivateLibrary: get('private_library.php', 'list')(),
  addLibraryItem: (item: LibraryItem) => post('private_library.php', `add_${item.type}`)(record)(item),
  updateLibraryItem: (item: LibraryItem) => post('private_library.php', `update_${item.type}`)(record)(item),
  deleteLibraryItem: (type: LibraryItem['type'], id: Id) =>
    post('private_library.php', `delete_${type}`)(record)({ id }),
  getPrivateLibraryPresets: get('private_library.php', 'presets')(),
  createPrivateLibraryPreset: post('private_library.php', 'create_preset')(record),
  updatePrivateLibraryPreset: post('private_library.php', 'update_preset')(record),
  deletePrivateLibraryPreset: post('private_library.php', 'delete_preset')(record),
  getPublicLibraries: (filter: object = {}) => get('public_library.php', 'get_list')(record)(filter),
  searchPublicLibraries: ({ keyword = '', page = 1, page_size = 20 }: LibrarySearch) =>
    serviceClient.get(address('public_library.php', 'get_list', { keyword, page, page_size })),
  getPublicLibraryDetail: get('public_library.php', 'get_detail')(by('id')),
  getMyPublicLibraries: get('public_library.php', 'get_my_list')(),
  joinPublicLibrary: post('public_library.php', 'join')(by('library_id')),
  leavePublicLibrary: post('public_library.php', 'leave')(by('library_id')),
  ratePublicLibrary: post('public_library.php', 'rate')(record),
  usePublicLibrary: post('public_library.php', 'use')(by('id')),
  searchLibraries: (keyword: string, page = 1, pageSize = 20) =>
    serviceClient.get(address('search.php', '', { type: 'library', keyword, page, pageSize })),
}
