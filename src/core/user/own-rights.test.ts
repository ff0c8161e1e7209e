/*
 * Checks `mayAdd` for properties and deals under the same rules, from no rules to administrator.
 */
import { mayAdd } from './own-rights';
import type { UserRules } from './user-rules';

it.each<[UserRules, boolean, boolean]>([
  [{}, false, false],
  [{ admin: true }, true, true],
  [{ property: { own: 'read' }, deal: { own: 'read_write_delete' } }, false, true],
  // With `pending`, new properties wait for approval.
  [{ property: { own: 'read', pending: true }, deal: { own: 'read', other: 'read_write' } }, true, false],
])('the rules %j let add a property: %s, and a deal: %s', (rules, property, deal) => {
  // In the last case `other` is "read_write", but deals depend on `own`, hence false.
  expect([mayAdd(rules, 'property'), mayAdd(rules, 'deal')]).toEqual([property, deal]);
});
