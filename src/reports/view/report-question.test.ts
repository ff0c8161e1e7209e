/*
 * Checks the way from a saved report to its request: choices are made from a source, its filters
 * and a fixed day, then turned into parameters, a query string or the parameters of an export.
 */
import type { ReportFilter } from '../report-filter';
import { clearedChoices, exportOf, firstChoices, questionOf, savedChoices, toReportQuery } from './report-question';

/**
 * A day in the middle of a month, so that the expected bounds, 1 and 31 March, can't be mistaken
 * for today.
 */
const TODAY = '2026-03-20';
const group = (condition: string): ReportFilter => ({
  field: 'pipeline_group',
  condition,
  value: '7',
  value_type: 'select',
});
/**
 * Starts a period on a given day: the expected range is 10 March to 9 April, not a calendar month.
 */
const exact: ReportFilter = {
  field: 'created_at',
  condition: 'greater_equal',
  value: '2026-03-10',
  value_type: 'date',
};

// Finances start on 1 January, since two months are taken off 1 March, while invoices keep the
// single month. A group filter with "different" names no group to show, so the request falls back
// to "all".
it.each([
  ['finances', [], { start_at: '2026-01-01', end_at: '2026-03-31' }],
  ['invoices', [], { start_at: '2026-03-01', end_at: '2026-03-31', group_by: 'status' }],
  ['deal', [], { start_at: '2026-03-01', pipeline_group_id: 'all' }],
  ['deal', [exact, group('equal')], { start_at: '2026-03-10', end_at: '2026-04-09', pipeline_group_id: '7' }],
  ['deal', [group('different')], { pipeline_group_id: 'all' }],
  ['calendar', [], { start_at: '2026-03-01' }],
])('a report on %s with %j first requests %j', (source, filters, question) => {
  expect(questionOf(source, firstChoices({ source, filters }, TODAY))).toMatchObject(question);
});

it('keeps the saved grouping until the filter is cleared', () => {
  const basis = { source: 'finances', filters: [] };
  // Undefined leaves the saved grouping to apply, while the empty string below asks for none.
  expect(questionOf('finances', firstChoices(basis, TODAY))['group_by']).toBeUndefined();
  expect(questionOf('finances', clearedChoices(basis, TODAY))['group_by']).toBe('');
});

it('writes the choices in a fixed order, and escapes commas in names', () => {
  const deals = savedChoices({ source: 'deal', filters: [] }, TODAY);
  expect(toReportQuery(questionOf('deal', deals))).toBe(
    'start_at=2026-03-01&end_at=2026-03-31&user=&periodicity=&order_by=&pipeline_group_id=all',
  );
  const money = savedChoices({ source: 'finances', filters: [] }, TODAY);
  // The comma inside the first name becomes %2C, and the one between the two names stays plain.
  const chosen = { ...money, erpFilters: { ...money.erpFilters, subcategories: ['Água, luz', '10%'] } };
  expect(toReportQuery(questionOf('finances', chosen))).toContain('&subcategory=%C3%81gua%2C%20luz,10%25');
});

it('exports with the period, and with filters only if some are chosen', () => {
  // Starts from savedChoices, because firstChoices would group invoices by status and so add a
  // chosen filter to the export.
  const money = savedChoices({ source: 'invoices', filters: [] }, TODAY);
  const plain = { start_at: '2026-03-01', end_at: '2026-03-31', user: '', periodicity: '', order_by: '' };
  expect(exportOf('invoices', money)).toEqual(plain);
  const paid = { ...money, erpFilters: { ...money.erpFilters, status: 'paid' } };
  expect(exportOf('invoices', paid)).toEqual({ ...plain, status: 'paid' });
});
