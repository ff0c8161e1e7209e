import { Directive, model, output } from '@angular/core';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';

/** Whether a text contains a number written like a CPF, valid or not. A CNPJ without punctuation has more digits. */
export const isCpf = (text: string): boolean => /(?<!\d)\d{3}.?\d{3}.?\d{3}-?\d{2}(?!\d)/.test(text);

/** The base of the search bars for leases and contracts. Subclasses use `agreement-search-header.html`. */
@Directive({ host: { style: 'display: block' } })
export abstract class AgreementSearchHeader {
  readonly searchText = model('');
  readonly cleared = output();
  readonly hideSearch = output();

  protected abstract readonly searchFields: readonly SearchField[];

  /** Called only with a text that isn't blank. */
  protected abstract find(search: FieldSearch): void;
}
