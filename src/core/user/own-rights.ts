import type { UserRules } from './user-rules';

/** Whether the user may write down new records of an area, which become their own. */
export function mayAdd(rules: UserRules, area: 'contact' | 'lead' | 'property' | 'deal'): boolean {
  // A broker's new property may wait for somebody's approval.
  if (rules.admin || (area === 'property' && rules.property?.pending)) return true;
  return !!rules[area]?.own?.startsWith('read_write');
}
