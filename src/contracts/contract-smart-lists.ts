import type { SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';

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

const described = (filter: ContractSmartListEnum): SmartListEntry => ({
  filter,
  name: filter,
  description: `${filter}_description`,
});

/** The selections of contracts that the server knows, in the order in which they are offered. */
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

/** The lists that ask from which day to which. */
export const rangedContractLists: readonly string[] = [
  'with_annual_readjustment',
  'contracts_to_finish',
  'insurance_and_additional_to_expire',
];
