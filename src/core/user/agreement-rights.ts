import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import type { RuleLevel } from './user-rules';

/** One right covers leases, contracts and their invoices. Other areas lead there only who has it. */
function level(): RuleLevel {
  const rules = readChoice(userRules);
  return rules?.admin ? 'read_write_delete' : (rules?.lease?.lease_management ?? 'without_permission');
}

export const mayReadAgreements = (): boolean => level().startsWith('read');
export const mayWriteAgreements = (): boolean => level().startsWith('read_write');
