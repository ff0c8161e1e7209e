import { addMonths, type Day } from '#core/dates/day';
import { differ } from '#core/utils/differ';
import { isFinanceSource, type ReportOutline } from '#reports/report';
import type { Period } from '#reports/report-filter';
import { firstPeriod } from '#reports/report-period';
import { getSegmentStateValue, ReportSegmentEnum } from '#reports/report-segment';
import type { ReportQuestion } from '#reports/report-view';

/** The filters of a report on money. */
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
  contact_type: string;
  owner_name?: string;
  owner_id?: string;
  owner_type?: string;
  user_id: string;
  order_by: string;
  /** Empty for no grouping. Undefined keeps the grouping of the saved report. */
  group_by?: string;
  /** The method's name in the user's language, followed by the names under which transactions store it. */
  payment_method?: readonly string[];
}

/** The user's choices while viewing a report. They don't change the saved report. */
export interface ReportChoices {
  period: Period;
  /** The user has last used the fields for the days, not the list of named periods. */
  byHand?: boolean;
  segment: ReportSegmentEnum;
  /** Undefined for all users. */
  reportUser?: { uid: string; name: string };
  reportOrderBy: string;
  /** "all" or a key. Empty until it is chosen, but "all" from the start for deals. */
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
  contact_type: '',
  user_id: '',
  order_by: '',
};

/** The choices of the saved report. Reports on money show three months, and reports on invoices one. */
export function savedChoices({ source, filters }: ReportBasis, today: Day): ReportChoices {
  const [first, last] = firstPeriod(filters, today);
  const group = filters.find(({ field, condition }) => field === 'pipeline_group' && condition !== 'different');
  return {
    period: [isFinanceSource(source) && source !== 'invoices' ? addMonths(first, -2) : first, last],
    segment: ReportSegmentEnum.General,
    reportOrderBy: '',
    pipelineGroupId: source === 'deal' ? group?.value || 'all' : '',
    pipelineId: '',
    erpFilters: NO_ERP_FILTERS,
  };
}

/** The choices that a report opens with. Reports on invoices start grouped by status. */
export function firstChoices(basis: ReportBasis, today: Day): ReportChoices {
  const saved = savedChoices(basis, today);
  return basis.source === 'invoices' ? { ...saved, erpFilters: { ...saved.erpFilters, group_by: 'status' } } : saved;
}

/** The choices after the filter was cleared. They have no grouping, but the cash flow can't lose its own. */
export function clearedChoices(basis: ReportBasis, today: Day): ReportChoices {
  return { ...savedChoices(basis, today), erpFilters: { ...NO_ERP_FILTERS, group_by: '' } };
}

/** The parameters of a result. */
export function questionOf(source: string, choices: ReportChoices): ReportQuestion {
  const { pipelineGroupId, pipelineId, erpFilters } = choices;
  const [start_at, end_at] = choices.period;
  if (isFinanceSource(source)) {
    const { categories: category, subcategories: subcategory, ...filters } = erpFilters;
    return { ...filters, start_at, end_at, category, subcategory };
  }
  return {
    start_at,
    end_at,
    user: choices.reportUser?.uid ?? '',
    periodicity: choices.segment === ReportSegmentEnum.General ? '' : getSegmentStateValue(choices.segment),
    order_by: choices.reportOrderBy,
    ...(pipelineGroupId && { pipeline_group_id: pipelineGroupId }),
    ...(pipelineId && { pipeline_id: pipelineId }),
  };
}

/** The parameters of an exported file. Chosen filters go along, so that the file has the rows of the screen. */
export function exportOf(source: string, choices: ReportChoices): ReportQuestion {
  const { start_at, end_at, user = '', periodicity = '', order_by: _shown, ...filters } = questionOf(source, choices);
  const unchosen: ReportQuestion = { ...NO_ERP_FILTERS, category: [], subcategory: [] };
  const chosen = Object.entries(filters).filter(([name, value]) => differ(value, unchosen[name]));
  return { start_at, end_at, user, periodicity, order_by: choices.reportOrderBy, ...Object.fromEntries(chosen) };
}

/** Escapes each item of a list, so that the commas between them can be told from commas in names. */
export function toReportQuery(question: ReportQuestion): string {
  return Object.entries(question)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}=${[value].flat().map(String).map(encodeURIComponent).join(',')}`)
    .join('&');
}
