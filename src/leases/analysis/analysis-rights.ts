import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';

/** Whether the user may write analyses: their own, which every new one is, or those of other brokers. */
export function mayWriteAnalyses(whose: 'own' | 'other' = 'own'): boolean {
  const rules = readChoice(userRules);
  return !!rules?.admin || !!rules?.analysis?.[whose]?.startsWith('read_write');
}
