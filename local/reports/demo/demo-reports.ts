/*
 * Saves a fixed set of reports in the database of a demo agency, chosen by its story. One loop
 * expands the short plans: column names become the field definitions of the source, filter tuples
 * become filter objects, and the result goes through `fillReport` and `contentOf` before it is
 * inserted. The inserted record is then handed to the book, and for the first three plans also to
 * the revisions. The order of the plans matters, because the index decides how old a report is and
 * whether it has a revision.
 */
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { pipelineGroups } from '#local/deals/pipelines/pipeline-records';
import type { Services } from '#local/services';
import { keepRevision } from '#local/timeline/revisions';
import { fillReport, type Report } from '#reports/report';
import type { ReportFilter } from '#reports/report-filter';
import { reportRecords } from '../report-records.ts';
import { contentOf } from '../report-saving.ts';
import { structuresFor } from '../results/run-report.ts';

/**
 * The loop takes out `by`, `columns` and `filters` and spreads the rest into `fillReport`, so
 * other properties of a report can be set here directly.
 */
type Plan = Omit<Partial<Report>, 'fields' | 'filters'> & {
  /**
   * The author of the report and of its revision. Without it, the administrator of the agency is
   * used.
   */
  by?: string;
  /**
   * Field names with exactly one space between them, in the order of the columns. Each must exist
   * in the structure of the plan's source.
   */
  columns: string;
  /**
   * A missing value is stored as an empty text, as for periods such as `current_year`, which need
   * only the condition.
   */
  filters?: [field: string, condition: string, value?: string, label?: string][];
};

/**
 * `lastDue` reads just the parts that fit the frequency. Here these are `day` and `hour`, so the
 * report is due on the 5th at 08:00, and `week_day` and `month` have no effect.
 */
const monthly = { freq: 'monthly', week_day: 1, day: 5, month: 1, hour: '08:00' } as const;
/**
 * With this frequency `week_day` counts and `day` does not. The hour stays 08:00.
 */
const weekly = { ...monthly, freq: 'weekly' } as const;

/**
 * A function, because the id of the pipeline group comes from the database of the agency. The name
 * goes along as the label of the filter.
 */
const homes = (sales: ReportFilter['value'], salesName: string): Plan[] => [
  {
    title: 'Negócios por etapa',
    source: 'deal',
    columns: 'code title deal_stage value contact_name user created_at',
    filters: [
      ['created_at', 'current_year'],
      ['pipeline_group', 'equal', sales, salesName],
    ],
    group_by: 'deal_stage',
    graph_type: 'column',
    schedule: weekly,
    recipients: ['ana@kavori.local', 'thiago@kavori.local'],
  },
  {
    title: 'Conversão do ano',
    source: 'deal',
    columns: 'code title conversion contact_name user value',
    filters: [['created_at', 'current_year']],
    group_by: 'conversion',
    graph_type: 'bar',
  },
  {
    title: 'Negócios ganhos por corretor',
    source: 'deal',
    columns: 'code title user value commission date_close',
    filters: [
      ['final_date', 'current_year'],
      ['status', 'equal', 'win'],
    ],
    group_by: 'user',
    graph_type: 'combined',
    by: 'thiago-barreto',
  },
  {
    title: 'Negócios novos',
    source: 'deal',
    columns: 'code title contact_name contact_phone media_source user value created_at',
    filters: [['created_at', 'this_month']],
    order_by: 'created_at',
    order: 'desc',
  },
  {
    title: 'Captações por bairro',
    source: 'property',
    columns: 'code address neighborhood sale_value rental_value',
    filters: [['created_at', 'last_year']],
    group_by: 'neighborhood',
    graph_type: 'pizza',
  },
  {
    title: 'Imóveis disponíveis',
    source: 'property',
    columns:
      'code property_type address neighborhood sale_value rental_value useful_area bedroom garage listing_broker',
    filters: [
      ['created_at', 'current_year'],
      ['status', 'equal', 'available'],
    ],
    order_by: 'sale_value',
  },
  {
    title: 'Contatos por mídia de origem',
    source: 'contact_and_lead',
    columns: 'name media_source created_at',
    filters: [['created_at', 'last_three_months']],
    group_by: 'media_source',
    graph_type: 'line',
  },
  {
    title: 'Visitas do mês',
    source: 'calendar',
    columns: 'title status initial_date user contact_name property_address',
    filters: [
      ['initial_date', 'this_month'],
      ['type', 'equal', 'visit'],
    ],
    order_by: 'initial_date',
  },
  {
    title: 'Fluxo de caixa',
    source: 'finances',
    columns: 'due_date category original_value',
    group_by: 'cash_flow',
    by: 'rafael-antunes',
    schedule: monthly,
    recipients: ['rafael@kavori.local'],
  },
  {
    title: 'Contas a Receber (Recebimentos)',
    source: 'finances',
    columns: 'due_date paid_at contact description category original_value total_value',
    filters: [['transaction_type', 'equal', 'income']],
    by: 'rafael-antunes',
  },
  {
    title: 'Despesas por categoria',
    source: 'finances',
    columns: 'due_date contact description category payment_method original_value',
    filters: [['transaction_type', 'equal', 'expense']],
    group_by: 'category',
    graph_type: 'combined',
  },
  {
    title: 'Carteira de aluguéis',
    source: 'leases',
    columns: 'code status contact property_address start_at end_at value management_fee',
    filters: [['status', 'equal', 'active']],
    by: 'leticia-prado',
  },
  {
    title: 'Contratos de serviço',
    source: 'contracts',
    columns: 'code status contract_type contact start_at value',
    group_by: 'contract_type',
  },
  {
    title: 'Faturas por situação',
    source: 'invoices',
    columns: 'code contact status due_date paid_at original_value discount_value interest_value total_value',
    group_by: 'status',
    by: 'leticia-prado',
  },
];

/**
 * These plans need nothing from the database, so one constant serves all calls. The loop builds
 * new objects from the plans and leaves them unchanged.
 */
const services: Plan[] = [
  {
    title: 'Contratos ativos',
    source: 'contracts',
    columns: 'code status contact description start_at value',
    filters: [['status', 'equal', 'active']],
  },
  { title: 'Fluxo de caixa', source: 'finances', columns: 'due_date category original_value', group_by: 'cash_flow' },
  {
    title: 'Clientes por mídia de origem',
    source: 'contact_and_lead',
    columns: 'name media_source created_at',
    filters: [['created_at', 'last_year']],
    group_by: 'media_source',
    graph_type: 'pizza',
  },
  {
    title: 'Faturas por situação',
    source: 'invoices',
    columns: 'code contact status due_date paid_at original_value total_value',
    group_by: 'status',
  },
];

/** Adds the saved reports of the demo agencies. */
export function writeDemoReports(all: Services, { database, administrator, story }: DemoAgency, book: DemoBook): void {
  // Returns before anything is read or written.
  if (story === 'crowd') return;
  // Admin rules apply to the lookup of fields for all plans, whoever their author is.
  const structures = structuresFor({ rules: { admin: true } });
  // Only the first group is used. If there is none, `sales` is undefined, and the fallbacks below
  // keep the call from failing.
  const [sales] = pipelineGroups(all).all(database);
  const plans = story === 'homes' ? homes(String(sales?.db_id ?? ''), sales?.name ?? '') : services;
  plans.forEach(({ columns, filters = [], by = administrator, ...plan }, i) => {
    const structure = structures.find((one) => one.source === plan.source)!;
    const fields = columns.split(' ').map((name) => structure.fields.find((field) => field.name === name)!);
    // For example, `['status', 'equal', 'win']` becomes a filter with the value `win` and no
    // `label` key, since spreading undefined adds nothing.
    const given = filters.map(([field, condition, value = '', label]) => ({
      field,
      condition,
      value,
      value_type: '',
      ...(label && { label }),
    }));
    const content = contentOf(fillReport({ ...plan, fields, filters: given }), structures);
    // Later plans are newer: the offset is -200 for the first and -200 + 13 * 12 = -44 for the
    // fourteenth. An eighteenth plan would get 4 and pass zero.
    const created_at = book.at(-200 + i * 12);
    // `sent_at` is also set for plans without a schedule. For the others, `sendDueReports`
    // compares it with the last due time, so that no mail goes out for times before it.
    const after = reportRecords(all).insert(database, {
      ...content,
      created_by: by,
      created_at,
      sent_at: book.at(0, '00:00'),
    });
    book.keep('report', plan.title!, after);
    // The earlier state lacks the last column, so the revision records a column that was added.
    // `slice` returns a new array, and `after` keeps all its fields.
    const before = { ...after, fields: after.fields.slice(0, -1) };
    // The offsets are -3, -8 and -13. They must stay later than the creation of the same reports
    // at -200, -188 and -176.
    if (i < 3)
      keepRevision(all, database, { kind: 'report', id: after.db_id, before, after, by, at: book.at(-3 - i * 5) });
  });
}
