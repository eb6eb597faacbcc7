import { ref, type Ref } from 'vue'

export type CreationType = 'long' | 'short'

const beginning = ['type', 'audience', 'idea', 'template'] as const
const ending = ['info', 'cover', 'result', 'done'] as const
const story = ['length', 'background', 'cast', 'plot'] as const
/** Those of a short story alone. */
export type StoryStep = (typeof story)[number]
export type CreationStep = StoryStep | (typeof beginning | typeof ending)[number]

export const flows: Record<CreationType, CreationStep[]> = {
  long: [...beginning, ...ending],
  short: [...beginning, ...story, ...ending],
}

/** Where the author stands on the way to a new work. */
export function useFlow(creationType: Ref<CreationType | ''>, begun: CreationStep = 'type') {
  const creationStep = ref(begun)
  const move = (by: number) => {
    const flow = flows[creationType.value || 'long']
    creationStep.value = flow[flow.indexOf(creationStep.value) + by]!
  }
  return { creationStep, goOn: () => move(1), goBack: () => move(-1) }
}
