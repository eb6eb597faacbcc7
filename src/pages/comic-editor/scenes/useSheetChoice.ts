import { shallowRef } from 'vue'

/**
 * For a sheet in which the user chooses something. `ask` opens the sheet and resolves with the choice, or with
 * undefined if the user closes the sheet. The sheet is open while `question` is set.
 */
export function useSheetChoice<Question, Choice>() {
  const question = shallowRef<Question>()
  let resolve: (choice?: Choice) => void = () => {}

  function answer(choice?: Choice) {
    question.value = undefined
    resolve(choice)
  }
  function ask(newQuestion: Question) {
    answer()
    question.value = newQuestion
    return new Promise<Choice | undefined>((done) => (resolve = done))
  }
  return { question, ask, answer }
}
