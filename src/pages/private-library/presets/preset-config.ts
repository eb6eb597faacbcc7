import type { LibraryPresetConfig, LibrarySelection } from '@/api/records/library'
import { everyKind, publicIdsOf } from '@/components/libraries/library-entries'

export const emptyConfig = (): LibraryPresetConfig => ({
  public_libraries: [],
  private_libraries: everyKind(() => []),
})

export const isConfigured = ({ public_libraries, private_libraries }: LibraryPresetConfig) =>
  [public_libraries, ...Object.values(private_libraries ?? {})].some((list) => list?.length)

/** A choice of the picker as a preset keeps it. */
export const configOf = (selection: LibrarySelection): LibraryPresetConfig => ({
  public_libraries: [...new Set(publicIdsOf(selection))],
  private_libraries: everyKind((kind) =>
    selection[kind]
      .filter((entry) => !entry.is_public_library && entry.id)
      .map(({ id, name }) => ({ id, name, is_public: false })),
  ),
})
