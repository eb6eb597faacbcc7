/** Numbers are pasted in groups: cut off with their gaps they would be other numbers. */
export const typedNumber = (text: string, length: number) => text.replace(/[\s-]/g, '').slice(0, length)
