/** On the way to anything new in a world; what comes before and after them belongs to its drawer. */
export const commonSteps = { cast: 2, meeting: 3, quest: 4, title: 5 }
