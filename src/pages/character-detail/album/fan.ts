/** Further away, thumbnails lie behind those that are seen. */
export const widestFan = 5

/** How a thumbnail lies in the fan, by its distance from the one in the middle. */
export function placeInFan(distance: number) {
  const away = Math.abs(distance)
  const steps = Math.sign(distance) * Math.min(away, 3)
  const scale = away ? Math.max(0.75, 1 - 0.06 * away) : 1.15
  return {
    transform: `translateX(${28 * steps}px) rotate(${6 * steps}deg) scale(${scale})`,
    zIndex: 100 - away,
    opacity: Math.max(0.2, 1 - 0.12 * away),
  }
}
