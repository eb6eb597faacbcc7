const units = ['B', 'KB', 'MB', 'GB']

export function formatSize(bytes: number) {
  if (!bytes) return '0B'
  const unitIndex = Math.min(Math.floor(Math.log(bytes) / Math.log(1024)), units.length - 1)
  return `${(bytes / 1024 ** unitIndex).toFixed(2)}${units[unitIndex]}`
}
