/*
 * Gives the shared search header its lease fields and converts what the user entered into a
 * LeaseSearch before emitting it. The base class calls for the fields and for find; the conversion
 * is a separate pure function.
 */
import { Component, output } from '@angular/core';
import { FieldSearchBarComponent } from '#widgets/search/field-search-bar.component';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';
import { AgreementSearchHeader, isCpf } from '../inputs/lists/agreement-search-header';
import type { LeaseSearch } from '../lease-answers';

/**
 * The null entry searches without naming a field, so toLeaseSearch leaves search_type out. The
 * other values are sent as they stand, except 'tenants.cpf_cnpj', which is split first.
 */
const FIELDS: readonly SearchField[] = [
  { value: null },
  { value: 'code', display_value: 'code' },
  { value: 'property.address', display_value: 'property_address' },
  { value: 'tenants.fullname', display_value: 'tenant_name' },
  { value: 'tenants.cpf_cnpj', display_value: 'tenant_cpf_cnpj' },
  { value: 'tenants.email', display_value: 'tenant_email' },
  { value: 'owners.fullname', display_value: 'owner_name' },
  { value: 'owners.cpf_cnpj', display_value: 'owner_cpf_cnpj' },
  { value: 'owners.email', display_value: 'owner_email' },
];

/** The server searches the tenants' CPF and CNPJ separately. */
export function toLeaseSearch({ field, text }: FieldSearch): LeaseSearch {
  // For example, 529.982.247-25 goes out as 'tenants.cpf' and 11222333000181 as 'tenants.cnpj'.
  // Whatever isCpf refuses counts as a CNPJ. The owners' field is not split.
  const search_type = field === 'tenants.cpf_cnpj' ? (isCpf(text) ? 'tenants.cpf' : 'tenants.cnpj') : field;
  return { search_text: text, ...(search_type && { search_type }) };
}

@Component({
  selector: 'lease-search-header',
  imports: [FieldSearchBarComponent],
  templateUrl: '../inputs/lists/agreement-search-header.html',
})
export class LeaseSearchHeaderComponent extends AgreementSearchHeader {
  readonly searchLeases = output<LeaseSearch>();

  protected override readonly searchFields = FIELDS;

  protected override find(search: FieldSearch): void {
    this.searchLeases.emit(toLeaseSearch(search));
  }
}
