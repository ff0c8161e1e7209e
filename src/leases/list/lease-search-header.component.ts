import { booleanAttribute, Component, input, model, output } from '@angular/core';
import { FieldSearchBarComponent } from '#widgets/search/field-search-bar.component';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';
import { isCpf } from '../inputs/cards/typed-document';
import type { LeaseSearch } from '../lease-answers';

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

/** The server keeps the CPF and the CNPJ of tenants apart. */
export function toLeaseSearch({ field, text }: FieldSearch): LeaseSearch {
  const search_type = field === 'tenants.cpf_cnpj' ? (isCpf(text) ? 'tenants.cpf' : 'tenants.cnpj') : field;
  return { search_text: text, ...(search_type && { search_type }) };
}

/** Asks for leases by a text, and where to look for it. */
@Component({
  selector: 'lease-search-header',
  imports: [FieldSearchBarComponent],
  template: `
    <field-search-bar
      hint="lease_search_hint"
      [searchFields]="searchFields"
      [permanent]="permanent()"
      [(searchText)]="searchText"
      (searched)="searchLeases.emit(toLeaseSearch($event))"
      (cleared)="cleared.emit()"
      (hideSearch)="hideSearch.emit()"
    />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class LeaseSearchHeaderComponent {
  readonly searchText = model('');
  readonly permanent = input(false, { transform: booleanAttribute });
  readonly searchLeases = output<LeaseSearch>();
  readonly cleared = output();
  readonly hideSearch = output();

  protected readonly searchFields = FIELDS;
  protected readonly toLeaseSearch = toLeaseSearch;
}
