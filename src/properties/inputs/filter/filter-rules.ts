import { newPropertySearch, type PropertySearch, propertySmartLists } from '../../property-search';

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** A fresh search with whatever an earlier one has said. What isn't a search says nothing. */
export function restoredSearch(stored: unknown): PropertySearch {
  const fresh = newPropertySearch();
  if (!isRecord(stored)) return fresh;
  const said = Object.entries(stored).filter(([key, value]) => {
    const known = key === 'owner' ? {} : fresh[key as keyof PropertySearch];
    const fits = typeof value === typeof known && Array.isArray(value) === Array.isArray(known);
    return fits && (isRecord(value) ? Object.keys(value).length : value);
  });
  const taken: PropertySearch = Object.fromEntries(said);
  return withNeighborhood({ ...fresh, ...taken, fields: { ...fresh.fields, ...taken.fields } });
}

/** A neighborhood that was chosen in the search bar, "Centro, Santos", becomes one of the filter's. */
function withNeighborhood(search: PropertySearch): PropertySearch {
  if (search.search_field !== 'neighborhood' || !search.search_value) return search;
  const [name = '', city = ''] = search.search_value.split(',');
  return { ...search, search_field: '', search_value: '', neighborhoods: [{ name, city }] };
}

/** A smart list says by itself which status its properties have. One that a search can't carry is dropped. */
export function withinSmartList({ smart_list: _, ...search }: PropertySearch, key: string | undefined): PropertySearch {
  const smart_list = propertySmartLists.find((known) => known === key);
  return smart_list ? { ...search, smart_list, fields: { ...search.fields, status: 'available' } } : search;
}

/** Types and features belong to a finality, and only land is measured in other units. */
export function withFinality(search: PropertySearch, finality: string | undefined): PropertySearch {
  const { finality: _, property_type: __, ...fields } = search.fields ?? {};
  return {
    ...search,
    features: {},
    fields: { ...fields, ...(finality && { finality }), ...(finality !== 'rural' && { measure_type: 'M²' }) },
  };
}

/** Moves one end of a stay, an ISO text, and the other as far as it takes; without a date there is no stay. */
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
