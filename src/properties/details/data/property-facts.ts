import { allFields, type CustomField, isAmount } from '#core/fields/custom-field';
import { fitsInput } from '#core/fields/field-input';
import { checkFieldValue } from '#widgets/details/field-value.component';
import type { Property, PropertyMeasure, Range } from '../../property';

export interface NamedValue<T> {
  /** A translation key, or a name that the agency has chosen. */
  name: string;
  value: T;
}

const filled = ({ fields }: Pick<Property, 'fields'>, group: string): CustomField[] =>
  (fields?.[group] ?? []).flat().filter((field) => checkFieldValue(field.value));

/** Whether the field holds an amount. It may still have a text from before its type was changed. */
const isCost = (field: CustomField): boolean => isAmount(field) && fitsInput(field);

/** The costs besides the price. */
export function additionalValues(property: Property): NamedValue<number>[] {
  const fee = { name: 'service_fee', value: property.vacation_rental ? property.service_fee : 0 };
  return [...filled(property, 'additional_values').filter(isCost), fee]
    .map(({ name, value }) => ({ name, value: Number(value) }))
    .filter(({ value }) => value);
}

export function complementValues(property: Property): NamedValue<string>[] {
  return (['property_block', 'property_unity'] as const)
    .map((name) => ({ name, value: property[name] }))
    .filter(({ value }) => value);
}

/** The translation keys of the guarantees that are accepted for a lease. */
export const guarantees = (property: Property): string[] => filled(property, 'guarantee').map(({ name }) => name);

/** The agency's custom fields, including those in the group of costs that hold no amount. */
export function otherInformationDetails(property: Property): CustomField[] {
  return [
    ...filled(property, 'other_information'),
    ...filled(property, 'additional_values').filter((field) => !isCost(field)),
  ];
}

/** The value of a field that is on or off. Such fields are found by their kind of value. */
export function markOf(
  { fields }: Pick<Property, 'fields'>,
  kind: 'high_standard' | 'with_plaque' | 'exclusivity',
): CustomField | undefined {
  return allFields(fields).find(({ configuration }) => configuration.typevalue === kind);
}

export function hasFeatureCard({ features, built, sun_position }: Property): boolean {
  return !!Object.keys(features).length || !!built || !!sun_position;
}

export interface KeyFigure extends Range {
  /** A translation key. */
  caption: string;
  icon: string;
  isArea: boolean;
}

const FIGURES: readonly [measure: PropertyMeasure, caption: string, icon: string][] = [
  ['useful_area', 'useful_area', 'square_foot'],
  ['area', 'building_area', 'foundation'],
  ['bedroom', 'bedroom', 'bed'],
  ['suite', 'suite', 'king_bed'],
  ['bathroom', 'bathroom', 'shower'],
  ['garage', 'garage', 'directions_car'],
  ['lot_area', 'lot_area', 'crop_free'],
];

/** The areas and rooms of a property; for a building, the ranges among its units. */
export function keyFigures(property: Property): KeyFigure[] {
  const one = (value: number | null): Range => ({ min: Number(value), max: Number(value) });
  const guests = one(property.vacation_rental ? property.vacation_rental_guests : 0);
  const measures = FIGURES.map(([measure, caption, icon]): KeyFigure => {
    const range = property.building ? (property.building_details?.[measure] ?? one(0)) : one(property[measure]);
    const isArea = measure.endsWith('area');
    return { ...range, caption: isArea || range.max === 1 ? caption : `${caption}s`, icon, isArea };
  });
  return [{ ...guests, caption: 'guests', icon: 'group', isArea: false }, ...measures].filter(({ max }) => max > 0);
}

/** The unit of a property's areas. */
export const unitOf = ({ measure_type }: Pick<Property, 'measure_type'>): string =>
  (measure_type || 'm²').toLowerCase();

export interface PropertyValues extends Pick<
  Property,
  | 'sale_value'
  | 'rental_value'
  | 'vacation_rental'
  | 'vacation_additional_value_guest'
  | 'vacation_charge_additional_guests'
> {
  /** The area for the price per unit: the usable one, else the built one, else the lot's. */
  area: number;
  unit: string;
}

export function initPropertyValues(property: Property): PropertyValues {
  return { ...property, area: property.useful_area || property.area || property.lot_area || 0, unit: unitOf(property) };
}

export type ValueTrend = 'upValue' | 'downValue' | 'neutralValue';

/** Compares the price per unit of area with the region's average. */
export function verifyValuesChange(value: number, regionAverage: number, area: number): ValueTrend {
  const own = value / area;
  return own > regionAverage ? 'upValue' : own < regionAverage ? 'downValue' : 'neutralValue';
}

export const TEXT_LIMIT = 500;
/** The modal with the whole of a text or list that a card cuts. */
export const WHOLE = {
  style: 'modal-tablet-full-screen modal-background-default modal-desktop-header-primary-color',
};

/** The beginning of a text with markup. It doesn't cut through a tag, an entity or an emoji. */
export function shortened(markup: string): string {
  if (markup.length <= TEXT_LIMIT) return markup;
  const cut = markup.slice(0, TEXT_LIMIT - 3).replace(/<(?:[a-z/!][^>]*)?$|&#?\w*$|[\uD800-\uDBFF]$/i, '');
  // Remove closing tags at the end. Otherwise the dots would be on a new line.
  return `${cut.replace(/(?:<[^<>]*>)+$/, '')}...`;
}
