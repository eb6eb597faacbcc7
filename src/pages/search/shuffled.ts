export function shuffled<T>(rows: readonly T[]): T[] {
  const mixed = [...rows]
  for (let last = mixed.length - 1; last > 0; last--) {
    const index = Math.floor(Math.random() * (last + 1))
    ;[mixed[last], mixed[index]] = [mixed[index], mixed[last]]
  }
  return mixed
}
