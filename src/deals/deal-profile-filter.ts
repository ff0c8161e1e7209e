/*
 * Turns what a contact is looking for into query text for the board. A new filter starts with no
 * criteria, `profileCriteria` flattens its nested form into named pairs and drops those without a
 * value, and `paramsFilter` escapes the rest and joins them. The result is empty or starts with
 * "&", so it can follow other query parts.
 */
import { queryPair, type QueryValue } from '#core/requests/query-text';

interface ValueRange {
  max?: number | null;
  min?: number | null;
}

/** Filters the board by what the deals' contacts are looking for. */
export interface DealProfileFilter {
  interest?: string;
  value: ValueRange & { property_value?: number | null };
  fields: {
    suite?: number | null;
    garage?: number | null;
    bedroom?: number | null;
    finality?: string;
    type: string[];
    stage?: string;
    /**
     * Only the first entry is sent, and the same goes for cities.
     */
    neighborhood?: string[];
    city?: string[];
    useful_area: ValueRange;
    measure_type?: string;
  };
  search_field?: string;
  vacation_rental_dates: { initial_date?: string | null; final_date?: string | null };
}

/**
 * The nested objects have to be there even when empty, because `profileCriteria` reads through
 * them without a check.
 */
export function newDealProfileFilter(): DealProfileFilter {
  return { value: {}, fields: { type: [], useful_area: {} }, vacation_rental_dates: {} };
}

/** Returns the criteria that are set, with the server's names in the server's order. */
export function profileCriteria({
  interest,
  value,
  fields,
  search_field,
  vacation_rental_dates: dates,
}: DealProfileFilter): Record<string, QueryValue> {
  const criteria: [name: string, value: QueryValue][] = [
    ['interest', interest],
    ['max_value', value.max],
    ['min_value', value.min],
    ['value', value.property_value],
    ['suite', fields.suite],
    ['garage', fields.garage],
    ['bedroom', fields.bedroom],
    ['finality', fields.finality],
    ['type', fields.type.join(',')],
    ['search_type', search_field],
    ['stage', fields.stage],
    ['neighborhood', fields.neighborhood?.[0]],
    ['city', fields.city?.[0]],
    ['max_area', fields.useful_area.max],
    ['min_area', fields.useful_area.min],
    ['initial_date', dates.initial_date],
    ['final_date', dates.final_date],
  ];
  // Zero, null and empty text count as not set, so a minimum of 0 or an empty type list is left
  // out.
  return Object.fromEntries(criteria.filter(([, given]) => given));
}

/** The criteria as query text, with "&" before each part. The commas between types aren't escaped. */
export function paramsFilter(profile: DealProfileFilter): string {
  // Each type is escaped before joining, so that a comma inside a name differs from a separator:
  // "Casa" and "Loja, sala" give "Casa,Loja%2C%20sala".
  const types = profile.fields.type.map(encodeURIComponent).join(',');
  return Object.entries(profileCriteria(profile))
    .map(([name, value]) => (name === 'type' ? `&type=${types}` : `&${queryPair(name, value)}`))
    .join('');
}
