export const streamMethods = {}
