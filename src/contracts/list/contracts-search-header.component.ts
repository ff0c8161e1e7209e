/*
 * Offers the fields by which contracts can be searched and emits the finished search. The template
 * and the input handling come from the shared agreement header; this class supplies the fields and
 * translates a submitted one in `find`.
 */
import { Component, output } from '@angular/core';
import { AgreementSearchHeader, isCpf } from '#leases/inputs/lists/agreement-search-header';
import { FieldSearchBarComponent } from '#widgets/search/field-search-bar.component';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';
import type { ContractSearchParams } from '../contract';

@Component({
  selector: 'contracts-search-header',
  imports: [FieldSearchBarComponent],
  templateUrl: '../../leases/inputs/lists/agreement-search-header.html',
})
export class ContractsSearchHeaderComponent extends AgreementSearchHeader {
  readonly searchContracts = output<ContractSearchParams>();

  /**
   * Each `value` is sent as the search type unchanged, except `contact_cpf_cnpj`, so renaming one
   * changes the request.
   */
  protected override readonly searchFields: readonly SearchField[] = [
    { value: null },
    { value: 'code', display_value: 'code' },
    { value: 'property_address', display_value: 'property_address' },
    { value: 'contact_fullname', display_value: 'contact_name' },
    { value: 'contact_cpf_cnpj', display_value: 'contact_cpf_cnpj' },
    { value: 'contact_email', display_value: 'contact_email' },
  ];

  /** The server has separate search types for CPF and CNPJ. */
  protected override find({ field, text }: FieldSearch): void {
    // Text that `isCpf` rejects is searched as a CNPJ; there is no third outcome for unfinished
    // numbers.
    const search_type = field === 'contact_cpf_cnpj' ? (isCpf(text) ? 'contact_cpf' : 'contacts_cnpj') : field;
    this.searchContracts.emit({ search_text: text, search_type });
  }
}
