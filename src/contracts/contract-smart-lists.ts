/*
 * Defines the filters of contracts as a constant, and from them the menu entries and the subset
 * that needs days. The entries repeat the filter as their name, so a filter's text serves both as
 * the request's value and as the key of its label.
 */
import type { SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';

/**
 * Each key equals its value. The type below is made from the keys, so an entry whose value
 * differed would no longer match it.
 */
export const ContractSmartListEnum = {
  actives: 'actives',
  all: 'all',
  checklist_pending_items: 'checklist_pending_items',
  with_annual_readjustment: 'with_annual_readjustment',
  without_annual_readjustment: 'without_annual_readjustment',
  contracts_to_finish: 'contracts_to_finish',
  insurance_and_additional_to_expire: 'insurance_and_additional_to_expire',
  insurance_and_additional_late: 'insurance_and_additional_late',
} as const;
export type ContractSmartListEnum = keyof typeof ContractSmartListEnum;

/**
 * Derives the description's key from the filter: "actives" gives "actives_description". The
 * parameter's type excludes the two lists that break this pattern: "all" has no description, and
 * "without_annual_readjustment" has a key of its own.
 */
const described = (filter: Exclude<ContractSmartListEnum, 'all' | 'without_annual_readjustment'>): SmartListEntry => ({
  filter,
  name: filter,
  description: `${filter}_description`,
});

/** The server's smart lists, in the order of the menu. */
export const contractSmartLists: readonly SmartListEntry[] = [
  described('actives'),
  { filter: 'all', name: 'all' },
  described('checklist_pending_items'),
  described('with_annual_readjustment'),
  {
    filter: 'without_annual_readjustment',
    name: 'without_annual_readjustment',
    description: 'contracts_without_readjustment_description',
  },
  described('contracts_to_finish'),
  described('insurance_and_additional_to_expire'),
  described('insurance_and_additional_late'),
];

/** Lists that need a range of days. */
export const rangedContractLists: readonly string[] = [
  'with_annual_readjustment',
  'contracts_to_finish',
  'insurance_and_additional_to_expire',
];
