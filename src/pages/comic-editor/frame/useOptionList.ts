import { listOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { callComicAction } from '../calls/comic-action'

/** Loads the options of a choice, such as art styles or fonts. `field` is the name of the list in the reply. */
export const useOptionList = <Option>(action: string, field: string, body = () => ({})) =>
  useRemoteValue(
    async () => ({ code: 200, data: await callComicAction(action, body()) }),
    (data) => listOrEmpty<Option>(data?.[field]),
  )
