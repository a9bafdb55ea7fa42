/** Formats a price in real money. The text does not wrap, and reads from left to right in all languages. */
export function realPrice(amount: number | string = '', currency = 'USD'): string {
  const text = typeof amount === 'number' ? amount.toFixed(2) : amount;
  return currency ? `${text}\u200e\u00a0${currency}` : text;
}
