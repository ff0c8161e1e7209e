/*
 * Checks how `sharesOf` divides rent, invoice items and the agency's fee between two landlords
 * with equal halves. The table covers a rent of 1,000 with varying items and fee terms, and a
 * separate test covers rent that goes back. Expected shares name only the fields that matter to a
 * case, since `toMatchObject` ignores the others, but both landlords must be present and in order.
 */
import { fillInvoiceItem, type InvoiceItem } from '#invoices/invoice';
import { type FeeTerms, type LandlordShare, sharesOf } from './landlord-shares.ts';

const halves = ['1', '2'].map((db_id) => ({ db_id, percentage: 50 }));
const tenth = { percent: 10, amount: 0 };
/**
 * A positive value of this kind adds to the landlords' items, as the 400 in the first case.
 */
const passedOn = fillInvoiceItem({ behavior: 'charge_tenant_and_onlend' });
/**
 * A negative value of this kind lowers the landlords' items: −100 becomes −50 for each half.
 */
const borne = fillInvoiceItem({ behavior: 'credit_tenant_and_charge_landlord' });
/**
 * Adds an item to the amount on which the fee is taken.
 */
const withFee = { charge_management_fee: true };

it.each<[string, Partial<InvoiceItem>[], FeeTerms, Partial<LandlordShare>[]]>([
  // (500 + 400) × 10 % = 90, and 500 × 10 % = 50
  [
    'takes the fee of each landlord on what is theirs',
    [{ ...passedOn, ...withFee, value: 400, landlords: ['1'] }],
    tenth,
    [
      { rent: 500, items: 400, fee: 90 },
      { rent: 500, items: 0, fee: 50 },
    ],
  ],
  // 100 / 2 for each, or 100 for one
  ['has all landlords bear a repair', [{ ...borne, value: -100 }], tenth, [{ items: -50 }, { items: -50 }]],
  [
    'has one bear what concerns nobody else',
    [{ ...borne, value: -100, landlords: ['2'] }],
    tenth,
    [{ items: 0 }, { items: -100 }],
  ],
  // 1,000 × 10 % = 100 without the discount; (1,000 − 100) × 10 % = 90 with it
  [
    'lowers the fee by a punctuality discount only once that is earned',
    [{ ...borne, ...withFee, value: -100, until_due_date: true }],
    tenth,
    [
      { fee: 50, discount: 50, fee_discount: 5 },
      { fee: 50, discount: 50, fee_discount: 5 },
    ],
  ],
  // The agency gets all 1,000; the landlords still pay the repair.
  [
    'takes a first rent that is all fee',
    [{ ...borne, value: -60 }],
    { percent: 0, amount: 1000 },
    [
      { rent: 500, items: -30, fee: 500 },
      { rent: 500, items: -30, fee: 500 },
    ],
  ],
  [
    'tells withheld tax apart',
    [{ ...borne, description: 'IRRF - Otávio', value: -80, landlords: ['1'] }],
    tenth,
    [
      { items: 0, withheld: 80 },
      { items: 0, withheld: 0 },
    ],
  ],
])('%s', (_, items, fee, shares) => {
  expect(sharesOf(1000, items.map(fillInvoiceItem), halves, fee)).toMatchObject(shares);
});

it('returns the fee on rent that the landlords give back', () => {
  // −300 × 10 % = −30; the tenant's new lock is the agency's
  const lock = fillInvoiceItem({ value: 500 });
  // −300 / 2 = −150 for each landlord, and 10 % of that is −15. The item of 500 has no `behavior`
  // of its own and must leave `items` at 0.
  expect(sharesOf(-300, [lock], halves, tenth)).toMatchObject([
    { rent: -150, items: 0, fee: -15 },
    { rent: -150, items: 0, fee: -15 },
  ]);
});
