/** What the lists of leases and of contracts are told apart by. All but the icon are translation keys. */
export interface AgreementKind {
  one: 'lease' | 'contract';
  many: 'leases' | 'contracts';
  icon: string;
  failed: string;
  empty: string;
  /** For those who can't add one. */
  emptyReadOnly: string;
  nothingFound: string;
  pickerTitle: string;
}

export const LEASES: AgreementKind = {
  one: 'lease',
  many: 'leases',
  icon: 'vpn_key',
  failed: 'leases_contracts_get_error',
  empty: 'lease_list_empty',
  emptyReadOnly: 'lease_list_empty_readonly',
  nothingFound: 'lease_search_nothing',
  pickerTitle: 'lease_search_title',
};

export const CONTRACTS: AgreementKind = {
  one: 'contract',
  many: 'contracts',
  icon: 'assignment',
  failed: 'contracts_get_error',
  empty: 'contracts_list_empty',
  emptyReadOnly: 'contracts_list_empty_readonly',
  nothingFound: 'contract_search_nothing',
  pickerTitle: 'contract_search_title',
};
