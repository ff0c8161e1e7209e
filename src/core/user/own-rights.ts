import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';

/** Whether the user may write down new records of an area, which become their own. While the rules are unknown, the server decides. */
export function mayAdd(area: 'contact' | 'lead' | 'property' | 'deal'): boolean {
  const rules = readChoice(userRules);
  if (!rules || rules.admin) return true;
  // A broker's new property may wait for somebody's approval.
  if (area === 'property' && rules.property?.pending) return true;
  return !!rules[area]?.own?.startsWith('read_write');
}
