import type { PropertyPickerParams } from '../inputs/property-picker.service';
import type { Property } from '../property';
import { PropertySearchType } from '../property-enums';
import type { PropertySearch } from '../property-search';

/** The picker's first search, before the user types or filters. */
export function propertySearchBuildDefaultObj(params: PropertyPickerParams): PropertySearch {
  const { interest, fields, status = 'available', propertySearchType = PropertySearchType.OnlyProperty } = params;
  return {
    search_field: '',
    search_value: '',
    search_type: propertySearchType,
    order: 'min_value',
    interest,
    fields: { ...fields, status, useful_area: { min: 0, max: 0 }, lot_area: { min: 0, max: 0 } },
    link: {},
    value: { min: 0, max: 0 },
    vacation_rental_dates: { initial_date: '', final_date: '' },
    ...limitsOf(params),
  };
}

/**
 * The search for a typed text. It finds properties in any state and for any purpose, so that nobody creates them again.
 * From the filter it leaves out the state that the opener has set; the one that the user has chosen counts.
 */
export function typedSearch(text: string, params: PropertyPickerParams, filter: PropertySearch = {}): PropertySearch {
  const { status = 'available', statusOnly, propertySearchType = PropertySearchType.OnlyProperty } = params;
  const fields = { ...filter.fields };
  if (statusOnly) fields.status ??= status;
  else if (String(fields.status) === String(status)) delete fields.status;
  return { search_type: propertySearchType, order: 'min_value', ...filter, fields, search_value: text };
}

/** Puts the property with the typed code first, and those in other states than the opener's last. */
export function bestFirst(
  found: readonly Property[],
  text: string,
  { status = 'available' }: PropertyPickerParams,
): Property[] {
  const wanted: readonly unknown[] = [status ?? []].flat();
  const rank = ({ code, active, status: state }: Property): number => {
    if (code === text) return 0;
    return active !== false && (!wanted.length || wanted.includes(state)) ? 1 : 2;
  };
  return found.toSorted((a, b) => rank(a) - rank(b));
}

/** The opener's conditions, which the user can't remove. */
export function limitsOf(params: PropertyPickerParams): PropertySearch {
  const { database, showNetworkProperties, propertySearchType, sectionId, owner } = params;
  return {
    ...(database && !showNetworkProperties && { database }),
    ...(propertySearchType && propertySearchType !== PropertySearchType.All && { search_type: propertySearchType }),
    ...(sectionId && { section_id: sectionId }),
    ...(owner && { owner }),
  };
}
