import { api } from '@/api'
import type { PrivateLibraryItem } from '@/api/records/library'
import { isSuccess, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'

type NewEntry = Parameters<typeof api.addLibraryItem>[0] & Pick<PrivateLibraryItem, 'name' | 'content'>

/**
 * Returns a function that adds an entry, such as a writing style for AI, to the user's private library. If the reply
 * is lost, an entry with the same name and content counts as the new one.
 */
export const createAddEntry = () =>
  createOnceSender<NewEntry, PrivateLibraryItem>({
    send: api.addLibraryItem,
    confirmsCreation: isSuccess,
    existingRows: () => [],
    async loadRows() {
      const reply = await api.getPrivateLibrary()
      return {
        ...reply,
        data: Object.values(recordOrEmpty(reply.data)).flatMap(listOrEmpty<PrivateLibraryItem>),
      }
    },
    isCreatedFrom: (entry, { name, content }) =>
      isSameTrimmed(entry.name, name) && isSameTrimmed(String(entry.content), String(content)),
  })
