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
  recordByKind,
  isConfigured,
  libraryTabs,
  selectionOf,
  type LibraryPicks,
} from '../libraries/library-entries'

type Answer = (selection: LibrarySelection | null) => void

/** One opening has one waiting caller; what an ended opening still loads changes nothing in the next. */
export function useLibraryPicker() {
  const visible = ref(false)
  const loading = ref(false)
  /** Why some of the materials are missing. */
  const failure = ref('')
  const activeKind = ref<LibraryKind>('scenarios')
  const entries = reactive<LibrarySelection>(recordByKind(() => []))
  const picks = reactive<LibraryPicks>(recordByKind(() => []))
  const selection = computed(() => selectionOf(picks, entries))
  const presets = ref<LibraryPreset[]>([])
  const newest = useNewestRequest()
  let waiting: Answer | undefined
  /** Lists that have not come. */
  let missing = { own: true, joined: true }
  /** What shall be ticked and may stand in one of those. */
  let wanted: LibraryPresetConfig | undefined

  const clear = (lists: LibraryPicks | LibrarySelection) =>
    Object.assign(
      lists,
      recordByKind(() => []),
    )

  function tick(config: LibraryPresetConfig) {
    pickPresetEntries(picks, config, entries)
    const { public_libraries, private_libraries } = config
    wanted = {
      ...(missing.joined && { public_libraries }),
      ...(missing.own && { private_libraries }),
    }
  }

  async function loadEntries(opening: Answer) {
    loading.value = true
    failure.value = ''
    missing = { own: true, joined: true }
    const lost = (reason: ApiError): ApiReply => ({
      msg: refusalReason(reason, '加载私有库失败，请检查网络'),
    })
    const replies = await newest(
      Promise.all([api.getPrivateLibrary().catch(lost), api.getMyPublicLibraries().catch(lost)]),
    )
    if (!replies || waiting !== opening) return
    const [own, joined] = replies
    loading.value = false
    const refused = [own, joined].find((reply) => !isSuccess(reply))
    if (refused) failure.value = replyText(refused, '加载私有库失败')
    const lists = recordOrEmpty(isSuccess(own) && own.data)
    const libraries = recordOrEmpty(isSuccess(joined) && joined.data)
    missing = { own: !isSuccess(own), joined: !isSuccess(joined) }
    const found = buildEntries(
      recordByKind((kind) => listOrEmpty(lists[kind])),
      rowsOrEmpty(libraries),
    )
    // What did not come again stays.
    const isKept = ({ is_public_library }: LibraryEntry) => (is_public_library ? missing.joined : missing.own)
    for (const { kind } of libraryTabs) {
      const kept = entries[kind].filter(isKept)
      entries[kind] = missing.joined ? [...kept, ...found[kind]] : [...found[kind], ...kept]
    }
    if (wanted) tick(wanted)
  }

  async function loadPresets(opening: Answer) {
    const reply = await api.getPrivateLibraryPresets().catch(() => undefined)
    if (waiting !== opening || !reply || !isSuccess(reply)) return
    presets.value = rowsOrEmpty(reply.data)
  }

  async function load() {
    const opening = waiting
    if (!opening) return
    await loadEntries(opening)
    if (waiting === opening) await loadPresets(opening)
  }
  // Whatever was refused because the login had ended.
  onAppEvent('loginSuccess', () => void load())

  /** Resolves with the choice, with empty lists when the author skips, with null when they close it. */
  function open(initial?: LibraryPresetConfig): Promise<LibrarySelection | null> {
    if (waiting) return Promise.resolve(null)
    clear(picks)
    clear(entries)
    presets.value = []
    wanted = initial
    visible.value = true
    return new Promise((resolve) => {
      waiting = resolve
      void load()
    })
  }

  function answer(choice: LibrarySelection | null) {
    visible.value = false
    loading.value = false
    const opening = waiting
    waiting = undefined
    opening?.(choice)
  }

  function toggle(kind: LibraryKind, entry: LibraryEntry) {
    const place = picks[kind].findIndex((id) => isSameId(id, entry.id))
    if (place < 0) picks[kind].push(entry.id)
    else picks[kind].splice(place, 1)
  }

  function applyPreset(preset: LibraryPreset) {
    if (!preset.config) return
    clear(picks)
    tick(preset.config)
    showToast(`已应用预设「${preset.name}」`)
  }

  /** Ticks a public library that has just been joined; new ones come first on their tab. */
  function addJoined(kind: LibraryKind, entry: LibraryEntry) {
    const known = entries[kind].find((other) => isSameId(other.public_library_id, entry.public_library_id))
    if (!known) entries[kind].unshift(entry)
    const { id } = known ?? entry
    if (!includesId(picks[kind], id)) picks[kind].push(id)
    activeKind.value = kind
    // The lists that are on their way may not know it.
    if (loading.value) void load()
  }

  return {
    visible,
    loading,
    failure,
    activeKind,
    entries,
    picks,
    selection,
    presets,
    open,
    reload: load,
    toggle,
    applyPreset,
    addJoined,
    close: () => answer(null),
    skip: () => answer(recordByKind(() => [])),
    confirm: () => {
      if (loading.value || !waiting) return
      if (wanted && isConfigured(wanted)) showToast(failure.value)
      else answer(selection.value)
    },
  }
}
