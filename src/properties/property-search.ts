import type { PropertyFeature } from '#settings/property-feature';
import { PropertySearchType } from './property-enums';
import type { PropertyStage, PropertyStatus, Range } from './property';

export type PropertyInterest = 'buy' | 'rent' | 'vacation_rental';

/** The smart lists to which a search can be limited. */
export const propertySmartLists = [
  'all_property_available',
  'all_buildings',
  'my_properties',
  'properties_with_plaque',
  'out_of_date',
  'new_properties',
  'pending',
  'site_no_publish',
  'site_publish',
  'updated_by_owner',
  'properties_without_photos',
  'inactives',
  'unavailable_properties',
] as const;
export type PropertySmartList = (typeof propertySmartLists)[number];

export type PropertyOrder =
  'code' | 'min_value' | 'max_value' | 'min_area' | 'max_area' | 'property_type' | 'recently_updated' | 'created_at';

/** Conditions on fields of the record. */
export interface PropertySearchFields {
  /** Null for any status. */
  status?: PropertyStatus | 'inactive' | readonly (PropertyStatus | 'inactive')[] | '' | null;
  stage?: PropertyStage;
  finality?: string;
  property_type?: string | readonly string[];
  measure_type?: string;
  /** Minimum numbers; 0 for no minimum. */
  bedroom?: number;
  suite?: number;
  garage?: number;
  bathroom?: number;
  useful_area?: Range;
  lot_area?: Range;
  /** Set from the interest and the value. */
  sale_value?: Range;
  rental_value?: Range;
  vacation_rental?: boolean;
  city?: string[];
  neighborhood?: string[];
}

export interface PropertySearch {
  interest?: PropertyInterest | 'sale' | null;
  search_value?: string;
  /** The field to search for the text; empty for all fields. */
  search_field?: string;
  search_type?: PropertySearchType;
  order?: PropertyOrder;
  fields?: PropertySearchFields;
  neighborhoods?: { name: string; city: string }[];
  link?: {
    contact_id?: string | number;
    contact_type?: string;
    name?: string;
    profile_image_url?: string | null;
    link_type?: string;
  };
  owner?: { id: string | number; type: string; name?: string; profile_image_url?: string | null };
  value?: Range;
  /** Instants as ISO texts. */
  vacation_rental_dates?: { initial_date?: string; final_date?: string };
  /** The chosen features by category. */
  features?: Record<string, PropertyFeature[]>;
  smart_list?: PropertySmartList | '';
  section_id?: string;
  /** The database to read the next page from. */
  database?: string;
}

/** The search as it is sent. */
export type SentPropertySearch = Omit<PropertySearch, 'features'> & {
  features?: Pick<PropertyFeature, 'db_id' | 'name'>[];
};

/** An empty search. */
export function newPropertySearch(): PropertySearch {
  return {
    interest: 'buy',
    search_value: '',
    search_field: '',
    search_type: PropertySearchType.All,
    order: 'recently_updated',
    fields: {
      status: 'available',
      measure_type: 'M²',
      bedroom: 0,
      suite: 0,
      garage: 0,
      bathroom: 0,
      useful_area: { min: 0, max: 0 },
      lot_area: { min: 0, max: 0 },
    },
    neighborhoods: [],
    link: {},
    value: { min: 0, max: 0 },
    vacation_rental_dates: {},
    features: {},
  };
}

/** Prepares a search for the server: moves the value to the interest's price field, and neighborhoods to `fields`. */
export function prepareSearchQuery(search: PropertySearch): PropertySearch {
  const { interest, value, neighborhoods = [] } = search;
  const { sale_value: sale, rental_value: rental, vacation_rental: vacation, ...others } = search.fields ?? {};
  const priced =
    interest === 'buy'
      ? { sale_value: value }
      : interest === 'rent' || interest === 'vacation_rental'
        ? { rental_value: value, vacation_rental: interest === 'vacation_rental' }
        : {
            ...(sale && { sale_value: sale }),
            ...(rental && { rental_value: rental }),
            ...(vacation !== undefined && { vacation_rental: vacation }),
          };
  const chosen = neighborhoods.map(({ name, city }) => ({ name, city: city.trim() }));
  const { initial_date, final_date } = search.vacation_rental_dates ?? {};
  return {
    ...search,
    neighborhoods: chosen,
    vacation_rental_dates: {
      ...(initial_date && { initial_date: isoText(initial_date) }),
      ...(final_date && { final_date: isoText(final_date) }),
    },
    fields: {
      ...others,
      ...priced,
      neighborhood: chosen.map(({ name }) => name),
      city: [...new Set(chosen.map(({ city }) => city))],
    },
  };
}

const isoText = (date: string): string => new Date(date).toISOString();
