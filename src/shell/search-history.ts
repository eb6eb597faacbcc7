import { removeStorage, storageKeys } from '@/platform/storage'

/** Beginning of the keys under which searches are stored. The searched tab follows. */
export const searchHistoryPrefix = 'search_history_'

/** Deletes the stored searches, so that the next user of the device does not see them. */
export const forgetSearches = () =>
  storageKeys().forEach((key) => key.startsWith(searchHistoryPrefix) && removeStorage(key))
