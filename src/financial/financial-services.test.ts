/*
 * Checks the financial services against a simulated HTTP backend: which request each call sends,
 * what it makes of the reply and how it fails. Two tables drive most of it, one for successful
 * calls and one for failures, and both inject the services anew in each test. Separate tests cover
 * the form data of a statement upload, the access level kept from reply headers, the added
 * management fee line and the rules on landlord entries.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { BanksService } from './banks.service';
import type { ConciliationTransaction } from './conciliation';
import { ConciliationService } from './conciliation.service';
import { FinancialAccountsService } from './financial-accounts.service';
import { FinancialCategoriesService } from './financial-categories.service';
import { fillFinancialCategory, type FinancialCategoryList, withManagementFee } from './financial-category';
import { TransactionFormTypeEnum } from './financial-enums';
import { FinancialTransactionsService } from './financial-transactions.service';
import { fillLandlordTransaction } from './landlords/landlord-account';
import { LandlordAccountsService } from './landlords/landlord-accounts.service';
import { LandlordTransactionUtilsService } from './landlords/landlord-transaction-utils.service';
import { LandlordTransactionsService } from './landlords/landlord-transactions.service';

let http: HttpTestingController;
// Runs before each test, so that the services and the permission store come from a module with the
// simulated backend.
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request unexpected, such as a second one sent by the same call.
afterEach(() => http.verify());

/**
 * These records are shared by the rows below. Their key is 7 throughout, which makes it easy to
 * spot in the addresses.
 */
const category = fillFinancialCategory({ db_id: '7', name: 'Marketing', subcategory: 'Placas' });
const entry = fillLandlordTransaction({ landlord_transaction_id: '7', transaction_type: 'income' });
/**
 * The cast lets a line with just a key and an empty list pass as a complete statement line.
 */
const line = { id: '7', transactions: [] } as unknown as ConciliationTransaction;
/**
 * The accent in the name matters: a later test checks that it survives the upload.
 */
const file = new File(['OFX'], 'março.ofx');
const attachment = {
  name: 'nota.pdf',
  file_type: 'application/pdf',
  size: '3 bytes',
  content: new File(['PDF'], 'nota.pdf'),
};
const seven = { db_id: '7' };
/**
 * The list services add an empty list when the reply has no transactions, so the common reply
 * {"db_id":"7"} comes out with this extra field.
 */
const noEntries = { ...seven, transactions: [] };

// Each row gives the method and address without the API's base, the call, the expected result and,
// if it matters, the body. A row without a result expects the parsed reply {db_id: '7'}. The calls
// are wrapped in functions because the table is built before beforeEach has run, when no service
// may be injected yet. Note the two transaction lists: the cash book drops the empty tags, while
// the landlord list still sends an empty page parameter.
it.each<[request: string, ask: () => Observable<unknown>, result?: unknown, body?: object]>([
  ['GET /financial/categories', () => TestBed.inject(FinancialCategoriesService).getList()],
  ['POST /financial/categories', () => TestBed.inject(FinancialCategoriesService).create(category), '7', category],
  ['POST /financial/category/7', () => TestBed.inject(FinancialCategoriesService).update(category), true, category],
  [
    'POST /financial/category/7?action=move_transactions',
    () => TestBed.inject(FinancialCategoriesService).moveTransactions(category, '9'),
    true,
    { ...category, move_transactions_to: '9' },
  ],
  ['DELETE /financial/category/7', () => TestBed.inject(FinancialCategoriesService).delete('7'), true],
  ['GET /banks', () => TestBed.inject(BanksService).getBanks()],
  [
    'GET /financial/accounts?financial_account_page=true',
    () => TestBed.inject(FinancialAccountsService).getAccounts(true),
  ],
  [
    'GET /financial/accounts?financial_account_page=undefined',
    () => TestBed.inject(FinancialAccountsService).getAccounts(),
  ],
  [
    'POST /financial/account/7',
    () => TestBed.inject(FinancialAccountsService).updateAccount({ ...seven, active: false }),
    seven,
    { ...seven, active: false },
  ],
  ['DELETE /financial/account/7', () => TestBed.inject(FinancialAccountsService).deleteAccount(seven), true],
  [
    'GET /financial/transactions?category%5B%5D=Luz%2C%20g%C3%A1s&category%5B%5D=Casa&search_text=a%26b',
    () =>
      TestBed.inject(FinancialTransactionsService).getList({
        category: ['Luz, gás', 'Casa'],
        tags: [],
        search_text: 'a&b',
      }),
    noEntries,
  ],
  [
    'POST /financial/transaction/7',
    () => TestBed.inject(FinancialTransactionsService).update({ transaction_id: '7', paid: true }),
    true,
  ],
  [
    'DELETE /financial/transaction/7?delete_all=true',
    () => TestBed.inject(FinancialTransactionsService).delete('7', { delete_all: 'true' }),
    true,
  ],
  [
    'POST /financial/transaction/attachments?transaction_id=7',
    () => TestBed.inject(FinancialTransactionsService).uploadAttachment(attachment, '7'),
  ],
  ['GET /financial/landlord/account/7', () => TestBed.inject(LandlordAccountsService).get('7')],
  [
    'GET /financial/landlord/account/2/transactions',
    () => TestBed.inject(LandlordTransactionsService).getList('2'),
    noEntries,
  ],
  [
    'GET /financial/landlord/account/2/transactions?status=paid&page=',
    () => TestBed.inject(LandlordTransactionsService).getList('2', { status: 'paid', page: '' }),
    noEntries,
  ],
  [
    'POST /financial/landlord/account/2/transactions',
    () => TestBed.inject(LandlordTransactionsService).create('2', entry),
    true,
    entry,
  ],
  [
    'POST /financial/landlord/account/2/transaction/7',
    () => TestBed.inject(LandlordTransactionsService).update('2', entry),
    true,
    entry,
  ],
  [
    'POST /financial/landlord/account/2/transaction/7?update_all=true',
    () => TestBed.inject(LandlordTransactionsService).update('2', entry, { update_all: 'true' }),
    true,
  ],
  [
    'DELETE /financial/landlord/account/2/transaction/7?confirmed_delete=true',
    () => TestBed.inject(LandlordTransactionsService).delete('2', '7', { confirmed_delete: true }),
    true,
  ],
  [
    'POST /financial/transaction/attachments',
    () => TestBed.inject(LandlordTransactionsService).uploadAttachment(attachment),
  ],
  [
    'DELETE /financial/transaction/attachments?attachment_id=7',
    () => TestBed.inject(LandlordTransactionsService).deleteAttachment('7'),
    true,
  ],
  [
    'GET /financial/account/2/conciliation/transactions?page=1&month=3',
    () => TestBed.inject(ConciliationService).getConciliations('2', { page: 1, month: 3 }),
  ],
  [
    'GET /financial/transactions/conciliation-match?due_date=2026-03-01&value=-5.5',
    () => TestBed.inject(ConciliationService).getConciliationMatch('2026-03-01', -5.5),
  ],
  [
    'POST /financial/account/2/conciliation/transaction/7',
    () => TestBed.inject(ConciliationService).updateConciliationTransaction('2', line),
    seven,
    line,
  ],
  ['POST /financial/account/2/conciliation', () => TestBed.inject(ConciliationService).uploadFile(file, '2'), true],
  [
    'DELETE /financial/account/2/conciliation/transaction/7',
    () => TestBed.inject(ConciliationService).deleteConciliationTransaction('2', line),
    true,
  ],
])('sends %s', (request, ask, result = seven, body) => {
  // Stays undefined if the call never emits, which no row accepts as a result.
  let answer: unknown;
  ask().subscribe((value) => (answer = value));
  // Compares the whole address including the query, so the order and encoding of parameters count
  // too. The request must have been sent by the time subscribe returns, as expectOne looks at once
  // and throws unless exactly one matches.
  const sent = http.expectOne(
    (one) => `${one.method} ${one.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}` === request,
  );
  // The services send JSON as text, so it is parsed before comparing. Rows without a body check
  // the address alone.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(body);
  // The reply is given as text, while many rows expect an object, so the parsing is tested along
  // with the service.
  sent.flush('{"db_id":"7"}');
  expect(answer).toEqual(result);
});

it('sends a statement as one part under its own name', () => {
  TestBed.inject(ConciliationService).uploadFile(file, '2').subscribe();
  const sent = http.expectOne(() => true);
  // Spreading form data yields pairs of part name and value. Comparing the full list also proves
  // that there is no second part.
  const parts = [...(sent.request.body as FormData)];
  expect(parts.map(([name, part]) => [name, (part as File).name])).toEqual([['uploadFile', 'março.ofx']]);
  sent.flush('{}');
});

// The last entry is what the error callback receives. Most callers get a bare false or undefined,
// but a refused deletion keeps the server's message.
it.each<[string, () => Observable<unknown>, unknown]>([
  [
    'a save of a statement line',
    () => TestBed.inject(ConciliationService).updateConciliationTransaction('2', line),
    false,
  ],
  ['a search for matches', () => TestBed.inject(ConciliationService).getConciliationMatch('2026-03-01', 5), undefined],
  ['the banks', () => TestBed.inject(BanksService).getBanks(), undefined],
  ['one account', () => TestBed.inject(FinancialAccountsService).getAccount('7'), undefined],
  [
    'a deleted account',
    () => TestBed.inject(FinancialAccountsService).deleteAccount(seven),
    expect.objectContaining({ message: 'Deletion is not allowed' }),
  ],
])('fails as its callers know it: %s', (_what, ask, failure) => {
  // Starts with a text rather than undefined, because undefined is the expected failure in several
  // rows and a missing error would otherwise pass unnoticed.
  let failed: unknown = 'nothing';
  ask().subscribe({ error: (error: unknown) => (failed = error) });
  http.expectOne(() => true).flush('{"message":"Deletion is not allowed"}', { status: 400, statusText: 'Bad request' });
  expect(failed).toEqual(failure);
});

it("keeps the user's level, and keeps the last one when a reply names none", () => {
  const store = TestBed.inject(PermissionStoreService);
  // Gives undefined, not false, as long as no level is known for the area.
  const may = (): boolean | undefined =>
    store.hasOneDefined({ permission_at: 'lease_management', permissions_needed: ['read_write'] });
  // Landlord transactions keep their level under "lease_management", where the accounts and the
  // cash book use "finances".
  const read = (headers: Record<string, string>): void => {
    TestBed.inject(LandlordTransactionsService).getList('2').subscribe();
    http.expectOne(() => true).flush('{}', { headers });
  };
  // The order of the reads is the point: no level yet, then one from the header, then a reply
  // without a header, which must not erase it.
  read({});
  expect(may()).toBeUndefined();
  read({ 'x-access-level': 'read_write' });
  read({});
  expect(may()).toBe(true);
});

it('adds the management fee to the revenues where it is missing', () => {
  // Hides the statement line of the same name at the top of the file.
  const line = (subcategory: string): ReturnType<typeof fillFinancialCategory> =>
    fillFinancialCategory({ name: 'Receitas', subcategory });
  const list = (...subcategories: string[]): FinancialCategoryList => ({
    expense: {},
    revenue: { Receitas: subcategories.map(line) },
  });
  // Returns just the subcategories of the one category, or undefined if the category doesn't
  // exist.
  const names = (given: FinancialCategoryList): string[] | undefined =>
    withManagementFee(given, 'Receitas', 'Taxa de administração').revenue['Receitas']?.map((one) => one.subcategory);
  // The new line goes to the end, after the existing ones.
  expect(names(list('Outras'))).toEqual(['Outras', 'Taxa de administração']);
  // Names are compared without regard to case and accents, so this spelling counts as present and
  // nothing is added.
  expect(names(list('TAXA DE ADMINISTRACAO'))).toEqual(['TAXA DE ADMINISTRACAO']);
  // Without a revenue category of that name the list comes back as it was; the category itself
  // isn't created.
  expect(names({ expense: {}, revenue: {} })).toBeUndefined();
});

it('distinguishes the types of landlord entries', () => {
  const utils = new LandlordTransactionUtilsService();
  // The same status gives different answers, because a refusal counts for payouts but not for
  // income.
  expect(utils.isOnlendingWithError({ transaction_type: 'onlending', status: 'Recusado' })).toBe(true);
  expect(utils.isOnlendingWithError({ transaction_type: 'income', status: 'Recusado' })).toBe(false);
  // A null operation key counts as missing for a beneficiary's payout, whereas an invoice without
  // one isn't reported.
  expect(
    utils.isOnlendingWithoutOperationId({ transaction_type: 'onlending_beneficiary', transaction_operation_id: null }),
  ).toBe(true);
  expect(utils.isOnlendingWithoutOperationId({ transaction_type: 'invoice' })).toBe(false);
  // The form modes can be looked up both ways: Edit gives 1, and 1 gives "Edit".
  expect([TransactionFormTypeEnum.Edit, TransactionFormTypeEnum[1]]).toEqual([1, 'Edit']);
});
