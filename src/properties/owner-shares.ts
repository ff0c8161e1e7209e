import type { OwnerShare } from './property';

type Share = Pick<OwnerShare, 'percentage'>;

/** The sum of the shares, rounded to two decimals to avoid floating-point errors. */
const sumOf = (owners: readonly Share[]): number =>
  Math.round(owners.reduce((sum, { percentage }) => sum + Number(percentage), 0) * 100) / 100;

/** Whether every owner has a contact. */
export function ownersNameIsValid(owners: readonly Pick<OwnerShare, 'name'>[]): boolean {
  return owners.every((owner) => !!owner.name);
}

/** Whether each owner has a share and the shares add up to 100 %. A property without owners is valid. */
export function ownersPercentageIsValid(owners: readonly Share[]): boolean {
  return !owners.length || (owners.every(({ percentage }) => Number(percentage) > 0) && sumOf(owners) === 100);
}

/** The preset share of a new owner: the rest to 100 %. */
export function nextOwnerPercentage(owners: readonly Share[]): number {
  return Math.max(0, Math.round((100 - sumOf(owners)) * 100) / 100);
}

/** The owners without those that are marked as deleted. */
export function presentOwners(owners: readonly OwnerShare[]): OwnerShare[] {
  return owners.filter(({ action }) => action !== 'DELETE');
}
