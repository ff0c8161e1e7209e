import { isDay, readDay } from '#core/dates/day';
import { foldAccents } from '#core/texts/fold-accents';
import type { DealFilterCondition } from '#deals/deal-filter';
import { periodByCondition } from '#reports/report-period';
import { agencyDay } from '#local/settings/agency-day';

type Asked = Pick<DealFilterCondition, 'condition' | 'value' | 'value_type'>;

/** Prepares a value for comparison: a day, a number, or a text without accents and case. */
function comparable(value: unknown, kind: string): string | number | undefined {
  if (value === null || value === undefined || value === '') return undefined;
  const text = String(value);
  // Texts from before the field became a date field don't count.
  if (kind === 'date') return isDay(text) ? text : readDay(text) ? agencyDay(text) : undefined;
  return kind === 'currency' || kind === 'number' ? Number(value) : foldAccents(text);
}

/** Whether a deal's value meets a condition of a saved filter. For a list, one matching entry is enough. */
export function holds(held: unknown, { condition, value, value_type }: Asked, today = agencyDay()): boolean {
  // A forgotten text hides nothing.
  if (condition === 'contains' && value === '') return true;
  if (Array.isArray(held) && held.length) {
    const without = condition === 'not_equal';
    const asked = { condition: without ? 'equal' : condition, value, value_type };
    return held.some((entry) => holds(entry, asked, today)) !== without;
  }
  const own = comparable(Array.isArray(held) ? undefined : held, value_type);
  const period = value_type === 'date' ? periodByCondition(condition, today) : undefined;
  if (period) return own !== undefined && own >= period[0] && own <= period[1];
  const asked = comparable(value, value_type);
  if (condition === 'not_equal') return own !== asked;
  if (own === undefined || asked === undefined) return own === asked;
  switch (condition) {
    case 'greater_equal':
      return own >= asked;
    case 'less_equal':
      return own <= asked;
    case 'contains':
      return String(own).includes(String(asked));
    default:
      return own === asked;
  }
}
