/** The texts and icon in which the lists of leases and contracts differ. All but `icon` are translation keys. */
export interface AgreementKind {
  one: 'lease' | 'contract';
  many: 'leases' | 'contracts';
  icon: string;
  failed: string;
  /** For the default list. */
  none: string;
  /** For other lists and searches. */
  empty: string;
  /** For the picker. */
  nothingFound: string;
  pickerTitle: string;
}

export const LEASES: AgreementKind = {
  one: 'lease',
  many: 'leases',
  icon: 'vpn_key',
  failed: 'leases_contracts_get_error',
  none: 'no_leases',
  empty: 'lease_list_empty',
  nothingFound: 'lease_search_nothing',
  pickerTitle: 'lease_search_title',
};

export const CONTRACTS: AgreementKind = {
  one: 'contract',
  many: 'contracts',
  icon: 'assignment',
  failed: 'contracts_get_error',
  none: 'no_contracts',
  empty: 'contracts_list_empty',
  nothingFound: 'contract_search_nothing',
  pickerTitle: 'contract_search_title',
};
