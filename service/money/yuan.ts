/** An amount of money as replies write it. */
export const yuan = (amount: number) => amount.toFixed(2)
