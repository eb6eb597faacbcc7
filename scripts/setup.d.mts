export const workers: number
export function countProcessors(groups?: string): number
export function findBrowser(): string | undefined
