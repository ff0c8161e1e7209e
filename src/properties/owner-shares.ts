import { sumOfShares } from '#core/money/percentages';
import type { OwnerShare } from './property';

type Share = Pick<OwnerShare, 'percentage'>;

/** Whether every owner has a contact. */
export function ownersNameIsValid(owners: readonly Pick<OwnerShare, 'name'>[]): boolean {
  return owners.every((owner) => !!owner.name);
}

/** Whether each owner has a share and the shares add up to 100 %. A property without owners is valid. */
export function ownersPercentageIsValid(owners: readonly Share[]): boolean {
  return !owners.length || (owners.every(({ percentage }) => Number(percentage) > 0) && sumOfShares(owners) === 100);
}

/** The preset share of a new owner: the rest to 100 %. */
export function nextOwnerPercentage(owners: readonly Share[]): number {
  const rest = owners.reduce((left, { percentage }) => left - Number(percentage), 100);
  // Without floating-point errors.
  return Math.max(0, Number(rest.toFixed(8)));
}

/** The owners without those that are marked as deleted. */
export function presentOwners(owners: readonly OwnerShare[]): OwnerShare[] {
  return owners.filter(({ action }) => action !== 'DELETE');
}
