import { forgetChoice, writeChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import { mayAdd } from './own-rights';
import type { UserRules } from './user-rules';

// Other tests may have left rules behind.
beforeEach(() => forgetChoice(userRules));
afterEach(() => forgetChoice(userRules));

it.each<[UserRules | undefined, boolean, boolean]>([
  [undefined, false, false],
  [{ admin: true }, true, true],
  [{ property: { own: 'read' }, deal: { own: 'read_write_delete' } }, false, true],
  // The new property waits for somebody's approval.
  [{ property: { own: 'read', pending: true }, deal: { own: 'read', other: 'read_write' } }, true, false],
])('the rules %j let add a property: %s, and a deal: %s', (rules, property, deal) => {
  if (rules) writeChoice(userRules, rules);
  expect([mayAdd('property'), mayAdd('deal')]).toEqual([property, deal]);
});
