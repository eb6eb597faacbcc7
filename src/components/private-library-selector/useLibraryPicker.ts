import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type {
  LibraryEntry,
  LibraryKind,
  LibraryPreset,
  LibraryPresetConfig,
  LibrarySelection,
} from '@/api/records/library'
import type { ApiError, ApiReply } from '@/api/records/reply'
import {
  isSuccess,
  includesId,
  isSameId,
  listOrEmpty,
  rowsOrEmpty,
  recordOrEmpty,
  replyText,
} from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import {
  pickPresetEntries,
  buildEntries,
  buildByKind,
  hasEntries,
  libraryTabs,
  selectionOf,
  type PickedEntryIds,
} from '../libraries/library-entries'

type ResolveChoice = (selection: LibrarySelection | null) => void

/**
 * State of the sheet in which the user selects material for AI, such as writing styles and plot ideas. `open`
 * resolves with the selection. Replies that arrive after the sheet was closed are ignored, even if it is open again.
 */
export function useLibraryPicker() {
  const visible = ref(false)
  const loading = ref(false)
  /** Why some of the entries could not be loaded. */
  const failure = ref('')
  const activeKind = ref<LibraryKind>('scenarios')
  const entries = reactive<LibrarySelection>(buildByKind(() => []))
  const pickedIds = reactive<PickedEntryIds>(buildByKind(() => []))
  const selection = computed(() => selectionOf(pickedIds, entries))
  const presets = ref<LibraryPreset[]>([])
  const ifNewest = useNewestRequest()
  let resolveChoice: ResolveChoice | undefined
  /**
   * The lists that are still loading or could not be loaded. `own` stands for the user's own entries, `joined` for
   * public libraries (such as shared writing styles) that the user has added to their material.
   */
  let missingLists = { own: true, joined: true }
  /**
   * The part of a preset (a selection that the user has stored) that cannot be selected yet, because its entries are
   * still loading or could not be loaded.
   */
  let pendingPreset: LibraryPresetConfig | undefined

  const clearPickedIds = () =>
    Object.assign(
      pickedIds,
      buildByKind(() => []),
    )

  function pickFromConfig(config: LibraryPresetConfig) {
    const { public_libraries, private_libraries } = pickPresetEntries(pickedIds, config, entries)
    pendingPreset = {
      ...(missingLists.joined && { public_libraries }),
      ...(missingLists.own && { private_libraries }),
    }
  }

  async function loadEntries(resolveThisChoice: ResolveChoice) {
    loading.value = true
    failure.value = ''
    missingLists = { own: true, joined: true }
    const failedReply = (reason: ApiError): ApiReply => ({
      msg: refusalReason(reason, '加载私有库失败，请检查网络'),
    })
    const replies = await ifNewest(
      Promise.all([
        api.getPrivateLibrary().catch(failedReply),
        api.getMyPublicLibraries().catch(failedReply),
      ]),
    )
    if (!replies || resolveChoice !== resolveThisChoice) return
    const [ownReply, joinedReply] = replies
    loading.value = false
    const refusedReply = [ownReply, joinedReply].find((reply) => !isSuccess(reply))
    if (refusedReply) failure.value = replyText(refusedReply, '加载私有库失败')
    const ownLists = recordOrEmpty(isSuccess(ownReply) && ownReply.data)
    const joinedLibraries = recordOrEmpty(isSuccess(joinedReply) && joinedReply.data)
    missingLists = { own: !isSuccess(ownReply), joined: !isSuccess(joinedReply) }
    const loadedEntries = buildEntries(
      buildByKind((kind) => listOrEmpty(ownLists[kind])),
      rowsOrEmpty(joinedLibraries),
    )
    // If a list could not be loaded again, its old entries stay, even if the sheet was closed in between.
    const isKept = ({ is_public_library }: LibraryEntry) =>
      is_public_library ? missingLists.joined : missingLists.own
    for (const { kind } of libraryTabs) {
      const kept = entries[kind].filter(isKept)
      entries[kind] = missingLists.joined
        ? [...kept, ...loadedEntries[kind]]
        : [...loadedEntries[kind], ...kept]
    }
    if (pendingPreset) pickFromConfig(pendingPreset)
  }

  async function loadPresets(resolveThisChoice: ResolveChoice) {
    const reply = await api.getPrivateLibraryPresets().catch(() => undefined)
    if (resolveChoice !== resolveThisChoice || !reply || !isSuccess(reply)) return
    presets.value = rowsOrEmpty(reply.data)
  }

  async function load() {
    const resolveThisChoice = resolveChoice
    if (!resolveThisChoice) return
    await loadEntries(resolveThisChoice)
    if (resolveChoice === resolveThisChoice) await loadPresets(resolveThisChoice)
  }
  // The requests may have failed because the login had expired, so they are sent again after a login.
  onAppEvent('loginSuccess', () => void load())

  /**
   * Resolves with the selected entries. Resolves with empty lists if the user taps 跳过, and with null if the user
   * closes the sheet, or if it is already open.
   */
  function open(initial?: LibraryPresetConfig): Promise<LibrarySelection | null> {
    if (resolveChoice) return Promise.resolve(null)
    clearPickedIds()
    presets.value = []
    pendingPreset = initial
    visible.value = true
    return new Promise((resolve) => {
      resolveChoice = resolve
      void load()
    })
  }

  function finish(choice: LibrarySelection | null) {
    visible.value = false
    loading.value = false
    const resolveThisChoice = resolveChoice
    resolveChoice = undefined
    resolveThisChoice?.(choice)
  }

  function toggle(kind: LibraryKind, entry: LibraryEntry) {
    const index = pickedIds[kind].findIndex((id) => isSameId(id, entry.id))
    if (index < 0) pickedIds[kind].push(entry.id)
    else pickedIds[kind].splice(index, 1)
  }

  function applyPreset(preset: LibraryPreset) {
    if (!preset.config) return
    clearPickedIds()
    pickFromConfig(preset.config)
    showToast(`已应用预设「${preset.name}」`)
  }

  /**
   * Selects a public library (such as a shared writing style) that the user has just added to their material. If it
   * is not listed yet, it is added at the top of its tab.
   */
  function addJoined(kind: LibraryKind, entry: LibraryEntry) {
    const existingEntry = entries[kind].find((other) =>
      isSameId(other.public_library_id, entry.public_library_id),
    )
    if (!existingEntry) entries[kind].unshift(entry)
    const { id } = existingEntry ?? entry
    if (!includesId(pickedIds[kind], id)) pickedIds[kind].push(id)
    activeKind.value = kind
    // The lists that are being loaded may not contain the new library yet, so load them again.
    if (loading.value) void load()
  }

  return {
    visible,
    loading,
    failure,
    activeKind,
    entries,
    pickedIds,
    selection,
    presets,
    open,
    reload: load,
    toggle,
    applyPreset,
    addJoined,
    close: () => finish(null),
    skip: () => finish(buildByKind(() => [])),
    confirm: () => {
      if (loading.value || !resolveChoice) return
      if (pendingPreset && hasEntries(pendingPreset)) showToast(failure.value)
      else finish(selection.value)
    },
  }
}
