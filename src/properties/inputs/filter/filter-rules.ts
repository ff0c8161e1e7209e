import { newPropertySearch, type PropertySearch, propertySmartLists } from '../../property-search';

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** A new search with the fields of a stored one. Ignores stored values that are no search. */
export function restoredSearch(stored: unknown): PropertySearch {
  const fresh = newPropertySearch();
  if (!isRecord(stored)) return fresh;
  const said = Object.entries(stored).filter(([key, value]) => {
    const known = fresh[key as keyof PropertySearch];
    const fits = typeof value === typeof known && Array.isArray(value) === Array.isArray(known);
    return fits && (isRecord(value) ? Object.keys(value).length : value);
  });
  const taken: PropertySearch = Object.fromEntries(said);
  return withNeighborhood({ ...fresh, ...taken, fields: { ...fresh.fields, ...taken.fields } });
}

/** Moves a neighborhood from the search bar, such as "Centro, Santos", to the filter's neighborhoods. */
function withNeighborhood(search: PropertySearch): PropertySearch {
  if (search.search_field !== 'neighborhood' || !search.search_value) return search;
  const [name = '', city = ''] = search.search_value.split(',');
  return { ...search, search_field: '', search_value: '', neighborhoods: [{ name, city }] };
}

/** Limits the search to a smart list, if searches support it. The list then sets the status. */
export function withinSmartList({ smart_list: _, ...search }: PropertySearch, key: string | undefined): PropertySearch {
  const smart_list = propertySmartLists.find((known) => known === key);
  return smart_list ? { ...search, smart_list, fields: { ...search.fields, status: 'available' } } : search;
}

/** Changes the finality, and resets the types, features and unit of area that depend on it. */
export function withFinality(search: PropertySearch, finality: string | undefined): PropertySearch {
  const { finality: _, property_type: __, ...fields } = search.fields ?? {};
  return {
    ...search,
    features: {},
    fields: { ...fields, ...(finality && { finality }), ...(finality !== 'rural' && { measure_type: 'M²' }) },
  };
}

/** Sets the start or end of a stay, and moves the other if needed. An empty date removes the stay. */
export function withStay(
  search: PropertySearch,
  end: 'initial_date' | 'final_date',
  date: string | undefined,
): PropertySearch {
  if (!date) return { ...search, vacation_rental_dates: {} };
  const { initial_date, final_date } = search.vacation_rental_dates ?? {};
  const vacation_rental_dates =
    end === 'initial_date'
      ? { initial_date: date, final_date: final_date && final_date > date ? final_date : date }
      : { initial_date: initial_date && initial_date < date ? initial_date : date, final_date: date };
  return { ...search, vacation_rental_dates };
}
