/*
 * Checks who is paid after a change of owners, with shares written as short texts.
 */
import { payeesAfter } from './payee-shares';

const shares = (text: string): { id: string; percent: number }[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((one) => ({ id: one.replace(/\d+/, ''), percent: Number(/\d+/.exec(one)) }));

// With he80 aunt20, aunt keeps her 20 and the buyer gets the remaining 80.
it.each([
  // payees, owners before, owners after, payees after
  ['', 'he50 she50', 'buyer100', 'buyer100'],
  ['he50 she50', 'he50 she50', 'buyer100', 'buyer100'],
  ['he50 she50', 'he50 she50', 'he30 she70', 'he30 she70'],
  ['he100', 'he50 she50', 'buyer60 son40', 'buyer60 son40'],
  ['he100', 'he50 she50', 'he50 buyer50', 'he50 buyer50'],
  ['he100', 'he50 she50', 'he60 she40', 'he100'],
  ['he80 aunt20', 'he50 she50', 'buyer100', 'buyer80 aunt20'],
  ['he80 aunt20', 'he100', 'aunt100', 'aunt100'],
  ['aunt100', 'he50 she50', 'buyer100', 'aunt100'],
])('pays %s while %s own the property, and after it belongs to %s: %s', (payees, before, owners, after) => {
  const known = shares(payees);
  // Undefined means that the payees stay, so the known ones are compared instead.
  expect(payeesAfter(known, shares(before), shares(owners)) ?? known).toEqual(shares(after));
});
