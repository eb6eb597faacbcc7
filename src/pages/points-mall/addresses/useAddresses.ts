import { reactive, ref } from 'vue'
import type { MallAddress } from '@/api/records/points-mall'
import { isSameId } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { listFinder } from '@/shell/plain-endpoint'
import { reportOutcome } from '@/shell/report-outcome'
import { pointsMallGet, pointsMallPost } from '../requests'
import { addressFields, readAddress } from './full-address'

/**
 * Whether the service has saved the address `sent` as `row`. Used when the reply to saving it was lost. A new address
 * has no id yet, so only its texts are compared.
 */
const isSaved = (row: MallAddress, sent: MallAddress) =>
  addressFields.every((name) => row[name] === sent[name]) &&
  (!sent.id || (isSameId(row.id, sent.id) && row.is_default === sent.is_default))

/** Returns the first mistake in an address as a text for the user, or an empty text if the address can be saved. */
function mistakeIn({ receiver, phone, detail }: MallAddress): string {
  if (!receiver) return '请填写收货人'
  if (!/^1[3-9]\d{9}$/.test(phone)) return '请填写正确的手机号'
  return detail.length < 4 ? '请填写详细地址' : ''
}

export function useAddresses() {
  const {
    value: rows,
    failed,
    load,
    setValue,
  } = useRemoteValue<MallAddress[]>(
    () => pointsMallGet('address_list'),
    (data) => listFinder('addresses')<MallAddress>(data).map(readAddress),
  )
  const busy = ref(false)

  /** Loads the addresses again for a form. The user has not asked for the list, so it shows no error if this fails. */
  async function refresh() {
    await load()
    if (failed.value && rows.value) setValue(rows.value)
  }

  /**
   * Sends one change at a time. If its reply is lost, the addresses are loaded again, and `isDone` checks whether
   * they contain the change.
   */
  async function sendChange(
    action: string,
    body: object,
    refusalText: string,
    isDone: (addresses: MallAddress[]) => boolean,
  ) {
    if (busy.value) return false
    busy.value = true
    const reply = await reportOutcome(pointsMallPost(action, body), {
      refusalText,
      noReplyText: `${refusalText}，请稍后重试`,
      checkDone: async () => ((await load()) ? isDone(rows.value!) : undefined),
      showMessage: showAlert,
    })
    busy.value = false
    if (reply) void load()
    return Boolean(reply)
  }

  async function save(typed: MallAddress) {
    const address = { ...typed }
    for (const name of addressFields) address[name] = address[name].trim()
    const mistake = mistakeIn(address)
    if (mistake) return void showAlert(mistake)
    return sendChange('address_save', address, '保存失败', (addresses) =>
      addresses.some((row) => isSaved(row, address)),
    )
  }

  const setDefault = ({ id }: MallAddress) =>
    sendChange('address_set_default', { id }, '设置失败', (addresses) =>
      addresses.some((row) => isSameId(row.id, id) && row.is_default === 1),
    )

  async function remove({ id }: MallAddress) {
    if (await showConfirm('确认删除该收货地址？'))
      await sendChange('address_delete', { id }, '删除失败', (addresses) =>
        addresses.every((row) => !isSameId(row.id, id)),
      )
  }

  return reactive({ rows, failed, load, refresh, busy, save, setDefault, remove })
}
