/** The translation key of a source's name. */
export const sourceKey = (source: string): string => (source === 'deal' ? 'deals_and_cards' : source);

/** Groups show the mean of these fields. */
const MEANS = ['sale_measure_value', 'rental_measure_value'];

/** The translation key of a field's name in the form of reports and in their filters. */
export const fieldKey = (source: string, name: string): string =>
  source === 'calendar' ? `calendar_${name}` : columnKey(name);

/** The translation key of a column's heading; `ofGroups` for tables with one row for each group. */
export function columnKey(name: string, ofGroups = false): string {
  if (ofGroups) return MEANS.includes(name) ? `${name}_group` : name;
  return name === 'buildings' ? `property_${name}` : name;
}

/** The translation key of a system's word in a field. It is the same as on the records' own screens. */
export function valueKey(source: string, field: string, value: string): string {
  if (source === 'calendar') return field === 'type' ? `calendar_kind_${value}` : `report_activity_${value}`;
  if (field !== 'status') return value;
  if (source === 'leases') return value === 'in_approval' ? value : `lease_status_${value}`;
  if (source === 'contracts') return `contract_status_${value}`;
  return value === 'pending' && source !== 'property' ? 'transaction_open' : value;
}
