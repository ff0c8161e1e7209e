/*
 * Checks how stored rules are named, filled for the editor, changed and written back. One small
 * preset table drives the naming cases, each of which varies a single detail of the same record.
 * The later tests chain the functions as the editor does: fillRules gives a complete object,
 * withRule derives new ones from it, and rulesToSave strips the result again.
 */
import type { UserRules } from '#core/user/user-rules';
import { accessProfile, rulesToSave } from './access-profiles';
import {
  fillRules,
  getRuleLevelTranslateKey,
  offeredLevels,
  propertyLocks,
  transactionTypeKeys,
  withRule,
} from './access-rules';

const broker: UserRules = {
  admin: false,
  adverts: false,
  property: { own: 'read', other: 'read', hide_property_address: false },
  finances: { finances: 'read', accounts_and_banks: 'read', transaction_type: ['income', 'expense'] },
};
/**
 * Two presets hold the same rules, so the expected "rules_broker" also proves that the first
 * matching key wins over "copy".
 */
const presets = { administrator: { admin: true }, broker, copy: broker };

it.each<[string, object, string]>([
  ['an administrator, whatever the rules', { ...broker, admin: true }, 'administrator'],
  ['the first preset of the same rules', broker, 'rules_broker'],
  [
    'keys and unset rules aside',
    { ...broker, db_id: 7, database: 'a', property: { ...broker.property, pending: null } },
    'rules_broker',
  ],
  [
    'a switch that the preset has off and the record lacks',
    { ...broker, property: { own: 'read', other: 'read' } },
    'customized',
  ],
  [
    'another order of transaction types',
    { ...broker, finances: { ...broker.finances, transaction_type: ['expense', 'income'] } },
    'customized',
  ],
  ['an area more', { ...broker, site: {} }, 'customized'],
])('names %s', (_, record, name) => {
  expect(accessProfile(record, presets)).toBe(name);
});

it('gives no access to areas that a record lacks, and keeps what it has', () => {
  // Three kinds of gap: calendar is null, finances and deal are present but incomplete, and the
  // other areas are absent.
  const rules = fillRules({
    calendar: null,
    finances: { transaction_type: [] },
    deal: { own: 'read_write' },
  } as unknown as UserRules);
  expect(rules).toMatchObject({
    admin: false,
    adverts: false,
    calendar: { own: 'without_permission', other: 'without_permission' },
  });
  // An area that exists is not topped up with "without_permission": its unset "other" becomes
  // null. Commission has its own default, full access.
  expect(rules.deal).toEqual({ own: 'read_write', other: null, commission: 'read_write_delete' });
  expect(rules.finances).toEqual({
    finances: 'without_permission',
    accounts_and_banks: 'without_permission',
    transaction_type: [],
  });
  // An empty list of types is kept as it is; only a missing one becomes all three types.
  expect(fillRules({}).finances.transaction_type).toEqual(['income', 'expense', 'transference']);
  // The null in "other" is dropped again on the way out, while the filled commission stays.
  expect(rulesToSave({ ...rules, db_id: 3 }).deal).toEqual({ own: 'read_write', commission: 'read_write_delete' });
});

it('turns off switches that other property rules lock', () => {
  const open = fillRules({
    property: { own: 'read', other: 'read', hide_property_address: true, hide_property_owner: true, pending: true },
  });
  expect(propertyLocks(open)).toEqual({ hide: false, pending: false });
  // The inner call raises "other" to read_write, which locks both hide switches; the outer one
  // raises "own", which locks "pending".
  const closed = withRule(withRule(open, 'property', 'other', 'read_write'), 'property', 'own', 'read_write_delete');
  expect(closed.property).toMatchObject({ hide_property_address: false, hide_property_owner: false, pending: false });
  expect(propertyLocks(closed)).toEqual({ hide: true, pending: true });
  // Lowering "other" to read unlocks the hide switches but does not bring back their earlier true.
  const free = withRule(closed, 'property', 'other', 'read');
  expect([propertyLocks(free).hide, free.property.hide_property_owner]).toEqual([false, false]);
  // Each change spreads into new objects, so the rules it started from keep their values.
  expect(open.property.pending).toBe(true);
});

it.each([
  ['calendar', 'own', ['read_write', 'read_write_delete']],
  ['deal', 'own', ['read_write', 'read_write_delete']],
  ['deal', 'commission', ['read', 'read_write_delete']],
  ['contact', 'own', ['read', 'read_write', 'read_write_delete']],
  ['contact', 'other_private', ['without_permission', 'read', 'read_write', 'read_write_delete']],
  ['reserve', 'own', ['read_write', 'read_write_delete']],
  ['site', 'menus', ['without_permission', 'read_write_delete']],
] as const)('offers for %s.%s %j', (area, rule, levels) => {
  expect(offeredLevels(area, rule)).toEqual(levels);
});

it('words levels and transaction types', () => {
  expect(['read', 'transference', 'all'].map(getRuleLevelTranslateKey)).toEqual([
    'rule_read',
    'transaction_type_transference',
    'all',
  ]);
  // "all" in first place outweighs the types after it, and an empty list reads as no restriction.
  expect([[], ['all', 'income'], ['expense', 'income']].map(transactionTypeKeys)).toEqual([
    ['all'],
    ['all'],
    ['financial_expenses', 'financial_revenues'],
  ]);
});
