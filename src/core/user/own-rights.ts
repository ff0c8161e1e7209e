import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import type { UserRules } from './user-rules';

/** Whether the user may write down new records of an area, which become their own. Nobody may while the rules aren't known. */
export function mayAdd(
  area: 'contact' | 'lead' | 'property' | 'deal',
  rules: UserRules | undefined = readChoice(userRules),
): boolean {
  // A broker's new property may wait for somebody's approval.
  if (rules?.admin || (area === 'property' && rules?.property?.pending)) return true;
  return !!rules?.[area]?.own?.startsWith('read_write');
}
