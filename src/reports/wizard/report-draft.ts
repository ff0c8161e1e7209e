import type { Day } from '#core/dates/day';
import {
  CASH_FLOW,
  graphTypes,
  type Report,
  type ReportFilterDefinition,
  type ReportGroupOption,
  type ReportStructure,
} from '../report';
import { isDateCondition, type ReportFilter } from '../report-filter';

/** Sources have different fields, so only the title and the schedule are kept. */
export function withSource(report: Report, source: string): Report {
  return { ...report, source, fields: [], filters: [], group_by: '', order_by: '', graph_type: 'pizza' };
}

/** Columns keep the order in which they were chosen. A report can only be grouped by one of them. */
export function withFields(report: Report, structure: ReportStructure, names: readonly string[]): Report {
  const fields = names.flatMap((name) => structure.fields.filter((field) => field.name === name));
  const stays = report.group_by === CASH_FLOW || names.includes(report.group_by);
  return { ...report, fields, group_by: stays ? report.group_by : '' };
}

/** A field that groups must also be a column. The cash flow has its own columns, but saving needs at least one. */
export function withGrouping(report: Report, structure: ReportStructure, group_by: string): Report {
  const names = report.fields.map(({ name }) => name);
  const needed = group_by === CASH_FLOW ? (names[0] ?? structure.fields[0]!.name) : group_by;
  return withFields({ ...report, group_by }, structure, [...new Set([...names, needed])]);
}

export function newFilter({ field, conditions, value_type, values }: ReportFilterDefinition, today: Day): ReportFilter {
  const value = value_type === 'date' ? today : value_type === 'select' ? (values[0] ?? '') : '';
  return { field, condition: conditions[0] ?? '', value, value_type };
}

/** The charts that can show a grouping, in the order of their tiles. */
export function chartsOf(group: ReportGroupOption | undefined): (typeof graphTypes)[number][] {
  return graphTypes.filter((type) => group?.[`graphic_${type}`]);
}

/** A filter without a value would have no effect, so the form asks for one. */
export const lacksValue = ({ value_type, value, condition }: ReportFilter): boolean =>
  !value.trim() && (value_type !== 'date' || isDateCondition(condition));
