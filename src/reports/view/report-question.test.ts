import type { ReportFilter } from '../report-filter';
import { firstChoices, isNarrowed, questionOf, savedChoices } from './report-question';

const TODAY = '2026-03-20';
const group = (condition: string): ReportFilter => ({
  field: 'pipeline_group',
  condition,
  value: '7',
  value_type: 'select',
});
const exact: ReportFilter = {
  field: 'created_at',
  condition: 'greater_equal',
  value: '2026-03-10',
  value_type: 'date',
};

it.each([
  ['finances', [], { start_at: '2026-01-01', end_at: '2026-03-31' }],
  ['invoices', [], { start_at: '2026-03-01', end_at: '2026-03-31', group_by: 'status' }],
  ['deal', [], { start_at: '2026-03-01', pipeline_group_id: 'all' }],
  ['deal', [exact, group('equal')], { start_at: '2026-03-10', end_at: '2026-04-09', pipeline_group_id: '7' }],
  ['deal', [group('different')], { pipeline_group_id: 'all' }],
])('a report on %s with %j first requests %j', (source, filters, question) => {
  expect(questionOf(source, firstChoices({ source, filters }, TODAY))).toMatchObject(question);
});

it('requests the saved grouping after a reset, and no grouping only when the user chooses that', () => {
  const saved = savedChoices({ source: 'invoices', filters: [] }, TODAY);
  const ungrouped = { ...saved, erpFilters: { ...saved.erpFilters, group_by: '' } };
  expect(questionOf('invoices', saved)).not.toHaveProperty('group_by');
  expect(questionOf('invoices', ungrouped)).toHaveProperty('group_by', '');
  expect(isNarrowed('invoices', ungrouped, saved)).toBe(false);
});

it('escapes commas in names', () => {
  const saved = savedChoices({ source: 'finances', filters: [] }, TODAY);
  const chosen = { ...saved, erpFilters: { ...saved.erpFilters, subcategories: ['Água, luz', '10%'] } };
  expect(questionOf('finances', chosen)['subcategory']!.split(',').map(decodeURIComponent)).toEqual([
    'Água, luz',
    '10%',
  ]);
  expect(isNarrowed('finances', chosen, saved)).toBe(true);
});
