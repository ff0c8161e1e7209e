import { booleanAttribute, Component, input, model, output } from '@angular/core';
import { isCpf } from '#leases/inputs/cards/typed-document';
import { FieldSearchBarComponent } from '#widgets/search/field-search-bar.component';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';
import type { ContractSearchParams } from '../contract';

/** Asks for contracts by a text, and where to look for it. */
@Component({
  selector: 'contracts-search-header',
  imports: [FieldSearchBarComponent],
  template: `
    <field-search-bar
      hint="contract_search_hint"
      [searchFields]="searchFields"
      [permanent]="permanent()"
      [(searchText)]="searchText"
      (searched)="findContracts($event)"
      (cleared)="cleared.emit()"
      (hideSearch)="hideSearch.emit()"
    />
  `,
  styles: ':host { display: block }',
})
export class ContractsSearchHeaderComponent {
  readonly searchText = model('');
  readonly permanent = input(false, { transform: booleanAttribute });
  readonly searchContracts = output<ContractSearchParams>();
  readonly cleared = output();
  readonly hideSearch = output();

  protected readonly searchFields: readonly SearchField[] = [
    { value: null },
    { value: 'code', display_value: 'code' },
    { value: 'property_address', display_value: 'property_address' },
    { value: 'contact_fullname', display_value: 'contact_name' },
    { value: 'contact_cpf_cnpj', display_value: 'contact_cpf_cnpj' },
    { value: 'contact_email', display_value: 'contact_email' },
  ];

  /** The server keeps the CPF and the CNPJ apart. */
  protected findContracts({ field, text }: FieldSearch): void {
    const search_type = field === 'contact_cpf_cnpj' ? (isCpf(text) ? 'contact_cpf' : 'contacts_cnpj') : field;
    if (text.trim()) this.searchContracts.emit({ search_text: text, search_type });
  }
}
