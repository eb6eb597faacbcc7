import { ref } from 'vue'
import { api } from '@/api'
import type { LibraryPreset } from '@/api/records/library'
import type { Id } from '@/api/records/reply'
import { isSuccess, isSameId } from '@/api/replies'
import { hasEntries } from '@/components/libraries/library-entries'
import { updateRow } from '@/composables/update-row'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { useSheetDraft } from '@/composables/useSheetDraft'
import { showToast } from '@/platform/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { emptyConfig, isSameConfig } from './preset-config'

/**
 * Returns a function that creates a preset: a named selection of library entries. If the reply is lost, a stored
 * preset with the same name and selection counts as the new one.
 */
const createPresetSender = () =>
  createOnceSender<Omit<LibraryPreset, 'id'>, LibraryPreset>({
    send: api.createPrivateLibraryPreset,
    confirmsCreation: isSuccess,
    existingRows: () => [],
    loadRows: api.getPrivateLibraryPresets,
    isCreatedFrom: (preset, { name, config }) =>
      isSameTrimmed(preset.name, name) && isSameConfig(preset.config, config),
  })

export function usePresetForm(presets: () => LibraryPreset[], onSaved: () => void) {
  const isOpen = ref(false)
  /** The id of the preset that the user is editing; undefined for a new one. */
  const id = ref<Id>()

  function open(preset?: LibraryPreset) {
    id.value = preset?.id
    isOpen.value = true
  }

  const storedPreset = (id?: Id) => presets().find((preset) => isSameId(preset.id, id))
  const { draft, sending, close, discard, send } = useSheetDraft({
    isOpen: () => isOpen.value,
    savedValues: () => {
      const { name = '', description, config } = storedPreset(id.value) ?? {}
      return { name, description: description ?? '', config: config ?? emptyConfig() }
    },
    subject: () => id.value,
    onClose: () => (isOpen.value = false),
    storeAs: 'library_preset',
  })

  const create = createPresetSender()
  const noReplyText = '保存失败，请重试'
  async function update(preset: LibraryPreset) {
    const texts = { successText: '预设更新成功', refusalText: '更新失败', noReplyText }
    const isSaved = await reportOutcome(api.updatePrivateLibraryPreset(preset), texts)
    if (isSaved) updateRow(storedPreset(preset.id), preset)
    return isSaved
  }

  function savePreset({ name, description, config }: typeof draft.value) {
    const preset = { name: name.trim(), description: description.trim(), config }
    return id.value === undefined
      ? reportOutcome(create(preset), { successText: '预设创建成功', refusalText: '创建失败', noReplyText })
      : update({ ...preset, id: id.value })
  }

  async function save() {
    const { name, config } = draft.value
    if (!name.trim()) return showToast('请输入预设名称')
    if (!hasEntries(config)) return showToast('请配置私有库')
    if (await send(savePreset)) onSaved()
  }

  return { isOpen, id, draft, sending, open, close, discard, save }
}
