/*
 * Checks that access is left out for an organization at a "saas" agency, while the other contract
 * kinds are offered in each case.
 */
import { associationKinds } from './association-kinds';

it.each([
  ['estate_agent', 'organization', true],
  ['saas', 'person', true],
  ['saas', 'organization', false],
] as const)('offers %s agencies access for a %s: %s', (accountType, type, offered) => {
  const kinds = associationKinds(accountType, type);
  expect(kinds.includes('access_digital_real_estate')).toBe(offered);
  expect(kinds).toEqual(expect.arrayContaining(['partner', 'representative', 'attorney']));
});
