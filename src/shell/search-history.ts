import { removeStorage, storageKeys } from '@/platform/storage'

/** The search page stores the searches of each tab under this prefix, followed by the key of the tab. */
export const searchHistoryPrefix = 'search_history_'

/** Deletes the stored searches, so that the next user of the device does not see them. */
export const forgetSearches = () =>
  storageKeys().forEach((key) => key.startsWith(searchHistoryPrefix) && removeStorage(key))
