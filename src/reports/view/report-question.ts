import { addMonths, type Day } from '#core/dates/day';
import { differ } from '#core/utils/differ';
import { isFinanceSource, type ReportOutline } from '#reports/report';
import type { Period } from '#reports/report-filter';
import { firstPeriod } from '#reports/report-period';
import type { ReportQuestion } from '#reports/report-view';

/** The filters of a report on money. Names are plain here; `questionOf` escapes them. */
export interface ReportErpFilters {
  show_category_third_administration: boolean;
  /** Each subcategory belongs to the category at the same index. */
  categories: readonly string[];
  subcategories: readonly string[];
  account_id?: string;
  cash_flow_type: 'realized' | 'realized_and_predicted';
  tags: readonly string[];
  status: string;
  lease_type: string;
  contact_name: string;
  contact_id: string;
  owner_name?: string;
  owner_id?: string;
  user_id: string;
  order_by: string;
  /** Empty for no grouping. Undefined keeps the grouping of the saved report. */
  group_by?: string;
  /** The method's key, followed by the names under which transactions store it. */
  payment_method?: readonly string[];
}

/** The user's choices while viewing a report. They don't change the saved report. */
export interface ReportChoices {
  period: Period;
  periodicity: 'month' | 'year';
  /** Undefined for all users. */
  reportUser?: { uid: string; name: string };
  reportOrderBy: string;
  /** "all" or a key. Empty for reports without pipelines. */
  pipelineGroupId: string;
  pipelineId: string;
  erpFilters: ReportErpFilters;
}

export type ReportBasis = Pick<ReportOutline, 'source'> & { filters: Readonly<ReportOutline['filters']> };

export const hasPipelines = (source: string): boolean => source === 'deal' || source === 'calendar';

const NO_ERP_FILTERS: ReportErpFilters = {
  show_category_third_administration: false,
  categories: [],
  subcategories: [],
  cash_flow_type: 'realized',
  tags: [],
  status: '',
  lease_type: '',
  contact_name: '',
  contact_id: '',
  user_id: '',
  order_by: '',
};

/** The choices of the saved report. Reports on money show three months, and reports on invoices one. */
export function savedChoices({ source, filters }: ReportBasis, today: Day): ReportChoices {
  const [first, last] = firstPeriod(filters, today);
  const group = filters.find(({ field, condition }) => field === 'pipeline_group' && condition !== 'different');
  return {
    period: [isFinanceSource(source) && source !== 'invoices' ? addMonths(first, -2) : first, last],
    periodicity: 'month',
    reportOrderBy: '',
    pipelineGroupId: hasPipelines(source) ? group?.value || 'all' : '',
    pipelineId: 'all',
    erpFilters: NO_ERP_FILTERS,
  };
}

/** The choices that a report opens with. Reports on invoices start grouped by status. */
export function firstChoices(basis: ReportBasis, today: Day): ReportChoices {
  const saved = savedChoices(basis, today);
  return basis.source === 'invoices' ? { ...saved, erpFilters: { ...saved.erpFilters, group_by: 'status' } } : saved;
}

/** Names may contain commas. */
const listText = (names: readonly string[] = []): string => names.map(encodeURIComponent).join(',');

/** The choices that filter rows. */
function narrowing(source: string, { erpFilters: erp, ...choices }: ReportChoices): Record<string, string | undefined> {
  if (!isFinanceSource(source))
    return {
      user: choices.reportUser?.uid,
      pipeline_group_id: choices.pipelineGroupId,
      pipeline_id: choices.pipelineId === 'all' ? '' : choices.pipelineId,
    };
  const { status, lease_type, contact_id, owner_id, user_id, account_id } = erp;
  return {
    status,
    lease_type,
    contact_id,
    owner_id,
    user_id,
    account_id,
    category: listText(erp.categories),
    subcategory: listText(erp.subcategories),
    tags: listText(erp.tags),
    payment_method: listText(erp.payment_method),
    show_category_third_administration: erp.show_category_third_administration ? 'true' : '',
  };
}

export function isNarrowed(source: string, choices: ReportChoices, saved: ReportChoices): boolean {
  return differ(said(narrowing(source, choices)), said(narrowing(source, saved)));
}

/** The query parameters of a result. The screen and its export must use the same ones. */
export function questionOf(source: string, choices: ReportChoices): ReportQuestion {
  const [start_at, end_at] = choices.period;
  const { order_by, cash_flow_type, group_by } = choices.erpFilters;
  const rows = { start_at, end_at, ...narrowing(source, choices) };
  if (!isFinanceSource(source))
    return said({ ...rows, periodicity: choices.periodicity, order_by: choices.reportOrderBy });
  return { ...said({ ...rows, order_by, cash_flow_type }), ...(group_by !== undefined && { group_by }) };
}

function said(values: Record<string, string | undefined>): ReportQuestion {
  return Object.fromEntries(Object.entries(values).filter((entry): entry is [string, string] => !!entry[1]));
}
