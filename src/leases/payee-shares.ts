import { shareOut, sumMoney } from '#core/money/money';

interface Share<Key> {
  id: Key;
  percent: number;
}

const sorted = <Key>(shares: readonly Share<Key>[]): string =>
  shares
    .map(({ id, percent }) => `${String(id)}:${percent}`)
    .sort()
    .join();

/** Compares people and their shares; the order doesn't matter. */
export const sameShares = <Key>(one: readonly Share<Key>[], other: readonly Share<Key>[]): boolean =>
  sorted(one) === sorted(other);

/**
 * Who gets the rent after the owners have changed from `before` to `owners`. The new owners replace payees who were
 * owners. Other payees keep their share. Undefined if the payees stay as they are.
 */
export function payeesAfter<Key>(
  payees: readonly Share<Key>[],
  before: readonly Share<Key>[],
  owners: readonly Share<Key>[],
): Share<Key>[] | undefined {
  if (!payees.length || sameShares(payees, before)) return [...owners];
  const isIn = (shares: readonly Share<Key>[], { id }: Share<Key>): boolean => shares.some((one) => one.id === id);
  const former = payees.filter((payee) => isIn(before, payee));
  const hasLeft = former.some((payee) => !isIn(owners, payee));
  const isMissing = former.length > 0 && owners.some((owner) => !isIn(before, owner) && !isIn(payees, owner));
  if (!hasLeft && !isMissing) return undefined;
  const others = payees.filter((payee) => !isIn(before, payee) && !isIn(owners, payee));
  const parts = shareOut(
    sumMoney([100, ...others.map(({ percent }) => -percent)]),
    owners.map(({ percent }) => percent),
  );
  return [...owners.map((owner, i) => ({ ...owner, percent: parts[i]! })), ...others];
}
