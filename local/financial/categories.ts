/*
 * Keeps an agency's financial categories and serves them over the REST API, where lines can be
 * listed, added, renamed, deleted or emptied into another line. Entries store the names of their
 * category and no id, so a renaming or a move rewrites the entries found under the old names:
 * transactions, landlord entries and, for revenues, invoices. New and changed lines pass through
 * `checked` first. After a renaming or a deletion, the lease categories in the agency's settings
 * follow.
 */
import { foldAccents } from '#core/texts/fold-accents';
import type { FinancialCategory, FinancialCategoryGroups, FinancialCategoryList } from '#financial/financial-category';
import type { FinancialCategoryTypeEnum } from '#financial/financial-enums';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { differ } from '#core/utils/differ';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { agencyParameters } from '#local/settings/parameters';
import { type Renaming, tellRenamed } from '#local/settings/renames';
import { openOnce } from '#local/store/open-once';
import { Hook } from '#local/store/hook';
import { leaseBookings } from '#settings/parameters/lease-bookings';
import { landlordEntries } from './landlords/landlord-records.ts';
import { transactionRecords } from './transaction-records.ts';

interface StoredCategory extends Stored {
  name: string;
  subcategory: string;
  category_type: FinancialCategoryTypeEnum;
  /**
   * Default categories that this line stands for, for example "Vendas/Comissão de venda". The services use them for
   * automatic entries, even after the line was renamed.
   */
  serves?: string[];
  created_at: string;
  updated_at: string;
}

type Names = Pick<StoredCategory, 'name' | 'subcategory'>;
type Change = Pick<Call<Partial<FinancialCategory>>, 'database' | 'body'>;

/** Records that store the names of their category. */
interface Classified {
  /**
   * Has the shape of a collection's `update`, so transactions and landlord entries fit as they are
   * and `reclassify` can treat them like invoices.
   */
  update: (database: string, id: number, names: { category: string; subcategory: string }) => unknown;
}

/** Invoices pass their category on to the payment, so they are renamed too. Set by the invoices area. */
export const classifiedInvoices = new Hook<
  Classified & { under: (database: string, category: string, subcategory: string) => number[] }
>();

/**
 * Names are indexed without accents, so a search has to pass its own names through `foldAccents`,
 * or accented ones won't match.
 */
export const categoryRecords = openOnce<StoredCategory>({
  name: 'financial_category',
  columns: {
    kind: (line) => line.category_type,
    name: (line) => foldAccents(line.name),
    subcategory: (line) => foldAccents(line.subcategory),
    serves: (line) => line.serves ?? [],
  },
  orders: [['kind', 'name', 'subcategory']],
});

/**
 * Stores the line as given. Callers with user input have to run `checked` first, since duplicates
 * and blank names aren't refused here.
 */
export function addCategory(
  services: Pick<Services, 'db'>,
  database: string,
  line: Names & Pick<StoredCategory, 'category_type' | 'serves'>,
): StoredCategory {
  const now = new Date().toISOString();
  return categoryRecords(services).insert(database, { ...line, created_at: now, updated_at: now });
}

type Chosen = Record<string, Names>;

/** The categories of a lease's entries after a line was renamed, or removed if `after` is missing. */
function withCategory(chosen: Chosen, line: Names & Pick<StoredCategory, 'category_type'>, after?: Names): Chosen {
  // An expense and a revenue may have the same names, so only bookings on the line's own side are
  // affected.
  const sameSide = leaseBookings.filter(({ side }) => side === line.category_type).map(({ kind }): string => kind);
  const isMeant = ([kind, { name, subcategory }]: [string, Names]): boolean =>
    sameSide.includes(kind) && name === line.name && subcategory === line.subcategory;
  // `after` can be a whole validated line, but only its two names may reach the settings.
  const names = after && { name: after.name, subcategory: after.subcategory };
  const all = Object.entries(chosen);
  // Each pair yields itself, a pair with the new names, or nothing. Renaming "Taxa" to "Tarifa"
  // turns [kind, Taxa] into [kind, Tarifa]; without `after` the kind is dropped.
  return Object.fromEntries(all.flatMap((one) => (!isMeant(one) ? [one] : names ? [[one[0], names]] : [])));
}

/** The changes that a renaming makes to the agency's settings. */
export function renamedInParameters(
  { rental }: AgencyParameters,
  { kind, entry }: Renaming,
): Partial<AgencyParameters> {
  if (kind !== 'financial_category' || !rental?.categories) return {};
  // This is the entry that `changeCategory` hands to `tellRenamed`: the old line with the new
  // names in `renamed`. Nothing checks the cast, so both places must change together.
  const line = entry as StoredCategory & { renamed: Names };
  return { rental: { ...rental, categories: withCategory(rental.categories, line, line.renamed) } };
}

export function registerCategories(services: Services): void {
  const { api } = services;
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredCategory =>
    categoryRecords(services).get(database, params['id']!) ?? refuse(404, 'Not found');

  // No rights needed: users who see an entry, an invoice or a commission also see its category.
  api.get('/financial/categories', {}, ({ database }) => listCategories(services, database));
  api.get('/financial/category/:id', {}, (call) => toCategory(found(call)));
  api.post<Partial<FinancialCategory>>('/financial/categories', { area: 'finances' }, ({ database, body }) => ({
    db_id: String(addCategory(services, database, checked(services, database, body)).db_id),
  }));
  api.post<Partial<FinancialCategory>>('/financial/category/:id', { area: 'finances' }, (call) => {
    const [line, moves] = [found(call), call.query['action'] === 'move_transactions'];
    // Both actions write many records, so a failure halfway must not leave some entries under the
    // old names and some under the new ones.
    services.db.transaction(() => (moves ? moveEntries : changeCategory)(services, call, line));
    return { db_id: String(line.db_id) };
  });
  api.delete('/financial/category/:id', { area: 'finances' }, (call) => removeCategory(services, call, found(call)));
}

function listCategories(services: Services, database: string): FinancialCategoryList {
  const lines = categoryRecords(services).all(database, {}, ['kind', 'name', 'subcategory']).map(toCategory);
  const byName = (kind: FinancialCategoryTypeEnum): FinancialCategoryGroups =>
    Object.groupBy(
      lines.filter((line) => line.category_type === kind),
      (line) => line.name,
    ) as FinancialCategoryGroups;
  return { expense: byName('expense'), revenue: byName('revenue') };
}

/**
 * The emptied line stays in the list. It can be deleted afterwards, which `removeCategory` refuses
 * while entries use it.
 */
function moveEntries(services: Services, { database, body }: Change, line: StoredCategory): void {
  const records = categoryRecords(services);
  const target = records.get(database, body.move_transactions_to ?? '') ?? refuse(400, 'Target category not found');
  reclassify(services, database, line, target);
  // Use the target line for future automatic entries too.
  if (target.db_id === line.db_id || target.category_type !== line.category_type) return;
  // The target takes over the default categories and the line gives them up: ['a'] and ['b']
  // become ['a', 'b'] and []. If both were the same line, the second update would wipe the list,
  // hence the check above.
  records.update(database, target.db_id, { serves: [...(target.serves ?? []), ...(line.serves ?? [])] });
  records.update(database, line.db_id, { serves: [] });
}

function changeCategory(services: Services, { database, body }: Change, before: StoredCategory): void {
  const after = checked(services, database, body, before);
  if (after.name !== before.name || after.subcategory !== before.subcategory) {
    // Must run before the line is stored: `entriesUnder` counts the stored lines with the old
    // names to see whether an expense and a revenue share them. If this line had its new name
    // already, only the other one would count, and its entries would be renamed too.
    reclassify(services, database, before, after);
    const entry = { ...before, renamed: { name: after.name, subcategory: after.subcategory } };
    const [from, to] = [before.name, after.name];
    tellRenamed(services, { database, kind: 'financial_category', from, to, entry });
  }
  // `after` has no `serves`, so the line goes on standing for the same default categories.
  categoryRecords(services).update(database, before.db_id, { ...after, updated_at: new Date().toISOString() });
  letSettingsFollow(services, database, before, after);
}

function removeCategory(services: Services, { database }: Pick<Call, 'database'>, line: StoredCategory): object {
  if (entriesUnder(services, database, line).length) refuse(400, 'categoryInUse');
  categoryRecords(services).remove(database, line.db_id);
  letSettingsFollow(services, database, line);
  return {};
}

/** The validated line. Refuses names that another line has. */
function checked(
  services: Services,
  database: string,
  body: Partial<FinancialCategory>,
  before?: StoredCategory,
): Omit<StoredCategory, keyof Stored | 'serves' | `${string}_at`> {
  // A field missing in the body keeps its former value, but a blank name is refused. A blank
  // subcategory is allowed.
  const name = (body.name ?? before?.name ?? '').trim() || refuse(400, 'Category name is required');
  const subcategory = (body.subcategory ?? before?.subcategory ?? '').trim();
  const category_type = body.category_type || before?.category_type;
  if (category_type !== 'expense' && category_type !== 'revenue') refuse(400, 'Category type is invalid');
  const same = categoryRecords(services).all(database, {
    kind: category_type,
    name: foldAccents(name),
    subcategory: foldAccents(subcategory),
  });
  // When a line is added, `before` is missing and any match refuses. When it changes, its own
  // record doesn't count, so correcting an accent in a name is possible.
  if (same.some((line) => line.db_id !== before?.db_id)) refuse(400, 'categoryExists');
  return { name, subcategory, category_type };
}

/** Renames the category in the line's entries. */
function reclassify(
  services: Services,
  database: string,
  line: StoredCategory,
  { name: category, subcategory }: Names,
): void {
  // The list is complete before the first update, so renaming can't change what is still to be
  // found.
  for (const [kept, id] of entriesUnder(services, database, line)) kept.update(database, id, { category, subcategory });
}

/** The entries of a line. If an expense and a revenue have the same names, the direction of the money decides. */
function entriesUnder(
  services: Services,
  database: string,
  { name, subcategory, category_type }: StoredCategory,
): [Classified, number][] {
  const sameNames = { name: foldAccents(name), subcategory: foldAccents(subcategory) };
  // Looks at both types. With "Taxas" as an expense and a revenue this counts 2, so the revenue
  // gets only `income` entries and the expense all others, transfers included. With a single line,
  // entries of either direction belong to it.
  const shared = categoryRecords(services).all(database, sameNames).length > 1;
  const type = category_type === 'revenue' ? 'income' : { not: 'income' };
  const where = { category: name, subcategory, ...(shared && { type }) };
  const invoices = category_type === 'revenue' ? classifiedInvoices.get(services) : undefined;
  // Each id travels with the collection it belongs to, since `reclassify` updates three kinds of
  // records in one loop.
  return [
    ...[transactionRecords(services), landlordEntries(services)].flatMap((kept) =>
      kept.all(database, where).map(({ db_id }): [Classified, number] => [kept, db_id]),
    ),
    ...(invoices?.under(database, name, subcategory) ?? []).map((id): [Classified, number] => [invoices!, id]),
  ];
}

/** Updates the lease categories in the agency's settings after a line was renamed or deleted. */
function letSettingsFollow(services: Services, database: string, before: StoredCategory, after?: Names): void {
  const categories = agencyParameters(services, database).rental?.categories ?? {};
  const renamed = withCategory(categories, before, after);
  // Renaming a line that no lease booking uses leaves the settings unwritten.
  if (differ(renamed, categories)) services.documents.update('parameters', database, { 'rental.categories': renamed });
}

function toCategory({
  db_id,
  name,
  subcategory,
  category_type,
  created_at,
  updated_at,
}: StoredCategory): FinancialCategory {
  return { db_id: String(db_id), name, subcategory, category_type, create_at: created_at, update_at: updated_at };
}
