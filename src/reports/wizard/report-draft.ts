import type { Day } from '#core/dates/day';
import {
  CASH_FLOW,
  type GraphType,
  graphTypes,
  type Report,
  type ReportFilterDefinition,
  type ReportGroupOption,
  type ReportStructure,
} from '../report';
import { isDateCondition, type ReportFilter } from '../report-filter';

/** Another source has other fields: only what is about sending and the title stay. */
export function withSource(report: Report, source: string): Report {
  return { ...report, source, fields: [], filters: [], group_by: '', order_by: '', graph_type: 'pizza' };
}

/** The columns stand in the order in which they were chosen. A report is only grouped by one of them. */
export function withFields(report: Report, structure: ReportStructure, names: readonly string[]): Report {
  const fields = names.flatMap((name) => structure.fields.filter((field) => field.name === name));
  const stays = report.group_by === CASH_FLOW || names.includes(report.group_by);
  return { ...report, fields, group_by: stays ? report.group_by : '' };
}

/** The field that groups becomes a column. The cash flow has its own, and needs just any to be saved. */
export function withGrouping(report: Report, structure: ReportStructure, group_by: string): Report {
  const names = report.fields.map(({ name }) => name);
  const needed = group_by === CASH_FLOW ? (names[0] ?? structure.fields[0]!.name) : group_by;
  return withFields({ ...report, group_by }, structure, [...new Set([...names, needed])]);
}

export function newFilter({ field, conditions, value_type, values }: ReportFilterDefinition, today: Day): ReportFilter {
  const value = value_type === 'date' ? today : value_type === 'select' ? (values[0] ?? '') : '';
  return { field, condition: conditions[0] ?? '', value, value_type };
}

/** The charts that can draw a grouping, in the order of their tiles. */
export function chartsOf(group: ReportGroupOption | undefined): GraphType[] {
  return graphTypes.filter((type) => group?.[`graphic_${type}`]);
}

/** A filter without a value would filter nothing, and nobody would know. */
export const lacksValue = ({ value_type, value, condition }: ReportFilter): boolean =>
  !value.trim() && (value_type !== 'date' || isDateCondition(condition));
