/*
 * Checks how a user's edit is laid over a lease that a colleague has stored meanwhile. The cases
 * vary the user's edit and the latest lease around one common starting point, `known`, and compare
 * the merged edit, the reported clashes and whether the shares still add up. The sponsor case at
 * the end needs another starting point, so it calls `overLatest` directly.
 */
import { fillLease, type Lease, type LeaseBeneficiary, type LeaseOwner, type LeaseTenant } from '../lease';
import { fillLeaseItem } from '../lease-item';
import { overLatest, sharesAddUp } from './over-latest';

/**
 * A trailing star marks the payer: '1*' gives the `db_id` '1' with `payer` true, and '2' gives a
 * tenant who doesn't pay.
 */
const tenants = (...keys: string[]): LeaseTenant[] =>
  keys.map((key) => ({ db_id: key.replace('*', ''), payer: key.endsWith('*') }) as LeaseTenant);
const payees = (shares: Record<string, number>): LeaseBeneficiary[] =>
  Object.entries(shares).map(([name, percent]) => ({ db_id: name, name, percent }) as LeaseBeneficiary);
const owners = (shares: Record<string, number>): LeaseOwner[] =>
  Object.entries(shares).map(([id, percentage]) => ({ id, name: id, percentage }) as LeaseOwner);
const known = fillLease({
  db_id: '1',
  items: [fillLeaseItem({ description: 'IRRF - Bia', value: -9 }), fillLeaseItem({ description: 'Luz', value: 80 })],
  tenants: tenants('1*', '2'),
  beneficiaries: payees({ a: 100 }),
  property: { db_id: '7', owners: owners({ a: 100 }) },
});
/**
 * Fields missing in `latest` are taken from `known`, so they count as untouched by the colleague.
 * `overLatest` fills the `clashes` array in place, so it must be the same array that is returned.
 * Leaving out `own` means that the user hasn't changed the owners.
 */
const merge = (edit: Partial<Lease>, latest: Partial<Lease>, own?: LeaseOwner[]) => {
  const [before, clashes] = [{ edit: { db_id: '1', ...edit }, owners: own }, [] as string[]];
  const merged = overLatest(before, known, { ...known, ...latest }, clashes);
  return { ...merged, clashes, addUp: sharesAddUp(before, merged) };
};

it('adds to the items, tenants and guarantors that a colleague has added', () => {
  const item = (description: string) => fillLeaseItem({ description, value: 50 });
  const guarantee = (...sponsors: string[]): Lease['guarantee'] => ({
    ...known.guarantee,
    sponsors: sponsors.map((db_id) => ({ db_id })),
  });
  const { edit, clashes } = merge(
    { items: [...known.items, item('Água')], tenants: tenants('1', '2', '3*'), guarantee: guarantee('8') },
    { items: [...known.items, item('Gás')], tenants: tenants('1', '2*', '4'), guarantee: guarantee('9') },
  );
  // The colleague's new lines come before the user's, here and for the people below.
  expect(edit.items!.map(({ description }) => description)).toEqual(['IRRF - Bia', 'Luz', 'Gás', 'Água']);
  // Both have moved the payer away from '1', the colleague to '2' and the user to '3'. The user's
  // choice wins without a clash.
  expect(edit.tenants).toEqual(tenants('1', '2', '4', '3*'));
  expect(edit.guarantee!.sponsors.map(({ db_id }) => db_id)).toEqual(['9', '8']);
  expect(clashes).toEqual([]);
});

it('keeps the payer whom a colleague has chosen, unless the user has chosen one too', () => {
  const theirs = { tenants: tenants('1', '2*') };
  // The user's list still has the payer of `known`, '1', so that is no choice of the user and the
  // colleague's '2' stays.
  expect(merge({ tenants: tenants('1*', '2', '3') }, theirs).edit.tenants).toEqual(tenants('1', '2*', '3'));
  expect(merge({ tenants: tenants('1', '2', '3*') }, theirs).edit.tenants).toEqual(tenants('1', '2', '3*'));
});

it("merges the payout's day with a colleague's guarantee, and names what excludes each other", () => {
  const { onlending, onlending_charge, create_onlending_item, guaranteed } = known;
  const payout = { onlending, onlending_charge, create_onlending_item, guaranteed };
  const later = { ...payout, onlending_charge: true, onlending: { ...onlending, amount_days: 5 } };
  const theirs = { ...payout, guaranteed: true, create_onlending_item: true };
  // Only the colleague has changed the kind, from not guaranteed to guaranteed, so the fields are
  // merged one by one. The user's 5 days stay, but `onlending_charge` goes back to false, since a
  // guaranteed rent excludes it.
  expect(merge(later, theirs)).toMatchObject({
    edit: { ...theirs, onlending_charge: false, onlending: { amount_days: 5 } },
    clashes: [],
  });
  // Now the user has changed the type and the colleague the guarantee. These are two different new
  // kinds, so the user's payout is taken as a whole and a single clash names the group.
  const onReceipt = { ...payout, onlending: { ...onlending, onlending_type: 'automatic_on_receipt' as const } };
  expect(merge(onReceipt, theirs)).toMatchObject({ edit: onReceipt, clashes: [{ member: 'onlending' }] });
});

// Only 'a' is a clash, as both have changed that share. The added shares of 'b' and 'c' are 50 and
// 60, which exceed 100 even without it.
it('finds shares of two people that no longer add up', () => {
  const theirs = payees({ a: 50, b: 50 });
  expect(merge({ beneficiaries: payees({ a: 40, c: 60 }) }, { beneficiaries: theirs })).toMatchObject({
    clashes: ['a'],
    addUp: false,
  });
  expect(merge({ beneficiaries: known.beneficiaries }, { beneficiaries: theirs })).toMatchObject({
    edit: { beneficiaries: theirs },
    addUp: true,
  });
  // The `db_id` must be that of `known`: owners are merged only if the lease still has the same
  // property. The user's 'c' with 100 and the colleague's new 'b' with 50 are too much together.
  const property = { db_id: '7', owners: owners({ a: 50, b: 50 }) };
  expect(merge({}, { property }, owners({ c: 100 })).addUp).toBe(false);
  expect(merge({}, {}, owners({ c: 100 })).addUp).toBe(true);
});

it("doesn't take a contact's data for a colleague's change", () => {
  const [ana, bia] = tenants('1*', '2') as [LeaseTenant, LeaseTenant];
  const own = [
    { ...ana, payer: false, cpf: '9' },
    { ...bia, payer: true },
  ];
  // The latest contact data is laid over all three copies before they are compared, while each
  // copy keeps its own `payer`. So Ana's `cpf` and name don't count as changes, and only the
  // user's move of the payer remains.
  const { edit, clashes } = merge({ tenants: own }, { tenants: [{ ...ana, cpf: '9', name: 'Ana Lima' }, bia] });
  expect(edit.tenants!.map(({ payer }) => payer)).toEqual([false, true]);
  expect(clashes).toEqual([]);
});

// With 'credpago' the kind stays and the guarantees are merged; with 'none' the user's guarantee
// replaces the stored one as a whole. The two paths compare sponsors in different places, and
// neither may report the new e-mail.
it.each(['none', 'credpago'] as const)(
  "doesn't take a sponsor's data for a colleague's change, with %s next",
  (kind) => {
    const guarantee = { ...known.guarantee, guarantee_type: 'credpago' as const };
    const [before, latest] = [{ db_id: '8' }, { db_id: '8', email: 'a@b.c' }].map((sponsor) => ({
      ...known,
      guarantee: { ...guarantee, sponsors: [sponsor] },
    }));
    const edit = { db_id: '1', guarantee: { ...guarantee, guarantee_type: kind } };
    const clashes: string[] = [];
    expect(overLatest({ edit, owners: undefined }, before!, latest!, clashes).edit).toEqual(edit);
    expect(clashes).toEqual([]);
  },
);
