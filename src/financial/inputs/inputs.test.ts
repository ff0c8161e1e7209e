/*
 * Checks the rules that decide who receives money, and the behaviour of the inputs for tags,
 * attachments, banks and periods. The pure functions are called directly with tables of cases.
 * Components are created through `show`, which sets their inputs and waits until they are stable,
 * and the tests then read the resulting entry from the `transaction` model. Server replies are
 * replaced by observables that the tests control.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject, throwError } from 'rxjs';
import { newBankAccount } from '#contacts/contact';
import { ContactsService } from '#contacts/contacts.service';
import { ContactEditor } from '#contacts/inputs/contact-editor.service';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { Device } from '#platform/device/device';
import { type EntryAttachment, EntryAttachmentsService } from '../entry-attachments.service';
import { TransactionFormTypeEnum } from '../financial-enums';
import { type FinancialTransaction, fillFinancialTransaction } from '../financial-transaction';
import { FinancialTransactionsService } from '../financial-transactions.service';
import { BankSelectComponent } from '../pickers/bank-select.component';
import { TransactionFileInputComponent } from './attachments-box';
import { chooseBankAccount, withCounterpart } from './counterpart';
import { LandlordPixComponent } from './landlord-pix.component';
import { periodOf, shiftPeriod } from './period';
import { TransactionTagsInputComponent } from './transaction/transaction-tags-input.component';

/**
 * Builds an expense with a fixed due date; fields in `more` override these defaults.
 */
const entry = (more: Partial<FinancialTransaction> = {}): FinancialTransaction =>
  fillFinancialTransaction({ transaction_type: 'expense', due_date: '2026-03-01', ...more });

/**
 * Creates a component with its inputs set before the first rendering, as required inputs need a
 * value by then.
 */
async function show<T>(component: Type<T>, inputs: object, ...providers: object[]): Promise<ComponentFixture<T>> {
  // Empty objects satisfy the injections of services that the tests don't call. The test's own
  // `providers` come later in the list, so they win for the same token.
  const unused = [Navigation, Screen, Device, PlatformService, ContactEditor].map((provide) => ({
    provide,
    useValue: {},
  }));
  TestBed.configureTestingModule({ providers: [provideTranslateService(), unused, providers] });
  const fixture = TestBed.createComponent(component);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  return fixture;
}

describe('who gets the money', () => {
  const ana = { db_id: '1', type: 'person', name: 'Ana' };
  const chosen = { contact: ana, account_credit: { db_id: '9', name: 'Itaú' }, pix_key: 'ana@x.br', qrcode: 'code' };
  // What must be left after the payee has changed: no bank account, no Pix key and no code.
  const gone = { account_credit: null, pix_key: '', qrcode: '' };

  // The payee is compared by type and key, so `organization:1` differs from `person:1`, while a
  // copy of the same person changes nothing. For income only the account is checked, as it belongs
  // to the agency and must survive.
  it.each([
    ['another person', 'expense', { ...ana, db_id: '2' }, gone],
    ['an organization with the same key', 'expense', { ...ana, type: 'organization' }, gone],
    ['nobody', 'transference', null, gone],
    ['the same person', 'expense', { ...ana }, chosen],
    ['another payer, whose money reaches the same account', 'income', null, { account_credit: chosen.account_credit }],
  ] as const)('after choosing %s', (_, transaction_type, contact, expected) => {
    expect(withCounterpart(entry({ ...chosen, transaction_type }), contact)).toMatchObject({ ...expected, contact });
  });

  // Two accounts that differ only in id and account number, so their names are `Itaú (01, 1)` and
  // `Itaú (01, 2)`.
  const bankData = ['1', '2'].map((id) => ({ ...newBankAccount(), id, bank_name: 'Itaú', agency: '01', account: id }));
  // Null means that nothing was chosen yet, while an empty name is a choice of no account and must
  // not be replaced by the first one. A name without a key is matched against the names of the
  // accounts read.
  it.each([
    ['the first for a new entry', null, false, { db_id: '1', name: 'Itaú (01, 1)' }],
    ['none for a stored one', null, true, { name: '' }],
    ['none once that was chosen', { name: '' }, false, { name: '' }],
    ['the one that a name stands for', { name: 'Itaú (01, 2)' }, true, { db_id: '2', name: 'Itaú (01, 2)' }],
  ])('the bank account is %s', (_, before, editing, expected) => {
    expect(chooseBankAccount(before, bankData, editing)).toEqual(expected);
  });

  // A new entry takes the contact's default key, even over one already set. A stored entry keeps
  // `stored` when it is opened, but loses it once the contact changes, and no default key replaces
  // it.
  it.each([
    [TransactionFormTypeEnum.New, '1@x.br', '2@x.br'],
    [TransactionFormTypeEnum.Edit, 'stored', ''],
  ])('the Pix key in mode %i is %s, and "%s" for the next contact', async (formType, first, second) => {
    const getContactWs = (_: string, id: string): unknown =>
      of({ contact: { pix: [{ pix_key: `${id}@x.br`, pix_key_type: 'email', default: true }] } });
    const inputs = {
      transaction: entry({ payment_method: 'Pix', pix_key: 'stored' }),
      contactId: 1,
      contactType: 'person',
      formType,
    };
    const box = await show(LandlordPixComponent<FinancialTransaction>, inputs, {
      provide: ContactsService,
      useValue: { getContactWs },
    });
    expect(box.componentInstance.transaction().pix_key).toBe(first);
    // Changes only the id, which is enough to make the box forget the former contact and read the
    // next one.
    box.componentRef.setInput('contactId', 2);
    await box.whenStable();
    expect(box.componentInstance.transaction().pix_key).toBe(second);
  });
});

it('keeps the tags of a record where the agency knows none, and offers nothing as a tag that is none', async () => {
  const box = await show(TransactionTagsInputComponent<FinancialTransaction>, {
    transaction: entry({ tags: ['a'] }),
    tags: [],
  });
  const input = (box.nativeElement as HTMLElement).querySelector('input')!;
  // Types a text, then sends the keys one by one, and returns the tags as they stand after
  // rendering.
  const press = async (text: string, ...keys: string[]): Promise<readonly string[]> => {
    input.value = text;
    input.dispatchEvent(new Event('input'));
    for (const key of keys) input.dispatchEvent(new KeyboardEvent('keydown', { key }));
    await box.whenStable();
    return box.componentInstance.transaction().tags;
  };
  // With no known tags, the arrow key has nothing to select, so Enter on an empty field must add
  // nothing.
  expect(await press('', 'ArrowDown', 'Enter')).toEqual(['a']);
  // The space becomes a hyphen, and entering the same text again must not add a second
  // `casa-nova`.
  expect(await press('casa nova', 'Enter')).toEqual(['a', 'casa-nova']);
  expect(await press('casa nova', 'Enter')).toEqual(['a', 'casa-nova']);
  // Backspace edits the text while there is some; only in an empty field does it remove the last
  // tag.
  expect(await press('x', 'Backspace')).toEqual(['a', 'casa-nova']);
  expect(await press('', 'Backspace')).toEqual(['a']);
});

it('lets a save wait for uploads, keeps their order, and gives back a file that was not deleted', async () => {
  // One subject per file, picked by the file name `0` or `1`, lets the test finish the uploads in
  // an order of its choice.
  const uploads = [new Subject<Partial<EntryAttachment>>(), new Subject<Partial<EntryAttachment>>()];
  const uploadAttachment = ({ name }: EntryAttachment): unknown => uploads[Number(name)];
  const { componentInstance: box } = await show(
    TransactionFileInputComponent,
    { transaction: entry() },
    { provide: FinancialTransactionsService, useValue: { uploadAttachment } },
    { provide: EntryAttachmentsService, useValue: { delete: () => throwError(() => new Error('no')) } },
  );
  const states = (): unknown => box.transaction().attachments.map(({ name, status }) => `${name} ${status}`);
  box.onFileHandle([new File([''], '0'), new File([''], '1')]);
  // Called while both uploads are still open, so it can't settle before the two replies below.
  const settled = box.whenSettled();
  // The second file finishes first, yet it must stay second in the list.
  uploads[1]!.next({ attachment_id: '7', name: '1' });
  uploads[0]!.error(new Error('lost'));
  expect(await settled).toBe(false);
  expect(states()).toEqual(['0 error', '1 uploaded']);
  // The user saves a moment later.
  expect(await box.whenSettled()).toBe(false);
  // The loop runs over the array as it was before the removals, since each removal puts a new
  // array into the entry. File `0` has no key and leaves the list without a request; the deletion
  // of file `1` fails, so it returns.
  for (const file of box.transaction().attachments) await box.removeFile(file);
  expect([states(), await box.whenSettled()]).toEqual([['1 uploaded'], true]);
});

it('brings banks back only when the search is emptied', async () => {
  const bankList = [{ code: '341', name: 'Itaú' }, { code: '077', name: 'Inter' }, { name: 'Caixa' }];
  // An empty template leaves only the class to test, without rendering its child components.
  TestBed.overrideTemplate(BankSelectComponent, '');
  const { componentInstance: picker } = await show(BankSelectComponent, { bankList });
  // The same picker handles the texts in turn, so their order matters. After `ITAU`, a lone `i`
  // keeps the former result although all three names contain that letter, and only the empty text
  // brings all banks back. `07` finds Inter by its code.
  const found = ['i', 'ITAU', 'i', '', '07'].map((text) =>
    picker
      .find()(text)
      .map(({ value }) => value!.name),
  );
  const all = ['Itaú', 'Inter', 'Caixa'];
  expect(found).toEqual([all, ['Itaú'], ['Itaú'], all, ['Inter']]);
});

// Starts from the last day of a 31-day month, so a step to February must end on the 28th. The week
// of 2026-03-31 begins on Sunday the 29th, and whole months move by months rather than by a number
// of days.
it.each([
  ['this_month', -1, '2026-02-01', '2026-02-28'],
  ['last_three_months', -1, '2025-10-01', '2025-12-31'],
  ['current_year', 1, '2027-01-01', '2027-12-31'],
  ['this_week', 1, '2026-04-05', '2026-04-11'],
  ['today', 1, '2026-04-01', '2026-04-01'],
] as const)('steps from %s by %i', (kind, step, start_at, end_at) => {
  expect(shiftPeriod(periodOf(kind, '2026-03-31'), step)).toEqual({ start_at, end_at });
});
