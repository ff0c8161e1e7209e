/*
 * Checks how columns and grouping of a draft adjust each other, and when a filter counts as having
 * no value.
 */
import { fillReport, type ReportStructure } from '../report';
import { lacksValue, withFields, withGrouping } from './report-draft';

const structure: ReportStructure = {
  source: 'finances',
  fields: ['due_date', 'contact', 'category'].map((name) => ({ name, value_type: 'string' })),
  filters: [],
  groups: [],
};

// Dropping the column that groups clears the grouping; the cash flow stays, as it needs no column
// of its own.
it.each([
  ['contact', ['category', 'contact'], 'contact'],
  ['contact', ['category'], ''],
  ['cash_flow', ['category'], 'cash_flow'],
])('grouped by %s, choosing the fields %j leaves the grouping "%s"', (group_by, names, left) => {
  const report = withFields(fillReport({ group_by }), structure, names);
  expect([report.group_by, report.fields.map(({ name }) => name)]).toEqual([left, names]);
});

// The cash flow takes the structure's first field only because the draft has none. An empty
// grouping matches no field.
it.each([
  ['category', ['category']],
  ['cash_flow', ['due_date']],
  ['', []],
])('the grouping "%s" adds the fields %j', (group_by, names) => {
  expect(withGrouping(fillReport(), structure, group_by)).toMatchObject({
    group_by,
    fields: names.map((name) => ({ name })),
  });
});

// A named period needs no value, "0" is one, and blanks alone are not.
it.each([
  ['date', 'this_month', '', false],
  ['date', 'equal', '', true],
  ['number', 'equal', '0', false],
  ['string', 'contain', ' ', true],
])('a %s filter "%s" with "%s" lacks its value: %s', (value_type, condition, value, lacks) => {
  expect(lacksValue({ field: '', value_type, condition, value })).toBe(lacks);
});
