/*
 * Tests LeaseFees together with the real LeaseDraft, while the current day and the agency's
 * integrations are stubs. Each test opens a lease, changes the draft or calls the service, and
 * compares the list that shown() builds. Changes to the draft need TestBed.tick() before the
 * result is read, because the watchers run only then; calls to the service write at once.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Dates } from '#core/dates/dates.service';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { fillLease, type Lease } from '../../lease';
import { ManagementFeeField } from '../../lease-enums';
import { LeaseDraft } from '../lease-draft.service';
import { LeaseFees } from './lease-fees.service';

/**
 * Both percentages fit a rent of 3,000, so a test starts without a difference to correct.
 */
const management_fee = {
  ...fillLease().management_fee,
  ...{ percent: 10, value: 300, first_rent_value: 3000, first_rent_percent: 100 },
};
const parts = (...values: number[]): Lease['first_rental_installment'] =>
  values.map((value) => ({ value, invoice_id: null }));

let draft: LeaseDraft;
let fees: LeaseFees;

function open(lease: Partial<Lease>): void {
  TestBed.configureTestingModule({
    providers: [
      ...[LeaseDraft, LeaseFees, { provide: Dates, useValue: { today: () => '2026-03-01' } }],
      { provide: AgencyIntegrations, useValue: { pjBankAccountType: signal(undefined) } },
    ],
  });
  [draft, fees] = [TestBed.inject(LeaseDraft), TestBed.inject(LeaseFees)];
  // The lease has to be open before start(), which reads once whether it is new.
  draft.open(fillLease({ value: 3000, management_fee, ...lease }));
  fees.start();
  TestBed.tick();
}

function change(changes: Partial<Lease>): void {
  draft.change(changes);
  TestBed.tick();
}

/** The regular fee, the one on the first rent with its percentage, and its installments. */
function shown(): unknown[] {
  const { management_fee: fee, first_rental_installment } = draft.lease();
  return [
    fee.value,
    fee.first_rent_value,
    fee.first_rent_percent,
    ...first_rental_installment.map(({ value }) => value),
  ];
}

it.each<[string, Partial<Lease>, unknown[]]>([
  ['follows the rent of a new lease', {}, [330, 3300, 100]],
  ['stays in a stored one', { db_id: '1' }, [330, 3000, 90.909091]],
  [
    'keeps its installments',
    { db_id: '1', first_rental_installment: parts(2000, 1000) },
    [330, 3000, 90.909091, 2000, 1000],
  ],
  ['stays once it is billed', { db_id: '1', has_invoice: true }, [330, 3000, 100]],
])('the fee on the first rent %s', (_, lease, after) => {
  open(lease);
  change({ value: 3300 });
  expect(shown()).toEqual(after);
});

// Choosing two installments fixes the fee at 3,000, so the higher rent moves only its percentage:
// 3,000 of 3,300 is 90.909091. The equal parts are split again for 3,300, but no longer after one
// of them was typed.
it('keeps what the user has typed in a new lease', () => {
  open({});
  fees.setInstallmentsAmount(2);
  change({ value: 3300 });
  expect(shown()).toEqual([330, 3000, 90.909091, 1500, 1500]);
  fees.set(ManagementFeeField.FirstRentValue, 3300);
  expect(shown()).toEqual([330, 3300, 100, 1650, 1650]);
  fees.setInstallment(0, 2000);
  fees.set(ManagementFeeField.FirstRentValue, 3000);
  expect(shown()).toEqual([330, 3000, 90.909091, 2000, 1650]);
});

// While the lease is running, the amount stays 0 and the regular fee alone follows. Switching
// in_progress off sets off the watcher of the rent, which then takes 100 % of 3,300.
it('is calculated once the lease turns out not to be running yet', () => {
  open({ in_progress: true, management_fee: { ...management_fee, first_rent_value: 0 } });
  change({ value: 3300 });
  expect(shown()).toEqual([330, 0, 100]);
  change({ in_progress: false });
  expect(shown()).toEqual([330, 3300, 100]);
});
