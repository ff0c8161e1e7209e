import type { OwnerShare } from './property';

type Share = Pick<OwnerShare, 'percentage'>;

/** To the cent, so that three thirds don't fail by a rounding of the machine. */
const sumOf = (owners: readonly Share[]): number =>
  Math.round(owners.reduce((sum, { percentage }) => sum + Number(percentage), 0) * 100) / 100;

/** Whether every owner has a contact. */
export function ownersNameIsValid(owners: readonly Pick<OwnerShare, 'name'>[]): boolean {
  return owners.every((owner) => !!owner.name);
}

/** Whether each owner has a share and all shares together are the whole property. Nobody has to own it. */
export function ownersPercentageIsValid(owners: readonly Share[]): boolean {
  return !owners.length || (owners.every(({ percentage }) => Number(percentage) > 0) && sumOf(owners) === 100);
}

/** The share of the next owner: what the others leave. */
export function nextOwnerPercentage(owners: readonly Share[]): number {
  return Math.max(0, Math.round((100 - sumOf(owners)) * 100) / 100);
}

/** Without those who are marked to go. */
export function presentOwners(owners: readonly OwnerShare[]): OwnerShare[] {
  return owners.filter(({ action }) => action !== 'DELETE');
}
