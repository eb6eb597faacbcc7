import { listOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { callComicAction } from '../calls/comic-action'

/** A list of what there is to choose from. */
export const useOptions = <Option>(action: string, name: string, body = () => ({})) =>
  useRemoteValue(
    async () => ({ code: 200, data: await callComicAction(action, body()) }),
    (data) => listOrEmpty<Option>(data?.[name]),
  )
