export function shuffled<T>(rows: readonly T[]): T[] {
  const mixed = [...rows]
  for (let last = mixed.length - 1; last > 0; last--) {
    const place = Math.floor(Math.random() * (last + 1))
    ;[mixed[last], mixed[place]] = [mixed[place], mixed[last]]
  }
  return mixed
}
