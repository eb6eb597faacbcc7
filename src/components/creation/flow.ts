import { ref, type Ref } from 'vue'

export type CreationType = 'long' | 'short'

const firstSteps = ['type', 'audience', 'idea', 'template'] as const
const lastSteps = ['info', 'cover', 'result', 'done'] as const
const storySteps = ['length', 'background', 'cast', 'plot'] as const
/** The steps that only short stories have. */
export type StoryStep = (typeof storySteps)[number]
export type CreationStep = StoryStep | (typeof firstSteps | typeof lastSteps)[number]

export const flows: Record<CreationType, CreationStep[]> = {
  long: [...firstSteps, ...lastSteps],
  short: [...firstSteps, ...storySteps, ...lastSteps],
}

/**
 * The current step of a creation wizard. `goOn` opens the next step and `goBack` the previous one. Short stories have
 * more steps than novels.
 */
export function useFlow(creationType: Ref<CreationType | ''>, initialStep: CreationStep = 'type') {
  const creationStep = ref(initialStep)
  const move = (by: number) => {
    const flow = flows[creationType.value || 'long']
    creationStep.value = flow[flow.indexOf(creationStep.value) + by]!
  }
  return { creationStep, goOn: () => move(1), goBack: () => move(-1) }
}
