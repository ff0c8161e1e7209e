import { addDays, type Day } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import type { Call } from '#local/rest/api';
import type { RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import { AGENCY_ZONE } from '#local/settings/agency-day';
import { conditionsDateEqual, type Period, periodKeys } from '#reports/report-filter';
import type { ReportField, ReportFilterDefinition, ReportGroupOption, ReportValueType } from '#reports/report';
import type { ReportCell } from '#reports/report-view';

/** The user whose rights a report is worked out with. */
export type Reader = Pick<Call, 'user' | 'rules' | 'database'>;

/** A record as reports see it: the stored value of each field of its source. */
export interface Row {
  /** The client opens the record by this key, unless the row has a `key`. */
  id: number;
  [field: string]: ReportCell;
}

/** `words` marks fields that hold words of the system. Results translate them. */
export interface SourceField extends ReportField {
  words?: boolean;
}

export interface GroupMeasure extends ReportField {
  /** The mean only counts rows that have a value. */
  how: 'sum' | 'mean';
}

/** A kind of record that reports can be built on. */
export interface ReportSource {
  source: string;
  /** Reports of this kind need the right to read this area. */
  area: RuledArea;
  fields: readonly SourceField[];
  filters: readonly ReportFilterDefinition[];
  groups: readonly ReportGroupOption[];
  /** The figures of a group, besides the number of its records. */
  measures?: readonly GroupMeasure[];
  /** The records that the reader may see, also inactive ones. */
  rows: (services: Services, reader: Reader) => Row[];
}

/**
 * Lists fields by the type of their values: `fields({ currency: 'value' })`. "!" marks fields with words of the system.
 */
export function fields(types: Partial<Record<ReportValueType, string>>, order: string): SourceField[] {
  const known = new Map<string, SourceField>();
  for (const [type, names] of Object.entries(types))
    for (const name of names.split(' ')) {
      const words = name.startsWith('!');
      known.set(name.replace('!', ''), {
        name: name.replace('!', ''),
        value_type: type as ReportValueType,
        ...(words && { words }),
      });
    }
  return order.split(' ').map((name) => known.get(name) ?? { name, value_type: 'string' });
}

export const onDate = (field: string): ReportFilterDefinition => ({
  field,
  conditions: ['this_month', ...periodKeys.filter((key) => key !== 'this_month'), ...conditionsDateEqual],
  value_type: 'date',
  values: [],
});
export const onValue = (field: string, values: readonly string[]): ReportFilterDefinition => ({
  field,
  conditions: ['equal', 'different'],
  value_type: 'select',
  values: [...values],
});
export const onWord = (field: string): ReportFilterDefinition => ({
  field,
  conditions: ['contain'],
  value_type: 'string',
  values: [],
});
export const onAmount = (field: string): ReportFilterDefinition => ({
  field,
  conditions: ['greater_equal', 'less_equal', 'equal'],
  value_type: 'number',
  values: [],
});

export const groupedBy = (name: string, more: Partial<ReportGroupOption> = {}): ReportGroupOption => ({
  name,
  graphic_pizza: true,
  graphic_column: true,
  graphic_bar: true,
  graphic_line: true,
  graphic_combined: false,
  ...more,
});

/** Returns a test whether a day or an instant lies within the period. The bounds are worked out once. */
export function within([first, last]: Period): (value: ReportCell | undefined) => boolean {
  const [from, to] = [first, addDays(last, 1)].map((day: Day) =>
    instantOf(day, '00:00', AGENCY_ZONE).toISOString(),
  ) as [string, string];
  return (value) => {
    if (typeof value !== 'string' || !value) return false;
    return value.length > 10 ? value >= from && value < to : value >= first && value <= last;
  };
}
