/** Formats an amount of yuan with two decimals, as replies contain it. */
export const yuan = (amount: number) => amount.toFixed(2)
