/** An amount to the cent, halves up and away from the errors of binary fractions: 1.005 gives 1.01. */
export function toCents(amount: number): number {
  const cents = Math.round(Number((Math.abs(amount) * 100).toPrecision(15)));
  return (Math.sign(amount) * cents) / 100 || 0;
}

/** The sum to the cent. */
export function sumMoney(amounts: Iterable<number | null | undefined>): number {
  let cents = 0;
  for (const amount of amounts) cents += Math.round(toCents(amount ?? 0) * 100);
  return cents / 100;
}

export function percentOf(amount: number, percent: number): number {
  return toCents((amount * percent) / 100);
}

/** Parts by their shares that add up to the whole: the last one takes the cent that is left over. */
export function shareOut(amount: number, shares: readonly number[]): number[] {
  const whole = shares.reduce((sum, share) => sum + share, 0);
  if (!whole) return shares.map(() => 0);
  const parts = shares.map((share) => toCents((amount * share) / whole));
  const last = parts.length - 1;
  parts[last] = toCents(amount - sumMoney(parts.slice(0, last)));
  return parts;
}
