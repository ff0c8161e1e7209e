import { clashingValues } from '#core/fields/merged-edits';
import { editedOver } from '#core/utils/edited-over';
import { differ } from '#core/utils/differ';
import { type Clash, mergedLines } from '#core/utils/merged-lines';
import { pick } from '#core/utils/pick';
import { ownersPercentageIsValid } from '#properties/owner-shares';
import { withPayerOf } from '../inputs/parties/parties';
import type { Lease, LeaseEdit, LeaseOwner } from '../lease';
import { isWithholding } from '../lease-item';
import { payoutOver } from './management/onlending';
import { PAYOUT } from './saving';
import { addUpTo100 } from './management/beneficiaries';

/** Lists and groups with lists. The server replaces each of them as a whole. */
const LISTS = ['items', 'tenants', 'beneficiaries', 'insurances', 'guarantee'] as const;

export interface EditWithOwners {
  edit: LeaseEdit;
  /** Undefined if the user hasn't changed the owners. */
  owners: LeaseOwner[] | undefined;
}

export const changesLists = ({ edit, owners }: EditWithOwners): boolean => !!owners || LISTS.some((name) => edit[name]);

/**
 * Replaces the contacts' data by the latest. Users may have changed it in the contact's own form, which opens from the
 * wizard, too: that is no change of the lease.
 */
function withPeopleOf<T extends Partial<Lease>>(lease: T, latest: Lease): T {
  const { tenants, beneficiaries, guarantee } = lease;
  const now = <P extends { db_id?: string }>(people: readonly P[], { db_id }: P): P | undefined =>
    people.find((one) => one.db_id === db_id);
  return {
    ...lease,
    ...(tenants && { tenants: tenants.map((one) => ({ ...one, ...now(latest.tenants, one), payer: one.payer })) }),
    ...(beneficiaries && {
      beneficiaries: beneficiaries.map((one) => {
        const { percent, bank_data, split_pix } = one;
        return { ...one, ...now(latest.beneficiaries, one), percent, bank_data, split_pix };
      }),
    }),
    ...(guarantee && {
      guarantee: {
        ...guarantee,
        sponsors: guarantee.sponsors.map((one) => ({ ...one, ...now(latest.guarantee.sponsors, one) })),
      },
    }),
  };
}

/**
 * Merges the lists that the user has changed since `known` into those of the latest stored lease. `clashes` gets the
 * lines and values that a colleague has changed too.
 */
export function overLatest(
  { edit, owners }: EditWithOwners,
  known: Lease,
  latest: Lease,
  clashes: Clash[],
): EditWithOwners {
  const names = LISTS.filter((name) => name !== 'guarantee' && edit[name]);
  // The server calculates withheld taxes for each invoice, so they aren't anybody's changes.
  const plain = (lease: Partial<Lease>): Partial<Lease> => ({
    ...withPeopleOf(pick(lease, names), latest),
    ...(edit.items && { items: lease.items!.filter((item) => !isWithholding(item)) }),
  });
  // The end follows from the duration.
  const { end_at: _, guarantee, onlending, onlending_charge, create_onlending_item, guaranteed, ...values } = edit;
  const merged = { ...edit, ...editedOver(plain(edit), plain(known), plain(latest), clashes) };
  const sameKind = [edit, known, latest].every(
    ({ guarantee }) => guarantee?.guarantee_type === known.guarantee.guarantee_type,
  );
  const changed: object = sameKind ? values : { ...values, guarantee };
  const before = withPeopleOf(known, latest);
  clashes.push(...clashingValues(changed, before, latest));
  const payout = onlending && { ...pick(known, PAYOUT), ...pick(edit, PAYOUT) };
  const sameHome = known.property?.db_id === latest.property?.db_id && !edit.property;
  return {
    edit: {
      ...merged,
      ...(edit.items && { items: [...edit.items.filter(isWithholding), ...merged.items!] }),
      ...(payout && payoutOver(payout, pick(known, PAYOUT), pick(latest, PAYOUT), clashes)),
      ...(edit.tenants && {
        tenants: withPayerOf(merged.tenants!, edit.tenants, known.tenants, latest.tenants),
      }),
      // Another kind of guarantee has other people and terms.
      ...(edit.guarantee && {
        guarantee: sameKind ? editedOver(edit.guarantee, before.guarantee, latest.guarantee, clashes) : edit.guarantee,
      }),
    },
    owners:
      owners && sameHome
        ? mergedLines(owners, known.property?.owners ?? [], latest.property?.owners ?? [], clashes)
        : owners,
  };
}

/** Whether the shares that both users have changed still add up to 100 %. */
export const sharesAddUp = (before: EditWithOwners, { edit, owners }: EditWithOwners): boolean =>
  (!differ(edit.beneficiaries, before.edit.beneficiaries) || addUpTo100(edit.beneficiaries ?? [])) &&
  (!differ(owners, before.owners) || ownersPercentageIsValid(owners ?? []));
