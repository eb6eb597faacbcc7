import { shallowRef } from 'vue'

/**
 * For a sheet in which the user chooses something. `openFor` opens the sheet and resolves with the choice, or with
 * undefined if the user closes the sheet. The sheet is open while `openedFor` is set.
 */
export function useSheetChoice<Purpose, Choice>() {
  const openedFor = shallowRef<Purpose>()
  let resolve: (choice?: Choice) => void = () => {}

  function closeWith(choice?: Choice) {
    openedFor.value = undefined
    resolve(choice)
  }
  function openFor(purpose: Purpose) {
    closeWith()
    openedFor.value = purpose
    return new Promise<Choice | undefined>((done) => (resolve = done))
  }
  return { openedFor, openFor, closeWith }
}
