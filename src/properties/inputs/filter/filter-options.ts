/*
 * Holds the fixed choices of the property filter, each as a translation key with the value that
 * goes into the search. Where both are the same word, `plain` builds the option from it; the rest
 * are written out. `filterOptions` then files the lists under the filter's enum keys, for lookup
 * by filter.
 */
import { propertyFinalities } from '#settings/property-type';
import { titleOf } from '../../list/smart-lists';
import type { PropertyStage } from '../../property';
import { PropertyFilterOption, PropertySearchType } from '../../property-enums';
import {
  type PropertyInterest,
  type PropertyOrder,
  type PropertySmartList,
  propertySmartLists,
} from '../../property-search';

/** An option with its translation key and the value for the search. */
export interface FilterOption<Reference> {
  name: string;
  reference: Reference;
}

/**
 * The `const` type parameter keeps the literal types: `plain('code')` is typed with 'code' and not
 * with string. The lists below are therefore checked against types such as `PropertyOrder`, and a
 * misspelled value fails to compile.
 */
const plain = <const Name extends string>(...names: Name[]): { name: Name; reference: Name }[] =>
  names.map((name) => ({ name, reference: name }));

export const interests: readonly PropertyInterest[] = ['buy', 'rent', 'vacation_rental'];
/**
 * Built from `propertySmartLists`, so a list added there appears here by itself. The undefined of
 * `none` is what `withinSmartList` treats as no list.
 */
export const smartLists: FilterOption<PropertySmartList | undefined>[] = [
  { name: 'none', reference: undefined },
  ...propertySmartLists.map((reference) => ({ name: titleOf(reference), reference })),
];

const stages: FilterOption<PropertyStage | undefined>[] = [
  { name: 'none', reference: undefined },
  ...plain('pre_launch', 'launch', 'in_construction', 'ready'),
];
/**
 * `creation_date` is written out because its value, `created_at`, differs from its translation
 * key.
 */
const orders: FilterOption<PropertyOrder>[] = [
  ...plain('code', 'min_value', 'max_value', 'min_area', 'max_area', 'property_type', 'recently_updated'),
  { name: 'creation_date', reference: 'created_at' },
];
const searchTypes: FilterOption<PropertySearchType>[] = [
  { name: 'all', reference: PropertySearchType.All },
  { name: 'only_properties', reference: PropertySearchType.OnlyProperty },
  { name: 'only_buildings', reference: PropertySearchType.OnlyBuildings },
];

/** The lists of options that are the same for all agencies. */
export const filterOptions = {
  [PropertyFilterOption.finality]: plain('filter_all', ...propertyFinalities),
  [PropertyFilterOption.status]: plain('available', 'solded', 'rented', 'inactive', 'reserved', 'with_proposal'),
  [PropertyFilterOption.stage]: stages,
  [PropertyFilterOption.order]: orders,
  [PropertyFilterOption.searchType]: searchTypes,
};
