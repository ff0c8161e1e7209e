import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';

/** What the user may do with their own analyses, which every new one is, or with those of other brokers. */
function may(level: string, whose: 'own' | 'other'): boolean {
  const rules = readChoice(userRules);
  return !!rules?.admin || !!rules?.analysis?.[whose]?.startsWith(level);
}

export const mayWriteAnalyses = (whose: 'own' | 'other' = 'own'): boolean => may('read_write', whose);
export const mayDeleteAnalyses = (whose: 'own' | 'other'): boolean => may('read_write_delete', whose);
