/** Formats an amount of yuan with two decimals, such as `12.50`. */
export const yuan = (amount: number) => amount.toFixed(2)
