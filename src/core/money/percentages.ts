/** The shares of a whole in percent. They add up to 100: the greatest remainders are rounded up. */
export function percentages(counts: readonly number[], digits = 0): number[] {
  const scale = 10 ** digits;
  const whole = counts.reduce((sum, count) => sum + count, 0);
  const exact = counts.map((count) => (whole ? (count / whole) * 100 * scale : 0));
  const parts = exact.map(Math.floor);
  const rest = Math.round(exact.reduce((sum, share, i) => sum + share - parts[i]!, 0));
  const byRemainder = exact.map((_, i) => i).sort((a, b) => exact[b]! - parts[b]! - (exact[a]! - parts[a]!));
  for (const i of byRemainder.slice(0, rest)) parts[i]!++;
  return parts.map((part) => part / scale);
}

/** The sum of shares in percent, rounded to two decimals to avoid floating-point errors. */
export const sumOfShares = (shares: readonly { percentage: number | string }[]): number =>
  Math.round(shares.reduce((sum, { percentage }) => sum + Number(percentage), 0) * 100) / 100;
