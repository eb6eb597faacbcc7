import type {
  LibraryEntry,
  LibraryKind,
  LibraryPresetConfig,
  LibrarySelection,
  PublicLibrary,
} from '@/api/records/library'
import type { Id } from '@/api/records/reply'
import { includesId, isSameId, listOrEmpty } from '@/api/replies'

/**
 * The tabs in the order in which they are shown. Public libraries have another name for each `kind`: the `category`.
 */
export const libraryTabs = [
  { kind: 'scenarios', label: '桥段配置', category: 'bridge', emptyText: '暂无桥段配置' },
  { kind: 'styles', label: '写作风格', category: 'style', emptyText: '暂无写作风格' },
  { kind: 'vocabs', label: '特色词汇', category: 'vocabulary', emptyText: '暂无特色词汇' },
  { kind: 'memes', label: '热梗奇思', category: 'meme', emptyText: '暂无热梗奇思' },
] as const satisfies { kind: LibraryKind; label: string; category: string; emptyText: string }[]

export type PickedEntryIds = Record<LibraryKind, Id[]>

export const buildByKind = <T>(make: (kind: LibraryKind) => T) =>
  Object.fromEntries(libraryTabs.map(({ kind }) => [kind, make(kind)])) as Record<LibraryKind, T>

export const kindOf = (category: string): LibraryKind | undefined =>
  libraryTabs.find((tab) => tab.category === category)?.kind

const publicId = (id: Id) => `public_${id}`
const holdsWords = (category: string) => category === 'vocabulary' || category === 'meme'

/**
 * Converts a public library that the user has joined into an entry, so that it can be listed with the private
 * entries.
 */
export function publicEntry(library: PublicLibrary, id: Id): LibraryEntry {
  return {
    ...library,
    id: publicId(id),
    is_public_library: true,
    public_library_id: id,
    content: holdsWords(library.category) ? [library.name] : library.description || '来自公有库',
    description: library.description ?? '',
    price: library.price ?? 0,
  }
}

/**
 * Returns the list for each tab. It begins with the public libraries that the user has joined, such as shared writing
 * styles. The user's own entries follow.
 */
export function buildEntries(
  privateEntries: Partial<Record<LibraryKind, LibraryEntry[]>>,
  joinedLibraries: PublicLibrary[],
): LibrarySelection {
  const libraries = new Map(
    joinedLibraries.map((library) => [String(library.library_id ?? library.id), library]),
  )
  return buildByKind((kind) => [
    ...[...libraries.values()]
      .filter((library) => kindOf(library.category) === kind)
      .map((library) => publicEntry(library, (library.library_id ?? library.id)!)),
    ...(privateEntries[kind] ?? []),
  ])
}

/**
 * Selects the entries of a preset, which is a selection that the user has stored. Returns the part of the preset that
 * is not in the lists: these entries were deleted, or their list could not be loaded.
 */
export function pickPresetEntries(
  pickedIds: PickedEntryIds,
  config: LibraryPresetConfig,
  entries: LibrarySelection,
): LibraryPresetConfig {
  const pick = (kind: LibraryKind, id?: Id) => {
    const entry = entries[kind].find((other) => isSameId(other.id, id))
    if (entry && !includesId(pickedIds[kind], entry.id)) pickedIds[kind].push(entry.id)
    return Boolean(entry)
  }
  return {
    public_libraries: listOrEmpty(config.public_libraries).filter(
      (library) => !libraryTabs.some(({ kind }) => pick(kind, publicId(library))),
    ),
    private_libraries: buildByKind((kind) =>
      listOrEmpty(config.private_libraries?.[kind]).filter(({ id }) => !pick(kind, id)),
    ),
  }
}

export const hasEntries = ({ public_libraries, private_libraries }: LibraryPresetConfig) =>
  [public_libraries, ...Object.values(private_libraries ?? {})].some((list) => listOrEmpty(list).length)

export const selectionOf = (pickedIds: PickedEntryIds, entries: LibrarySelection): LibrarySelection =>
  buildByKind((kind) => entries[kind].filter((entry) => includesId(pickedIds[kind], entry.id)))

/**
 * Returns the ids of the public libraries in the selection. The service expects them in a field of their own, such as
 * `public_library_ids`.
 */
export const publicIdsOf = (selection: LibrarySelection): Id[] =>
  libraryTabs
    .flatMap(({ kind }) => selection[kind])
    .flatMap((entry) => (entry.is_public_library && entry.public_library_id ? [entry.public_library_id] : []))

export const priceText = (price: unknown) => (Number(price) > 0 ? `${price}字/次` : '免费')
