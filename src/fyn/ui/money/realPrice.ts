/** A price in real money, in the same form everywhere. It stays on one line, and runs from left to right in all languages. */
export function realPrice(amount: number | string = '', currency = 'USD'): string {
  const text = typeof amount === 'number' ? amount.toFixed(2) : amount;
  return currency ? `${text}\u200e\u00a0${currency}` : text;
}
