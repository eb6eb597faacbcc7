/** Thumbnails further than this from the current one are not rendered, since nearer ones would cover them. */
export const maxFanDistance = 5

/**
 * Returns the style of a thumbnail that is `distance` thumbnails to the right of the current one, or to its left if
 * negative.
 */
export function fanStyle(distance: number) {
  const absoluteDistance = Math.abs(distance)
  const steps = Math.sign(distance) * Math.min(absoluteDistance, 3)
  const scale = absoluteDistance ? Math.max(0.75, 1 - 0.06 * absoluteDistance) : 1.15
  return {
    transform: `translateX(${28 * steps}px) rotate(${6 * steps}deg) scale(${scale})`,
    zIndex: 100 - absoluteDistance,
    opacity: Math.max(0.2, 1 - 0.12 * absoluteDistance),
  }
}
