/*
 * Turns a report sent by a client into the content to be stored, or refuses it with a status and a
 * message. Defaults are filled in first. Source, title, columns, grouping and recipients are then
 * checked against the structures handed in, while toFilter and toSchedule check the nested parts.
 * Column definitions and the value types of filters come from the matching structure, not from the
 * sender.
 */
import { frequencies } from '#calendar/recurrence';
import { refuse } from '#local/refusal';
import { fillReport, graphTypes, type Report, type ReportSchedule, type ReportStructure } from '#reports/report';
import type { ReportFilter } from '#reports/report-filter';
import type { StoredReport } from './report-records.ts';

type Content = Omit<StoredReport, 'db_id' | 'code' | 'created_by' | 'created_at' | 'sent_at'>;

const ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/**
 * Text that is no number, and 0, fall back to the least value before the limits apply. For a day
 * from 1 to 31, '12.9' gives 12, 40 gives 31 and 'x' gives 1.
 */
const between = (value: unknown, least: number, most: number): number =>
  Math.min(Math.max(Math.trunc(Number(value)) || least, least), most);

/** Checks a sent report against the sources and fields that the user may build reports on. */
export function contentOf(sent: Partial<Report> | undefined, structures: readonly ReportStructure[]): Content {
  const { title, source, fields, filters, group_by, order_by, order, graph_type, schedule, recipients } =
    fillReport(sent);
  // Without any structure the user may report on nothing, hence 403. An unknown source among
  // several is a bad request, hence 400.
  const structure =
    structures.find((one) => one.source === source) ??
    refuse(structures.length ? 400 : 403, structures.length ? 'Invalid source' : 'notPermitted');
  if (!title.trim()) refuse(400, 'Title is required');
  const named = new Set(fields.map((field) => field.name));
  const chosen = structure.fields.filter((field) => named.has(field.name));
  if (!chosen.length) refuse(400, 'Fields are required');
  const cashFlow = source === 'finances' && group_by === 'cash_flow';
  // A group must be both a chosen column and a group of the source. Only the cash flow of finances
  // needs no column.
  if (group_by && !cashFlow && !(named.has(group_by) && structure.groups.some((group) => group.name === group_by)))
    refuse(400, 'Invalid group');
  // Trimming and lowercasing come before the Set, so spellings of one address that differ only in
  // case or outer spaces become one recipient.
  const addresses = [...new Set(recipients.map((address) => String(address).trim().toLowerCase()))];
  if (!addresses.every((address) => ADDRESS.test(address))) refuse(400, 'recipientInvalid');
  return {
    title: title.trim(),
    source,
    // The columns keep the order in which the user chose them.
    fields: fields.flatMap((field) => chosen.filter((known) => known.name === field.name)),
    filters: filters.map((filter) => toFilter(filter, structure)),
    group_by,
    order_by: structure.fields.some((field) => field.name === order_by) ? order_by : '',
    order: order === 'desc' ? 'desc' : 'asc',
    graph_type: cashFlow ? 'bar_and_line' : (graphTypes.find((type) => type === graph_type) ?? 'pizza'),
    schedule: schedule && toSchedule(schedule),
    recipients: addresses,
  };
}

/** Only the condition of a period is stored. Its days are worked out whenever the report runs. */
function toFilter(
  { field, condition = '', value = '', label }: ReportFilter,
  { filters }: ReportStructure,
): ReportFilter {
  const known = filters.find((filter) => filter.field === field) ?? refuse(400, 'Invalid filter');
  if (condition && !known.conditions.includes(condition)) refuse(400, 'Invalid filter');
  return {
    field,
    condition,
    value: String(value ?? ''),
    value_type: known.value_type,
    ...(label && { label: String(label) }),
  };
}

function toSchedule({ freq, week_day, day, month, hour }: ReportSchedule): ReportSchedule {
  if (!frequencies.includes(freq) || !/^([01]\d|2[0-3]):[0-5]\d$/.test(hour)) refuse(400, 'Invalid schedule');
  return { freq, week_day: between(week_day, 0, 6), day: between(day, 1, 31), month: between(month, 1, 12), hour };
}
