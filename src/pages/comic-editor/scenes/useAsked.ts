import { shallowRef } from 'vue'

/** For a sheet in which its user chooses something for whoever asks. Closed without a choice, it answers undefined. */
export function useAsked<Question, Choice>() {
  const question = shallowRef<Question>()
  let resolve: (choice?: Choice) => void = () => {}

  function answer(choice?: Choice) {
    question.value = undefined
    resolve(choice)
  }
  function ask(asked: Question) {
    answer()
    question.value = asked
    return new Promise<Choice | undefined>((done) => (resolve = done))
  }
  return { question, ask, answer }
}
