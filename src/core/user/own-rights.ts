import type { UserRules } from './user-rules';

/** Whether the user may create records of this area. */
export function mayAdd(rules: UserRules, area: 'contact' | 'lead' | 'property' | 'deal'): boolean {
  // Some brokers may only create properties that then wait for approval.
  if (rules.admin || (area === 'property' && rules.property?.pending)) return true;
  return !!rules[area]?.own?.startsWith('read_write');
}
