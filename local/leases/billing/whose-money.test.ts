import { fillInvoiceItem, type InvoiceItem } from '#invoices/invoice';
import { fillLease, type LeaseTermination } from '#leases/lease';
import { fillLeaseItem } from '#leases/lease-item';
import type { StoredLease } from '../lease-records.ts';
import { type FeeTerms, type LandlordShare, sharesOf } from './landlord-shares.ts';
import { partOfEnd } from './last-invoices.ts';

const halves = ['1', '2'].map((db_id) => ({ db_id, percentage: 50 }));
const tenth = { percent: 10, amount: 0 };
const passedOn = fillInvoiceItem({ behavior: 'charge_tenant_and_onlend' });
const borne = fillInvoiceItem({ behavior: 'credit_tenant_and_charge_landlord' });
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
  expect(sharesOf(-300, [lock], halves, tenth)).toMatchObject([
    { rent: -150, items: 0, fee: -15 },
    { rent: -150, items: 0, fee: -15 },
  ]);
});

const insurance = { description: 'Seguro', value: 79.65, recurrent: true, repeat_index: 3, repeat_total: 12 };
const taxes = { description: 'IPTU', value: 100, behavior: 'charge_tenant_and_real_estate_manage' } as const;

it.each<[string, number[], Partial<LeaseTermination>, [rent: number, insurance?: number, taxes?: number][]]>([
  // 10 installments of 79.65 for the insurer and a bill of 100: 3,307.80 − 796.50 − 100 = 2,411.30
  ['what is the insurer’s and the city’s apart from the rent', [3307.8], {}, [[2411.3, 796.5, 100]]],
  // 796.50 / 2 = 398.25; 100 / 2 = 50; 1,000 − 448.25 = 551.75
  [
    'the same in each of several parts',
    [1000, 1000],
    {},
    [
      [551.75, 398.25, 50],
      [551.75, 398.25, 50],
    ],
  ],
  // 448.25 of 896.50 were waived: half of each item
  ['less for items only after all rent was waived', [448.25], {}, [[0, 398.25, 50]]],
  // 10 of April's 30 days are paid back: −3,000 × 10 / 30 = −1,000 … of which 896.50 + 200 of a fine are kept
  [
    'rent that was paid ahead as the landlords’ to give back',
    [96.5],
    { move_out_date: '2026-04-20' },
    [[-800, 796.5, 100]],
  ],
  ['a fine alone where nobody has moved in', [500], { move_out_date: '2026-02-20' }, [[500]]],
])('bills %s at the end of a lease', (_, values, termination, expected) => {
  const installments = values.map((value) => ({ value, due_date: '2026-05-01', description: '', invoice_id: null }));
  const lease = {
    ...fillLease({
      start_at: '2026-03-01',
      value: 3000,
      next_invoice_start_at: '2026-05-01',
      items: [insurance, taxes].map(fillLeaseItem),
    }),
    readjustments: [],
    termination: { ...fillLease().termination, move_out_date: '2026-04-30', installments, ...termination },
  } as unknown as StoredLease;
  expect(
    values.map((__, place) => {
      const { rent, items } = partOfEnd(lease, place);
      return [rent, ...items.map((item) => item.value)];
    }),
  ).toEqual(expected);
});

it('returns the cleaning from the agency to guests who never came, and the nights minus a fine from the landlords', () => {
  const parts = (value: number, invoice_id: string | null): object[] => [{ value, invoice_id, due_date: '2026-05-01' }];
  const items = [
    { description: 'Limpeza', value: 150 },
    { description: 'Devolução: Limpeza', value: -150, behavior: 'credit_tenant' as const },
  ];
  const stay = {
    ...fillLease({ start_at: '2026-05-10T14:00:00.000Z', value: 1000, items: items.map(fillLeaseItem) }),
    termination: { ...fillLease().termination, move_out_date: '2026-04-30', installments: parts(-950, null) },
    vacation_rental_receipt_option: { method: 'in_cash', installments: parts(1000, '9') },
  } as unknown as StoredLease;
  const { rent, items: returned } = partOfEnd(stay, 0, 'pt-BR', ['Devolução: Limpeza']);
  expect([rent, returned.map((item) => item.value)]).toEqual([-800, [-150]]);
});
