import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import type { PixKey } from '#contacts/contact';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { IntegrationsService } from '#integrations/integrations.service';
import { fillLeaseItem, type LeaseItem } from '../lease-item';
import type { Day } from '#core/dates/day';
import { chosenAfter } from './accounts/accounts';
import { endAfterMove, referenceBounds } from './items/invoice-reference';
import { withTicks } from './cards/checklist';
import { billDate, editItem, itemFaults } from './items/item-rules';
import { withOnePayer } from './parties/parties';
import { WhatsAppCheck } from './parties/whatsapp-check.service';

/**
 * A valid item worth 90, so each row of a table names only the fields that matter to it.
 */
const item = (more: Partial<LeaseItem> = {}): LeaseItem => fillLeaseItem({ description: 'IPTU', value: 90, ...more });
/**
 * The behavior and due date that turn an item into a managed bill in the tests below.
 */
const bill = { behavior: 'charge_tenant_and_real_estate_manage', due_date: '2026-03-02' } as const;

// Only the first fault is compared, and undefined stands for an item without faults. The due date
// 2026-03-02, thirty days before the given 2026-04-01, still passes, while the day before it is a
// fault. A recurrent item with the action PUT is exempt from that, but one with POST is not.
it.each<[Partial<LeaseItem>, string | undefined]>([
  [{ description: ' ' }, 'missing_item_description'],
  [{ description: '', action: 'DELETE' }, undefined],
  [{ value: 0 }, 'item_value_higher_zero'],
  [{ value: 0, description: 'IRRF - Helena' }, undefined],
  [{ recurrent: true, repeat_index: 3, repeat_total: 2 }, 'item_repeat_index_must_be_less'],
  [{ recurrent: true, repeat_index: 1, repeat_total: 0 }, 'item_repeat_total_higher_zero'],
  [{ recurrent: true, repeat_index: 0, repeat_total: 2 }, 'item_repeat_index_higher_zero'],
  [bill, undefined],
  [{ ...bill, due_date: '2026-03-01' }, 'lease_item_managed_due_date_invalid'],
  [{ ...bill, due_date: '2026-03-01', recurrent: true, action: 'POST' }, 'lease_item_managed_due_date_invalid'],
  [{ ...bill, due_date: '2026-03-01', recurrent: true, action: 'PUT' }, undefined],
  [{ ...bill, autopay_on_due_date: true }, 'lease_item_auto_pay_not_contact'],
  [{ ...bill, autopay_on_due_date: true, contact: { name: 'Enel' } }, 'lease_item_auto_pay_not_bar_code'],
])('an item with %o has the fault %s', (more, message) =>
  expect(itemFaults(item(more), '2026-04-01')[0]?.message).toBe(message),
);

// Each row holds the item before, the edit, whether the value is spread over the repeats, and the
// fields to expect; others aren't compared. Credits are stored as negative values, so 90 becomes
// -90 when the behavior changes, and a typed 70 becomes -70. With spreading, 90 over 4 repeats
// gives a `repeat_value` of 22.5. Flags that don't fit the new behavior are switched off.
it.each<[Partial<LeaseItem>, Partial<LeaseItem>, boolean, Partial<LeaseItem>]>([
  [{}, { behavior: 'credit_tenant' }, false, { value: -90, repeat_value: -90, action: 'PUT' }],
  [{ behavior: 'credit_tenant', value: -90, action: 'POST' }, { value: 70 }, false, { value: -70, action: 'POST' }],
  [
    { behavior: 'credit_tenant', value: -90, until_due_date: true },
    { behavior: 'charge_tenant' },
    false,
    { value: 90, until_due_date: false },
  ],
  [{ ...bill, autopay_on_due_date: true }, { behavior: 'charge_tenant' }, false, { autopay_on_due_date: false }],
  [
    {
      ...{ behavior: 'credit_tenant_and_charge_landlord', value: -90 },
      ...{ charge_management_fee: true, include_in_dimob: true },
    },
    { behavior: 'credit_tenant' },
    false,
    { value: -90, charge_management_fee: false, include_in_dimob: false },
  ],
  [{}, { recurrent: true }, false, { repeat_total: 0, repeat_value: 90 }],
  [{ recurrent: true }, { repeat_total: 4 }, true, { value: 90, repeat_value: 22.5 }],
  [{ recurrent: true, repeat_total: 4 }, { recurrent: false }, true, { repeat_total: 1, repeat_value: 90 }],
])('an item with %o, edited by %o', (before, changes, spread, after) =>
  expect(editItem(item(before), changes, spread)).toMatchObject(after),
);

// The next invoice is due on 2026-05-05. A new bill that starts on 2026-07-06 has just missed the
// 5th of July, so it is due on 2026-08-05. A bill due on the 12th keeps that day when its start
// moves, and goes back to 2026-05-12 when the start is removed. A date set by hand is taken as it
// is.
it.each<[string, Partial<LeaseItem>, Partial<LeaseItem>, Day]>([
  ['new is due with the next invoice', {}, bill, '2026-05-05'],
  ['new begins later', { start_date: '2026-07-06' }, bill, '2026-08-05'],
  ['now begins later', { ...bill, due_date: '2026-05-12' }, { start_date: '2026-07-05' }, '2026-07-12'],
  [
    'no longer begins later',
    { ...bill, due_date: '2026-07-12', start_date: '2026-07-01' },
    { start_date: null },
    '2026-05-12',
  ],
  ['gets another due date', bill, { due_date: '2026-04-20' }, '2026-04-20'],
])('a bill that %s', (_, before, changes, due) => {
  // `billDate` compares the item before and after the edit, so it needs both.
  const edited = editItem(item(before), changes);
  expect(billDate(item(before), edited, '2026-05-05')).toBe(due);
});

// Without a place, the first payer stays, or the first contact becomes one if there is none. With
// a place, the contact at that index, counted from 0, becomes the only payer.
it.each([
  [[false, false], undefined, [true, false]],
  [[false, true, true], undefined, [false, true, false]],
  [[true, false], 1, [false, true]],
])('leaves one payer of %o', (before, place, after) => {
  const contacts = before.map((payer) => ({ payer }));
  expect(withOnePayer(contacts, place).map(({ payer }) => payer)).toEqual(after);
});

it('keeps a moved period in order', () => {
  const terms = { opened: { startAt: '2026-03-01', endAt: '2026-03-31' }, startAt: '2026-03-10', today: '2026-03-20' };
  // The start may go back to that of the opened period, 2026-03-01, but the end can't precede the
  // moved start, 2026-03-10. Due dates run from today to three years later.
  expect(referenceBounds({ ...terms, free: false })).toMatchObject({
    ...{ startAtMin: '2026-03-01', endAtMin: '2026-03-10', dueDateMin: '2026-03-20', dueDateMax: '2029-03-20' },
  });
  // With true, the end stays while the start is still before it. A start after it, 2026-04-10,
  // moves the end to 2026-05-09, which makes a full month. With false, the end is set to a full
  // month even though the old one would still fit.
  expect([
    endAfterMove('2026-03-10', '2026-03-31', true),
    endAfterMove('2026-04-10', '2026-03-31', true),
    endAfterMove('2026-03-10', '2026-03-31', false),
  ]).toEqual(['2026-03-31', '2026-05-09', '2026-04-09']);
});

// The last column lists, in order, what the user gets to see. An empty string means that the
// notice was ready and nothing was opened.
it.each([
  ['ready', { admin: false, ready: true }, true, ''],
  ['declined', { admin: true, agrees: false }, false, 'question'],
  ['set up in the form', { admin: true, agrees: true }, false, 'question form'],
  ['not for this user to set up', { admin: false }, false, 'alert form'],
])('a WhatsApp notice that is %s', async (_, given, staysOn, shown) => {
  const { admin, ready = false, agrees = false } = given as Record<string, boolean>;
  const seen: string[] = [];
  // Makes a stub that records its name when it is called and then resolves to the given value, or
  // to undefined if there is none.
  const answer = (what: string, value?: boolean) => () => (seen.push(what), Promise.resolve(value));
  const entry = (): object => ({ active: true, admin, send_invoice_to_tenant: ready });
  TestBed.configureTestingModule({
    providers: [
      { provide: IntegrationsService, useValue: { getIntegrations: () => of({ whatsapp: entry() }) } },
      { provide: Dialogs, useValue: { confirm: answer('question', agrees), alert: answer('alert') } },
      { provide: Navigation, useValue: { openModal: answer('form') } },
    ],
  });
  expect(await TestBed.inject(WhatsAppCheck).activeIntegration('send_invoice_to_tenant')).toBe(staysOn);
  expect(seen.join(' ')).toBe(shown);
});

// Only the call with true as its third argument asks the user about the missing integration; the
// other returns true silently. The single `confirm` at the end proves that. Navigation is an empty
// object, so trying to open a form after the refusal would throw.
it('offers to set up a missing WhatsApp integration before an invoice is sent', async () => {
  const confirm = vi.fn(() => Promise.resolve(false));
  TestBed.configureTestingModule({
    providers: [
      { provide: IntegrationsService, useValue: { getIntegrations: () => of({}) } },
      { provide: Dialogs, useValue: { confirm } },
      { provide: Navigation, useValue: {} },
    ],
  });
  TestBed.inject(PermissionStoreService).learnRules({ admin: true });
  const check = TestBed.inject(WhatsAppCheck);
  expect(await check.activeIntegration('send_invoice_to_tenant')).toBe(true);
  expect(await check.activeIntegration('send_invoice_to_tenant', false, true)).toBe(false);
  expect(confirm).toHaveBeenCalledOnce();
});

it("saves a tick on the steps as they are stored, with a colleague's", () => {
  const steps = (...ticked: string[]) =>
    ['Vistoria', 'Chaves', 'Contas'].map((name) => ({ name, checked: ticked.includes(name) }));
  // The arguments are the stored steps, those the user started from and those after the edit. The
  // user swapped Vistoria for Chaves, so these two change, while the colleague's tick on Contas,
  // which the user never saw, survives.
  expect(withTicks(steps('Vistoria', 'Contas'), steps('Vistoria'), steps('Chaves'))).toEqual(steps('Chaves', 'Contas'));
  // With nothing stored yet, the user's steps are taken whole.
  expect(withTicks([], steps(), steps('Chaves'))).toEqual(steps('Chaves'));
});

it('chooses the account that was just added to the contact, and else keeps the choice', () => {
  const key = (pix_key: string): PixKey => ({ pix_key, pix_key_type: 'email', default: false });
  const [ana, rui] = [key('ana@a.exemplo'), key('rui@a.exemplo')];
  // The first key is built anew in the second list, so it is equal to `ana` but not the same
  // object. Accounts must therefore be matched by content, or it would count as added too.
  expect(chosenAfter([ana], [key('ana@a.exemplo'), rui], ana)).toBe(rui);
  // The choice is returned as it is in the new list, here with its changed `default`. If it is
  // gone from there, as in the next case, nothing is chosen.
  expect(chosenAfter([ana, rui], [ana, { ...rui, default: true }], rui)).toMatchObject({ ...rui, default: true });
  expect(chosenAfter([ana, rui], [ana], rui)).toBeUndefined();
});
