export const yuan = (amount: number) => amount.toFixed(2)
