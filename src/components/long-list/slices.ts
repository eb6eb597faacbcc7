export const slices = <Row>(rows: Row[], length: number) =>
  Array.from({ length: Math.ceil(rows.length / length) }, (_, index) =>
    rows.slice(index * length, (index + 1) * length),
  )
