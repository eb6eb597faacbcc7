import { isOutcomeUnknown } from '@/api/outcomes'

/**
 * Waits for a request that changes something, then reloads the data that shows the change. If the reply was lost,
 * `isChangeSaved` checks the reloaded data for the change. If the change is not there, the error of the request is
 * thrown.
 */
export async function reloadAfterChange(
  request: Promise<unknown>,
  refresh: () => Promise<unknown>,
  isChangeSaved: () => boolean,
) {
  const unknownOutcome = await request.then(
    () => undefined,
    (failure) => {
      if (isOutcomeUnknown(failure)) return failure
      throw failure
    },
  )
  await refresh()
  if (unknownOutcome && !isChangeSaved()) throw unknownOutcome
}
