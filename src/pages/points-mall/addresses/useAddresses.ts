import { reactive, ref } from 'vue'
import type { MallAddress } from '@/api/records/points-mall'
import { isSameId } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { rowReader } from '@/shell/plain-endpoint'
import { reportOutcome } from '@/shell/report-outcome'
import { pointsMallGet, pointsMallPost } from '../requests'
import { addressFields, readAddress } from './full-address'

/** A new address is known by its texts; of one that was changed the mark may be all that is new. */
const isSaved = (row: MallAddress, sent: MallAddress) =>
  addressFields.every((name) => row[name] === sent[name]) &&
  (!sent.id || (isSameId(row.id, sent.id) && row.is_default === sent.is_default))

/** What an address still lacks, in words; empty when it can be saved. */
function lackOf({ receiver, phone, detail }: MallAddress): string {
  if (!receiver) return '请填写收货人'
  if (!/^1[3-9]\d{9}$/.test(phone)) return '请填写正确的手机号'
  return detail.length < 4 ? '请填写详细地址' : ''
}

export function useAddresses() {
  const {
    value: rows,
    failed,
    load,
  } = useRemoteValue<MallAddress[]>(
    () => pointsMallGet('address_list'),
    (data) => rowReader('addresses')<MallAddress>(data).map(readAddress),
  )
  const busy = ref(false)

  /** Makes one change at a time; one that got no answer is looked for in the book. */
  async function change(
    action: string,
    body: object,
    failure: string,
    isMade: (book: MallAddress[]) => boolean,
  ) {
    if (busy.value) return false
    busy.value = true
    const reply = await reportOutcome(pointsMallPost(action, body), {
      refusalText: failure,
      noReplyText: `${failure}，请稍后重试`,
      async checkDone() {
        await load()
        return failed.value ? undefined : isMade(rows.value!)
      },
      showMessage: showAlert,
    })
    busy.value = false
    if (reply) void load()
    return Boolean(reply)
  }

  async function save(typed: MallAddress) {
    const address = { ...typed }
    for (const name of addressFields) address[name] = address[name].trim()
    const lack = lackOf(address)
    if (lack) return void showAlert(lack)
    return change('address_save', address, '保存失败', (book) => book.some((row) => isSaved(row, address)))
  }

  const setDefault = ({ id }: MallAddress) =>
    change('address_set_default', { id }, '设置失败', (book) =>
      book.some((row) => isSameId(row.id, id) && row.is_default === 1),
    )

  async function remove({ id }: MallAddress) {
    if (await showConfirm('确认删除该收货地址？'))
      await change('address_delete', { id }, '删除失败', (book) => book.every((row) => !isSameId(row.id, id)))
  }

  return reactive({ rows, failed, load, busy, save, setDefault, remove })
}
