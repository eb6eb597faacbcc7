import type { LibraryPresetConfig, LibrarySelection } from '@/api/records/library'
import { listOrEmpty, recordOrEmpty } from '@/api/replies'
import { buildByKind, publicIdsOf } from '@/components/libraries/library-entries'

export const emptyConfig = (): LibraryPresetConfig => ({
  public_libraries: [],
  private_libraries: buildByKind(() => []),
})

/**
 * Whether two presets (saved selections of library entries) select the same entries. Only the ids are compared. They
 * are compared as text, because the service may return them as numbers or as text.
 */
export const isSameConfig = (one: LibraryPresetConfig | undefined, other: LibraryPresetConfig | undefined) =>
  configKey(one) === configKey(other)
function configKey(config?: LibraryPresetConfig) {
  const { public_libraries, private_libraries } = recordOrEmpty(config)
  const privateEntries = recordOrEmpty(private_libraries)
  const chosen = buildByKind((kind) => listOrEmpty(privateEntries[kind]).map(({ id }) => String(id)))
  return JSON.stringify([listOrEmpty(public_libraries).map(String), chosen])
}

/** Converts the library entries that the user has selected into the form in which a preset stores them. */
export const configOf = (selection: LibrarySelection): LibraryPresetConfig => ({
  public_libraries: [...new Set(publicIdsOf(selection))],
  private_libraries: buildByKind((kind) =>
    selection[kind]
      .filter((entry) => !entry.is_public_library && entry.id)
      .map(({ id, name }) => ({ id, name, is_public: false })),
  ),
})
