import type { Observable } from 'rxjs';
import { forgetChoice, readChoice } from '#core/choices/local-choices';
import { toQueryText } from '#core/requests/query-text';
import type { PageCursor } from '#widgets/lists/page-cursor';
import type { PropertyListResult } from '../property-answers';
import { allBrokers, propertyFilter, propertySmartFilter } from '../property-choices';
import type { PropertySearch } from '../property-search';
import type { PropertiesService } from '../properties.service';

/** What a list shows: a smart list or a search. It is the same for all pages. */
export interface PropertyQuestion {
  smart_list?: string;
  /** "false" limits the list to the user's own properties. */
  all_brokers?: string;
  search?: PropertySearch;
}

/** Where to read a page; for maps also the bounds. */
export interface PropertyPlace extends PageCursor {
  database?: string;
  /** "south,west,north,east" in degrees. */
  bounds?: string;
  limit?: number;
}

/** The last chosen smart list, otherwise the last search. */
export function storedQuestion(): PropertyQuestion {
  const smart_list = readChoice(propertySmartFilter);
  const all_brokers = readChoice(allBrokers);
  forgetChoice(allBrokers);
  if (smart_list) return { smart_list, ...(all_brokers && { all_brokers }) };
  const search = readChoice(propertyFilter);
  return search && typeof search === 'object' ? { search } : {};
}

export const smartListOf = ({ search, smart_list }: PropertyQuestion): string =>
  (search ? search.smart_list : smart_list) || 'all';

export function readProperties(
  service: Pick<PropertiesService, 'getProperties' | 'getPropertiesFromSearch'>,
  { search, smart_list, all_brokers }: PropertyQuestion,
  { database, bounds, limit, ...at }: PropertyPlace,
): Observable<PropertyListResult> {
  const onMap = { ...(bounds && { bounds }), ...(limit && { limit }) };
  if (search) {
    const query = toQueryText({ ...(!at.cursor && !limit && { show_network_properties: true }), ...onMap });
    const from = database && { search_field: '', search_value: '', ...search, database };
    return service.getPropertiesFromSearch(from || search, at, query);
  }
  return service.getProperties({
    ...(at.cursor ? { smart_list: smart_list === 'all' ? '' : (smart_list ?? '') } : smart_list && { smart_list }),
    ...(all_brokers && { all_brokers }),
    ...(at.cursor && { namespace: database, ...at }),
    ...onMap,
  });
}
