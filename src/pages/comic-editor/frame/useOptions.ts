import { listIn } from '@/api/replies'
import { useAnswer } from '@/composables/useAnswer'
import { callComicAction } from '../calls/comic-action'

/** A list of what there is to choose from. */
export const useOptions = <Option>(action: string, name: string, body = () => ({})) =>
  useAnswer(
    async () => ({ code: 200, data: await callComicAction(action, body()) }),
    (data) => listIn<Option>(data?.[name]),
  )
