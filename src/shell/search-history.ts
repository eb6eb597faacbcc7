import { removeStorage, storageKeys } from '@/platform/storage'

/** Behind it the tab that was searched. */
export const searchHistoryPrefix = 'search_history_'

/** What one user has searched for is nothing for the next. */
export const forgetSearches = () =>
  storageKeys().forEach((key) => key.startsWith(searchHistoryPrefix) && removeStorage(key))
