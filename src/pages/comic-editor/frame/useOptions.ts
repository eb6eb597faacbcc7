import { listIn } from '@/api/replies'
import { useAnswer } from '@/composables/useAnswer'
import { callComicAction } from '../calls/comic-action'

/** A list of what there is to choose from, the same for all comics. */
export const useOptions = <Option>(action: string, name: string) =>
  useAnswer(
    async () => ({ code: 200, data: await callComicAction(action) }),
    (data) => listIn<Option>(data?.[name]),
  )
