/*
 * Stores the saved filters of deal boards, offers the fields they can use and tests deals against
 * them. A filter belongs to one pipeline group and to the user who created it. The routes list,
 * create, change and delete filters, and what clients send passes through one check before it is
 * stored. On the board, `criteriaOf` loads a filter by its id and calls `fitsFilter` for each deal
 * that its database conditions let through.
 */
import type { CustomField } from '#core/fields/custom-field';
import { type DealFilter, type DealFilterCondition, type DealFilterFieldOption, isMandatory } from '#deals/deal-filter';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import { mediaSources } from '#local/settings/media-sources';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { periodKeys } from '#reports/report-filter';
import type { StoredDeal } from '../deal-records.ts';
import type { DealView } from '../deal-view.ts';
import { holds } from './filter-conditions.ts';
import { lostReasons } from '../pipelines/lost-reasons.ts';

/**
 * The group is held as a number here, while clients send and receive it as the text
 * `pipeline_group_id`. `shown` and the insert route convert between the two.
 */
export interface StoredFilter extends Stored, Omit<DealFilter, 'db_id' | 'pipeline_group_id'> {
  group: number;
  /** The uid of the user who created the filter. */
  by: string;
}

export const dealFilters = openOnce<StoredFilter>({
  name: 'deal_filter',
  columns: { group: (filter) => filter.group },
  orders: [['group']],
});

const EQUAL = ['equal', 'not_equal'];
const AMOUNT = ['greater_equal', 'less_equal', 'equal'];
/**
 * "this_month" is moved to the front and taken out of the remaining periods, so it isn't offered
 * twice.
 */
const DATE = [
  'this_month',
  ...periodKeys.filter((name) => name !== 'this_month'),
  'equal',
  'greater_equal',
  'less_equal',
];

/** How to read the deal's built-in fields. The agency's own fields are in `values`. */
const READ: Record<string, (deal: StoredDeal, view: DealView) => unknown> = {
  created_at: (deal) => deal.created_at,
  updated_at: (deal) => deal.updated_at,
  date_close: (deal) => deal.date_close,
  value: (deal) => deal.value,
  commission: (deal) => deal.commission,
  lost_reason: (deal) => deal.lost_reason,
  // Read from the deal's contact, not from the deal. If the contact isn't found the value is
  // undefined, which fails "equal" to a given source but passes "not_equal".
  media_source: (deal, view) => view.contact(deal.contact_id)?.media_source,
  contact_tags: (deal, view) => view.contact(deal.contact_id)?.tags,
};

/** Checks the conditions that `criteriaOf` doesn't cover. */
export function fitsFilter(deal: StoredDeal, view: DealView, conditions: readonly DealFilterCondition[]): boolean {
  // Conditions are joined by "and": the first that fails rules the deal out. An empty list accepts
  // any deal.
  return conditions.every((condition) => {
    const { field, field_id } = condition;
    // Passes without a check, since `criteriaOf` picks up mandatory conditions through
    // `conditionOf`. Testing them here would look for fields that `READ` doesn't have.
    if (isMandatory(condition)) return true;
    // A `field_id` marks one of the agency's own fields and goes before the name, so such a field
    // may share its name with a built-in one. An unknown name reads as undefined.
    return holds(field_id ? deal.values[field_id] : READ[field]?.(deal, view), condition);
  });
}

function option(
  field: string,
  value_type: DealFilterFieldOption['value_type'],
  values: string[] = [],
): DealFilterFieldOption {
  // The comparisons offered follow from the value type alone. Currency and number share the last
  // case, so a new value type would get the comparisons for amounts unless it has a branch of its
  // own.
  const conditions =
    value_type === 'date'
      ? DATE
      : value_type === 'select'
        ? EQUAL
        : value_type === 'text'
          ? ['contains', ...EQUAL]
          : AMOUNT;
  return { field, conditions, value_type, values };
}

function customOption({ field_id, name, configuration }: CustomField): DealFilterFieldOption {
  const { type, typevalue, values = [] } = configuration;
  const chosen = type === 'Select' || type === 'Checkbox';
  // The field's `type` is looked at before its `typevalue`: a Select with whole numbers is still a
  // choice from a list and gets "equal" and "not_equal", not the comparisons for amounts.
  const kind = chosen
    ? 'select'
    : type === 'Date'
      ? 'date'
      : type === 'Currency'
        ? 'currency'
        : ['int', 'long', 'float'].includes(typevalue)
          ? 'number'
          : 'text';
  // `field_id` has to go along, because `fitsFilter` finds the deal's value by it. Choices are
  // passed on only for fields that are picked from a list.
  return { ...option(name, kind, chosen ? values : []), field_id };
}

function filterFields(services: Services, database: string, group: number): DealFilterFieldOption[] {
  const own = fieldDefinitions(services).grouped(database, 'deals_and_cards', { pipelineGroup: String(group) });
  // The built-in names must match the keys of `READ`. One that is offered here but missing there
  // would read as undefined for each deal, so "equal" to a given value would find nothing.
  return [
    option('created_at', 'date'),
    option('updated_at', 'date'),
    option('date_close', 'date'),
    option('value', 'currency'),
    option('commission', 'currency'),
    option(
      'media_source',
      'select',
      mediaSources(services)
        .all(database, { active: true }, ['name'])
        .map((source) => source.name),
    ),
    option(
      'lost_reason',
      'select',
      lostReasons(services)
        .all(database, {}, ['name'])
        .map((reason) => reason.name),
    ),
    option('contact_tags', 'text'),
    ...Object.values(own).flat(2).map(customOption),
  ];
}

export function registerDealFilters(services: Services): void {
  const { api } = services;
  const records = dealFilters(services);
  // Leaves out the creator and the code, and gives the group back under the name and type that
  // clients use.
  const shown = ({ group, by: _by, code: _code, ...filter }: StoredFilter): DealFilter => ({
    ...filter,
    pipeline_group_id: String(group),
  });
  /** Only administrators can share filters. */
  const checked = (
    call: Pick<Call, 'agency'>,
    sent: Partial<DealFilter>,
  ): Pick<StoredFilter, 'name' | 'private' | 'filters'> => ({
    name: sent.name?.trim() || refuse(400, 'Invalid request'),
    private: !call.agency.admin || sent.private !== false,
    filters: (sent.filters ?? []).map(({ start_at: _start, end_at: _end, ...condition }) => condition),
  });
  // Finds the filter named in the path for a change or removal. Its creator may always go on; an
  // administrator may do so for shared filters, but not for another user's private one. An unknown
  // id gives 404 before any rights are looked at.
  const own = (call: Pick<Call, 'database' | 'params' | 'user' | 'agency'>): StoredFilter => {
    const filter = records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'Not found');
    return filter.by === call.user.uid || (!filter.private && call.agency.admin) ? filter : refuse(403, 'notPermitted');
  };

  api.get('/deal-filters', { area: 'deal' }, ({ database, user, query }) => {
    const group = Number(query['pipeline_group_id']);
    // Private filters are listed for their creator alone, and administrators are no exception.
    const filters = records.all(database, { group }).filter((filter) => !filter.private || filter.by === user.uid);
    return { filters: filters.map(shown), fields: filterFields(services, database, group) };
  });
  api.post<{ deal_filter?: DealFilter }>('/deal-filters', { area: 'deal', needs: 'read' }, (call) => {
    const sent = call.body.deal_filter ?? refuse(400, 'Invalid request');
    // `group` and `by` are set only here. `checked` doesn't return them, so a later update can't
    // move a filter to another group or give it to another user.
    const { db_id } = records.insert(call.database, {
      ...checked(call, sent),
      group: Number(sent.pipeline_group_id),
      by: call.user.uid,
    });
    return { db_id };
  });
  api.post<{ deal_filter?: DealFilter }>('/deal-filter/:id', { area: 'deal', needs: 'read' }, (call) => {
    const before = own(call);
    const sent = call.body.deal_filter ?? refuse(400, 'Invalid request');
    // Sent fields are laid over the stored ones, so a request with just a new name keeps the
    // conditions. The merged record is checked again: if its creator is not an administrator, a
    // shared filter becomes private with this update.
    records.update(call.database, before.db_id, checked(call, { ...before, ...sent }));
    return { db_id: before.db_id };
  });
  api.delete('/deal-filter/:id', { area: 'deal', needs: 'read' }, (call) => {
    // `own` runs before the removal and refuses by throwing the request out, so nothing is deleted
    // without the right to it.
    records.remove(call.database, own(call).db_id);
    return {};
  });
}
