import type { PropertyPickerParams } from '../inputs/property-picker.service';
import { PropertySearchType } from '../property-enums';
import type { PropertySearch } from '../property-search';

/** What the picker looks for before anybody has typed or filtered. */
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

/** What the opener can't do without; no filter lifts it. */
export function limitsOf(params: PropertyPickerParams): PropertySearch {
  const { database, showNetworkProperties, propertySearchType, sectionId, owner } = params;
  return {
    ...(database && !showNetworkProperties && { database }),
    ...(propertySearchType && propertySearchType !== PropertySearchType.All && { search_type: propertySearchType }),
    ...(sectionId && { section_id: sectionId }),
    ...(owner && { owner }),
  };
}
